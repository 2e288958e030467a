/*
 * Shows the schedule as a table of rows with bars beside it, or a short message when there is
 * nothing to draw. The rows come from the outline and the filter, the columns and the time scale
 * from the measured width and the zoom; both are memoized and handed down to the parts that draw.
 * Only the rows in view are rendered, inside a grid that has the full height, so the scroll bar
 * stays true. Zoom and scroll place are kept by the hooks of the chart view, while selection,
 * filter and playback date are in the project store.
 */
import { Minus, Plus, X } from 'lucide-react';
import { type KeyboardEvent, type ReactNode, useMemo, useRef } from 'react';
import type { DateSpan } from '../../basics/date-span';
import { formatDay } from '../../basics/dates';
import { counted } from '../../basics/texts';
import type { Time } from '../../basics/time';
import { elementsLinkedTo } from '../../core/model/linking/element-links';
import { countedActivities } from '../../core/schedule/counted';
import { ganttFilterKinds, ganttFilterTest } from '../../core/schedule/gantt-filter';
import { dayHours } from '../../core/schedule/lookups';
import { buildOutlineRows, type OutlineRow } from '../../core/schedule/outline';
import type { Schedule } from '../../core/schedule/schedule';
import { barSpan } from '../../core/schedule/span';
import { addActivityToName, goToName } from '../../panes/activity/activity-editor';
import { configStore } from '../../state/config-store';
import { prefsStore } from '../../state/prefs-store';
import { type GanttFilter, projectStore } from '../../state/project-store';
import { type TermSet, useTerms, useWords } from '../../state/terms';
import { SearchInput } from '../../ui/controls/search-input';
import { takeFreeFocus } from '../../ui/focus';
import { rowsInView } from '../../ui/rows/row-window';
import { useSize } from '../../ui/use-size';
import { noDates } from '../no-dates';
import {
  type ChartView,
  foldBand,
  selectNeighbour,
  useChartView,
  useFollowDate,
  useGanttCommands,
  useReturnToPlace,
  useSteadyBars,
} from './chart-view';
import './gantt.css';
import { offsetOf } from '../../panes/gantt/timescale';
import { GanttHead } from './gantt-head';
import { type ChartForm, GanttRow, rowElementId } from './gantt-rows';
import {
  columnWidths,
  headerHeight,
  makeTimescale,
  neededCodeWidth,
  rowHeight,
  tableWidthOf,
  textScaleOf,
} from './geometry';

/** The Gantt pane of the 4D layout: the WBS outline with its dates and bars. */
export function GanttChart() {
  const schedule = projectStore.useValue((state) => state.schedule);
  const source = projectStore.useValue((state) => state.sim.dateSource);
  const opened = projectStore.useValue((state) => state.opened);
  // Depends on the date source too, so a change of that source can turn the chart into the message
  // about dates and back.
  const span = schedule && barSpan(schedule.activities, source);
  const { activity, activities } = useWords();
  if (!schedule) return <NoChart>No schedule loaded.</NoChart>;
  if (schedule.activities.length === 0)
    return (
      <NoChart>
        This project has no {activities} yet.{' '}
        <button ref={takeFreeFocus} type="button" className="tb primary" title="Ins" onClick={addActivityToName}>
          + New {activity}
        </button>
      </NoChart>
    );
  if (!span) return <NoChart>{noDates}</NoChart>;
  // The key mounts a new chart for each opened project. The zoom and scroll state take their first
  // values only on mounting, so without it they would carry over from the project before.
  return <Chart key={opened} project={opened} schedule={schedule} span={span} />;
}

function NoChart({ children }: { children: ReactNode }) {
  return (
    <div className="gantt">
      <p className="gantt-empty muted">{children}</p>
    </div>
  );
}

interface ChartProps {
  /** Tells apart the projects opened one after the other. */
  project: number;
  schedule: Schedule;
  /**
   * From the first to the last date of the bars, which the time scale is made for.
   */
  span: DateSpan;
}

