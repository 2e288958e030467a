import type { CSSProperties } from 'react';
import type { Dashboard, DashboardTheme } from '../../core/reports/dashboard/dashboard';
import { isDarkColor } from '../../core/reports/dashboard/page-colors';
import { classNames } from '../../ui/class-names';
import './canvas.css';
import './grounds.css';
import './report-theme.css';

interface Appearance {
  className: string;
  style: CSSProperties;
}

/** How the theme and the settings of a dashboard make its page look, on the screen and on paper. */
export function pageAppearance(dashboard: Pick<Dashboard, 'theme' | 'page'>): Appearance {
  const { theme = 'classic', page = {} } = dashboard;
  const { gap, orientation = 'landscape', dense } = page;
  const look = themes[theme];
  const accent = page.accent || look?.accent;
  const background = pageBackground(dashboard);
  return {
    className: classNames(
      look?.name,
      `orient-${orientation}`,
      dense && 'dense',
      // What stands on another ground than that of the theme must be legible there. The cards keep the theme's colours.
      background && background !== look?.background && (isDarkColor(background) ? 'page-dark' : 'page-light'),
    ),
    // A setting that is left out leaves its property to the style sheet.
    style: {
      ...(accent && { '--page-accent': accent }),
      ...(background && { '--page-bg': background }),
      ...(gap !== undefined && { '--dash-gap': `${gap}px` }),
    } as CSSProperties,
  };
}

/** The colour of a page; without one, it is that of the interface on the screen, and white on paper. */
export function pageBackground({ theme = 'classic', page }: Pick<Dashboard, 'theme' | 'page'>): string | undefined {
  return page?.background || themes[theme]?.background;
}

/** The classes and colours of the themes that do not follow that of the interface. */
const themes: Partial<Record<DashboardTheme, { name: string; background: string; accent: string }>> = {
  report: { name: 'theme-report', background: '#ffffff', accent: '#0b2a8a' },
  executive: { name: 'theme-exec', background: '#0f1724', accent: '#3a86ff' },
};
