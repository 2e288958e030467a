import type { CSSProperties } from 'react';
import type { Dashboard, DashboardTheme } from '../../core/reports/dashboard';
import { isDarkColor } from '../../core/reports/page-colors';
import { classNames } from '../../ui/class-names';

interface Appearance {
  className: string;
  style: CSSProperties;
}

/** How the theme and the settings of a dashboard make its page look, on the screen and on paper. */
export function pageAppearance({ theme, page = {} }: Pick<Dashboard, 'theme' | 'page'>): Appearance {
  const { accent, background, gap, orientation = 'landscape', dense } = page;
  const [themeClass, ground] = themeClasses[theme ?? 'classic'] ?? [];
  return {
    className: classNames(themeClass, `orient-${orientation}`, dense && 'dense', groundClass(background) ?? ground),
    // A setting that is left out leaves its property to the style sheet.
    style: {
      ...(accent && { '--page-accent': accent }),
      ...(background && { '--page-bg': background }),
      ...(gap !== undefined && { '--dash-gap': `${gap}px` }),
    } as CSSProperties,
  };
}

/** The class of each theme, and that of its ground where it does not follow the theme of the interface. */
const themeClasses: Partial<Record<DashboardTheme, readonly [theme: string, ground: string]>> = {
  report: ['theme-report', 'ground-light'],
  executive: ['theme-exec', 'ground-dark'],
};

/** The class that brings what can be read on a background; without one, all stays as it is around it. */
export function groundClass(background: string | undefined): string | undefined {
  return background && (isDarkColor(background) ? 'ground-dark' : 'ground-light');
}