function Chart({ project, schedule, span }: ChartProps) {
  const terms = useTerms();
  const selected = projectStore.useValue((state) => state.selectedActivity);
  const collapsed = projectStore.useValue((state) => state.collapsedWbs);
  const body = useRef<HTMLDivElement>(null);
  const filterField = useRef<HTMLInputElement>(null);
  // The given size holds until the body has been measured.
  const { width, height } = useSize(body, { width: 600, height: 400 });
  const view = useChartView(project);
  const rows = useRows(schedule);
  const isFiltered = projectStore.useValue((state) => isSet(state.ganttFilter));
  const form = useForm(schedule, span, width, view.zoom);
  // The bars have what the table leaves: of 1000 px with a table of 400, they get 600.
  const bars = { scale: form.scale, width: width - form.tableWidth };
  const noteScroll = useSteadyBars(body, { ...bars, project, rows, dataDate: schedule.dataDate });
  useReturnToPlace(body, project, rows, isFiltered);
  useFollowDate(body, bars);
  useGanttCommands({ body, filterField, view, rows, scale: form.scale });

  // The window follows from the vertical scroll and the height, as all rows are equally high. The
  // index passed to a row is counted from the first of all rows, not from the first one drawn.
  const { first, end } = rowsInView(rows.length, rowHeight, view.scrollTop, height);
  const drawn = rows.slice(first, end);
  // Looked for among the drawn rows only, because aria-activedescendant must name an element that
  // is in the document. When the selected row is scrolled out of the window, there is none.
  const active = drawn.find((row) => row.kind === 'activity' && row.id === selected);
  const onKeyDown = (event: KeyboardEvent) => {
    // Shift is let through, since many keyboards need it for the plus sign.
    if (event.altKey || event.ctrlKey || event.metaKey || !body.current) return;
    // Undefined for every other key, as is the fold below, so the tests fall through to the next.
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
    const fold = ({ '+': 'open', '-': 'close' } as const)[event.key];
    if (step) selectNeighbour(rows, step, body.current);
    else if (fold) foldBand(rows, fold, body.current);
    else if (event.key === 'Enter' && selected) goToName();
    else return;
    // Reached only by keys that were answered above. The others have returned, so Page Down, for
    // one, still scrolls the body.
    event.preventDefault();
  };
  const takeFound = (event: KeyboardEvent) => {
    // While an input method is composing, Enter confirms the word and must not leave the field.
    if (!['ArrowDown', 'Enter'].includes(event.key) || event.nativeEvent.isComposing || !body.current) return;
    event.preventDefault();
    // A selection that passed the filter is kept, and only the focus moves. Otherwise a step of 1
    // without a selected row takes the first activity from the top row in sight on.
    if (rows.some(({ id }) => id === selected)) body.current.focus({ preventScroll: true });
    else selectNeighbour(rows, 1, body.current);
  };
  return (
    <div className="gantt">
      <Toolbar
        terms={terms}
        count={countedActivities(schedule.activities).length}
        view={view}
        filterField={filterField}
        onFilterKey={takeFound}
      />
      <div
        ref={body}
        className="gantt-body painted"
        role="treegrid"
        aria-label={terms.activities}
        aria-rowcount={rows.length}
        aria-activedescendant={active && rowElementId(active)}
        tabIndex={0}
        onScroll={({ currentTarget }) => {
          // This one is state and draws the next window of rows. The sideways place is only noted
          // outside the component, so scrolling the bars sideways needs no new draw.
          view.setScrollTop(currentTarget.scrollTop);
          noteScroll(currentTarget.scrollLeft);
        }}
        onKeyDown={onKeyDown}
      >
        <div
          className="gantt-grid"
          style={{ width: form.tableWidth + form.scale.width, height: rows.length * rowHeight + headerHeight }}
        >
          <GanttHead terms={terms} form={form} pane={body} />
          <DateLines schedule={schedule} terms={terms} form={form} />
          <div className="gantt-rows">
            {drawn.map((row, index) => (
              <GanttRow
                key={`${row.kind} ${row.id}`}
                row={row}
                index={first + index}
                form={form}
                dayHours={row.kind === 'activity' ? dayHours(schedule, row.activity) : 0}
                isSelected={row === active}
                isCollapsed={row.kind === 'wbs' && collapsed.has(row.id)}
              />
            ))}
          </div>
        </div>
        {rows.length === 0 && <p className="gantt-none muted">No {terms.activities.toLowerCase()} match the filter.</p>}
      </div>
    </div>
  );
}

