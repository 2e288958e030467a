import { useMemo } from 'react';
import type { Time } from '../../basics/time';
import type { ColumnContext } from '../../core/fields/column';
import { columnContext } from '../../core/fields/column-context';
import { type DisplayPrefs, formatDate } from '../../core/fields/display';
import { type ActivityFilter, allFilters } from '../../core/fields/filters';
import type { BarOptions, CustomBar } from '../../core/layouts/layout';
import type { Activity } from '../../core/schedule/activity';
import { baselineWord } from '../../core/schedule/assigned-baseline';
import { dayHours } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import type { Timescale } from '../../panes/gantt/timescale';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { prefsStore } from '../../state/prefs-store';
import { projectStore } from '../../state/project-store';
import type { RowView } from '../table/row-view';

/** What all rows of the chart are drawn with. It stays the same while they scroll, and through most edits. */
export interface ChartLook extends Pick<RowView, 'rowHeight' | 'bandStyles' | 'actions'> {
  /** Null in a project without dates, whose rows are empty. */
  scale: Timescale | null;
  bars: BarOptions;
  /** What the bars of the baseline stand for. */
  plan: ReturnType<typeof baselineWord>;
  /** Those that are shown, each with its filter if that still exists. */
  customBars: readonly (CustomBar & { only: ActivityFilter | undefined })[];
  dataDate: Time | null;
  noStatusDate: boolean;
  /** Several that are open as one, which keep their own data dates, and the bands that they stand in. */
  projects: Schedule['projects'];
  wbs: Schedule['wbs'] | undefined;
  dayHours: (activity: Activity) => number;
  /** Every edit makes another, so it is only here while labels or custom bars read columns. */
  context: ColumnContext | null;
  /** Tooltips hold dates, which are written as these say. */
  prefs: DisplayPrefs;
}

/** The look that the layout, the preferences and the switch for baseline bars give to a chart. */
export function useChartLook(view: RowView, scale: Timescale | null): ChartLook {
  const options = p6LayoutStore.useValue(({ layout }) => layout.bars);
  const customFilters = p6LayoutStore.useValue((state) => state.customFilters);
  const isTracking = projectStore.useValue((state) => state.ganttTracking);
  const prefs = prefsStore.useValue((state) => state);
  const parts = partsOfLook(view, scale, { options, customFilters, isTracking, prefs });
  // biome-ignore lint/correctness/useExhaustiveDependencies: it is made of these parts alone
  return useMemo(() => lookOf(parts), Object.values(parts));
}

/** The same for paper, where it stays as it was when the print began. */
export function chartLook(view: RowView, scale: Timescale | null): ChartLook {
  const { layout, customFilters } = p6LayoutStore.getState();
  const { ganttTracking: isTracking } = projectStore.getState();
  const prefs = prefsStore.getState();
  return lookOf(partsOfLook(view, scale, { options: layout.bars, customFilters, isTracking, prefs }));
}

interface LookSettings {
  options: BarOptions;
  customFilters: readonly ActivityFilter[];
  isTracking: boolean;
  prefs: DisplayPrefs;
}

function partsOfLook(view: RowView, scale: Timescale | null, settings: LookSettings) {
  const { schedule, rowHeight, bandStyles, actions } = view;
  const { dataDate, noStatusDate = false, projects, calendars, defaultCalendarId } = schedule;
  const { rightLabel, insideLabel, custom } = settings.options;
  return {
    ...settings,
    scale,
    rowHeight,
    bandStyles,
    actions,
    dataDate,
    noStatusDate,
    projects,
    wbs: projects && schedule.wbs,
    calendars,
    defaultCalendarId,
    plan: baselineWord(schedule),
    context: rightLabel || insideLabel || custom?.some(({ show }) => show) ? columnContext(schedule) : null,
  };
}

function lookOf(parts: ReturnType<typeof partsOfLook>): ChartLook {
  const { options, customFilters, isTracking, calendars, defaultCalendarId, ...look } = parts;
  const { projects, wbs } = look;
  const { bars, customBars } = drawnBars(options, isTracking);
  const filters = allFilters(customFilters);
  const withFilter = (bar: CustomBar) => ({ ...bar, only: filters.find(({ id }) => id === bar.filter) });
  return {
    ...look,
    bars,
    customBars: customBars.map(withFilter),
    dayHours: (activity) => dayHours({ calendars, defaultCalendarId, projects, wbs }, activity),
  };
}

/** The options with the baseline also while its switch is on, and the user's own bars that are shown. */
export function drawnBars(
  options: BarOptions,
  isTracking: boolean,
): { bars: BarOptions; customBars: readonly CustomBar[] } {
  return {
    bars: { ...options, baseline: options.baseline || isTracking },
    customBars: (options.custom ?? []).filter(({ show }) => show),
  };
}

/** Whether any of the bars that the layout and the switch ask for are those of the baseline. */
export function useBaselineDrawn(): boolean {
  const options = p6LayoutStore.useValue(({ layout }) => layout.bars);
  const isTracking = projectStore.useValue((state) => state.ganttTracking);
  return hasBaseline(drawnBars(options, isTracking));
}

export function hasBaseline({ bars, customBars }: ReturnType<typeof drawnBars>): boolean {
  return bars.baseline || customBars.some(({ timescale }) => timescale === 'baseline');
}

/** Two dates as a tooltip names them. */
export function formatDates(start: Time, finish: Time): string {
  return `${formatDate(start)} – ${formatDate(finish)}`;
}
