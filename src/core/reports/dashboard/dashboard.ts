import { makeId } from '../../../basics/ids';
import { clamp } from '../../../basics/numbers';
import type { CardBorder, Slice, Widget } from '../widget';

export type DashboardTheme = 'classic' | 'report' | 'executive';

/** The head, colours, spacing and paper of a dashboard. */
export interface DashboardPage {
  header?: string;
  subtitle?: string;
  accent?: string;
  background?: string;
  border?: CardBorder;
  /** Pixels between the cards. */
  gap?: number;
  showDataDate?: boolean;
  /** An image as a data address of at most `longestLogo` characters. */
  logo?: string;
  footer?: string;
  orientation?: 'landscape' | 'portrait';
  dense?: true;
}

/** It is stored anew with every change of its dashboard, so it has to be small. */
export const longestLogo = 400_000;

export interface Dashboard {
  id: string;
  name: string;
  /** The stored project that it shows; null for whichever is open. */
  projectId: string | null;
  /** The stored baseline that its figures compare against; without one, the activities' own baseline dates. */
  baselineId?: string | null;
  theme?: DashboardTheme;
  page?: DashboardPage;
  slices?: Slice[];
  /** In reading order, in which the grid places them row by row. */
  widgets: Widget[];
  /** ISO text. */
  updatedAt: string;
  /** It is one of the user's own templates, not a report. */
  isTemplate?: true;
}

/** A deep copy under a new name, with new ids for itself and its widgets. */
export function copyDashboard(source: Dashboard, name: string, asTemplate = false): Dashboard {
  const { isTemplate: _, widgets, ...others } = structuredClone(source);
  return {
    ...others,
    id: makeId('dash'),
    name,
    widgets: widgets.map((widget) => ({ ...widget, id: makeId('w') })),
    updatedAt: new Date().toISOString(),
    ...(asTemplate && { isTemplate: true }),
  };
}

/** How many of the grid's twelve columns a widget of this width spans. */
export function clampWidgetWidth(w: unknown): number {
  return clamp(Math.round(Number(w) || 6), 1, 12);
}

/** How many of the grid's tracks a widget of this height spans; a row has two. */
export function widgetRows(h: unknown): number {
  return Math.max(1, Math.round((Number(h) || 1) * 2));
}