interface ToolbarProps {
  terms: TermSet;
  /**
   * Counted over the whole schedule, so it does not shrink while a filter is set.
   */
  count: number;
  /**
   * Zooming multiplies: in by 1.5 and out by 1 / 1.5 leads back to where it was, unless a limit
   * has cut one of the steps.
   */
  view: ChartView;
  filterField: React.RefObject<HTMLInputElement | null>;
  onFilterKey: (event: KeyboardEvent) => void;
}

function Toolbar({ terms, count, view, filterField, onFilterKey }: ToolbarProps) {
  const text = projectStore.useValue((state) => state.ganttFilter.text);
  const activities = terms.activities.toLowerCase();
  return (
    <div className="gantt-toolbar">
      <SearchInput
        ref={filterField}
        placeholder={`Filter ${activities}…`}
        aria-label={`Filter ${activities}`}
        value={text}
        onChange={(typed) => projectStore.getState().setGanttFilter({ text: typed })}
        onKeyDown={onFilterKey}
      />
      <QuickFilter activities={activities} onClear={() => filterField.current?.focus()} />
      <span className="muted">{counted(count, terms.activity.toLowerCase())}</span>
      <div className="gantt-zoom">
        <ZoomButton title="Zoom out" onClick={() => view.zoomBy(1 / 1.5)}>
          <Minus size={14} aria-hidden />
        </ZoomButton>
        <ZoomButton title="Fit" onClick={view.fit}>
          Fit
        </ZoomButton>
        <ZoomButton title="Zoom in" onClick={() => view.zoomBy(1.5)}>
          <Plus size={14} aria-hidden />
        </ZoomButton>
      </div>
    </div>
  );
}

/** The quick filter is chosen in the P6 layout, and holds here too: whoever misses activities sees why, and can end it. */
function QuickFilter({ activities, onClear }: { activities: string; onClear: () => void }) {
  const chosen = projectStore.useValue((state) => state.ganttFilter.kind);
  // Also undefined for a kind that the list does not have; then no button is drawn.
  const label = ganttFilterKinds.find(([kind]) => kind === chosen)?.[1];
  if (chosen === 'all' || !label) return null;
  const clear = () => {
    projectStore.getState().setGanttFilter({ kind: 'all' });
    // The button disappears with the filter it ends, and the focus would be lost with it, so the
    // caller moves it to the filter field.
    onClear();
  };
  return (
    <button
      type="button"
      className="tb framed quick-filter"
      title={`Filter: ${label}. Press to show all ${activities}.`}
      onClick={clear}
    >
      <span>{label}</span>
      <X size={13} aria-hidden />
    </button>
  );
}

/**
 * The title is the accessible name as well, because the content may be a mere icon that is hidden
 * from screen readers.
 */
function ZoomButton({ title, onClick, children }: { title: string; onClick: () => void; children: ReactNode }) {
  return (
    <button type="button" className="tb" title={title} aria-label={title} onClick={onClick}>
      {children}
    </button>
  );
}

/** Drawn apart from the rows: the playback date moves with every frame. */
function DateLines({ schedule, terms, form }: { schedule: Schedule; terms: TermSet; form: ChartForm }) {
  const time = projectStore.useValue((state) => state.time);
  const { dataDate } = schedule;
  // The grid begins with the table, so its width comes first: a table of 400 px and an offset of
  // 120 put the line at 520.
  const at = (date: Time) => ({ left: form.tableWidth + offsetOf(form.scale, date) });
  return (
    <>
      <div className="gantt-now" style={at(time)} title={`${terms.playbackDate} ${formatDay(time)}`} />
      {dataDate !== null && (
        <div className="gantt-datadate" style={at(dataDate)} title={`${terms.dataDate} ${formatDay(dataDate)}`} />
      )}
    </>
  );
}

/** The outline, or while a filter is set the activities that pass it. */
function useRows(schedule: Schedule): readonly OutlineRow[] {
  // Works in two memoized steps, outline and then filter. The first letter typed rebuilds the
  // outline without regard to collapsed bands; further letters leave it as it is and only run the
  // filter again.
  const source = projectStore.useValue((state) => state.sim.dateSource);
  const collapsed = projectStore.useValue((state) => state.collapsedWbs);
  const filter = projectStore.useValue((state) => state.ganttFilter);
  const isFiltered = isSet(filter);
  // A filter also finds what stands in collapsed bands.
  const outline = useMemo(
    () => buildOutlineRows(schedule, source, isFiltered ? undefined : collapsed),
    [schedule, source, collapsed, isFiltered],
  );
  return useMemo(() => (isFiltered ? filtered(outline, filter) : outline), [outline, isFiltered, filter]);
}

/**
 * Text of nothing but spaces is no filter, so typing a space does not swap the outline for a flat
 * list.
 */
function isSet({ text, kind }: GanttFilter): boolean {
  return text.trim() !== '' || kind !== 'all';
}

/** The activities that pass the filter, without their bands. */
function filtered(rows: readonly OutlineRow[], filter: GanttFilter): OutlineRow[] {
  // The test is made once and then used for all rows.
  const passes = ganttFilterTest(filter);
  return rows.filter((row) => row.kind === 'activity' && passes(row.activity));
}

/**
 * Gathers what the head, the rows and the date lines must agree on: columns, scale, link counts
 * and the actions of a row. The order matters, since the columns give the width of the table, and
 * only the rest of the pane is left for the scale.
 */
function useForm(schedule: Schedule, { start, finish }: DateSpan, width: number, zoom: number): ChartForm {
  const source = projectStore.useValue((state) => state.sim.dateSource);
  const links = projectStore.useValue((state) => state.links);
  const textScale = configStore.useValue(({ config }) => textScaleOf(config.fontSize, config.font));
  const dateForm = prefsStore.useValue(({ dateFormat }) => dateFormat);
  // Memoized by itself, because it goes through the schedule and depends on neither width nor
  // zoom; a resize or a zoom step then reuses it.
  const codeWidth = useMemo(() => neededCodeWidth(schedule, textScale), [schedule, textScale]);
  // The same object is returned until one of the inputs changes, so a draw caused by scrolling or
  // selecting does not build the scale and the counts again.
  return useMemo(() => {
    const columns = columnWidths(textScale, codeWidth, dateForm, width);
    const tableWidth = tableWidthOf(columns);
    const linkCounts = new Map<string, number>();
    // Links to the activities A, B and A give A 2 and B 1. An activity without links has no entry,
    // so whoever reads the map must expect undefined.
    for (const { activityId } of links) linkCounts.set(activityId, (linkCounts.get(activityId) ?? 0) + 1);
    // Taken from the store without subscribing, as only the actions are needed here and not the
    // state.
    const { selectActivity, selectElements, setTime, toggleWbs } = projectStore.getState();
    return {
      columns,
      tableWidth,
      textScale,
      dateForm,
      scale: makeTimescale({ start, finish }, width - tableWidth, zoom),
      source,
      linkCounts,
      onToggle: toggleWbs,
      onSelect: ({ id }, withElements) => {
        selectActivity(id);
        // The linked elements are selected only on request; otherwise this leaves the selection of
        // elements to selectActivity.
        if (withElements) selectElements(elementsLinkedTo(links, id));
      },
      onJump: (activity) => {
        // An activity without a start leaves the playback date where it is.
        if (activity.start !== null) setTime(activity.start);
      },
    };
  }, [start, finish, source, links, textScale, dateForm, codeWidth, width, zoom]);
}
