/*
 * Draws one row of the chart: a band for a WBS element, or table cells and bars for an activity.
 * `GanttRow` picks between them and places the row by its index; the shared `ChartForm` carries
 * column widths, time scale, date source and callbacks down to the parts. Cells and bars take
 * their dates from the same source, so text and drawing agree. Horizontal positions start at the
 * table's width, because the bars share the row's element with the table.
 */
import { type CSSProperties, memo, type ReactNode } from 'react';
import { formatDay } from '../../basics/dates';
import type { Time } from '../../basics/time';
import { type Activity, isMilestone } from '../../core/schedule/activity';
import { baselineBar } from '../../core/schedule/bar-dates';
import { inactiveNote, notedName } from '../../core/schedule/counted';
import { hoursAsDays } from '../../core/schedule/lookups';
import type { OutlineRow, WbsRow } from '../../core/schedule/outline';
import { activityDates, type DateSource } from '../../core/schedule/span';
import { offsetOf, type Timescale } from '../../panes/gantt/timescale';
import { classNames } from '../../ui/class-names';
import { type ColumnKey, indent, rowHeight } from './geometry';

/** What all rows of the chart share; it stays the same value while the chart only scrolls. */
export interface ChartForm {
  /**
   * A key that is absent means the column is not drawn. `code` and `name` must be present, since
   * the bands add up their widths without a check.
   */
  columns: ReadonlyMap<ColumnKey, number>;
  /** The width of all columns: where the bars begin. */
  tableWidth: number;
  /** How wide texts run, against the standard font at its standard size. */
  textScale: number;
  dateForm: string;
  scale: Timescale;
  /**
   * Chooses which dates of an activity `activityDates` returns, for the cells and the bars alike.
   */
  source: DateSource;
  /**
   * Keyed by activity id. An id without an entry leaves its cell empty, whereas a stored 0 would
   * be written out.
   */
  linkCounts: ReadonlyMap<string, number>;
  onToggle: (wbsId: string) => void;
  /**
   * `withElements` is true when Alt was held during the click. A double click first arrives here
   * as ordinary clicks and only then at `onJump`, so selecting must be harmless when repeated.
   */
  onSelect: (activity: Activity, withElements: boolean) => void;
  onJump: (activity: Activity) => void;
}

/** The id of the element that draws a row. */
export function rowElementId(row: OutlineRow): string {
  return `gantt-${row.id}`;
}

interface RowProps {
  row: OutlineRow;
  index: number;
  form: ChartForm;
  /** The hours of a day of work on the activity. */
  dayHours: number;
  isSelected: boolean;
  isCollapsed: boolean;
}

/**
 * The memo compares props by identity, so it helps only while `row` and `form` remain the same
 * objects. Selection and collapse come in as plain booleans, which lets a change redraw just the
 * rows whose own flag flips.
 */
export const GanttRow = memo(function GanttRow({ row, index, form, dayHours, isSelected, isCollapsed }: RowProps) {
  // The position follows from the index alone, without measuring other rows: index 10 stands at 10
  // × 24 = 240 pixels. Every row must therefore be exactly `rowHeight` tall.
  const place: CSSProperties = { top: index * rowHeight };
  // Bands leave here, which also narrows `row` to an activity row for the code below.
  if (row.kind === 'wbs') return <Band row={row} index={index} form={form} isCollapsed={isCollapsed} place={place} />;
  const { activity, depth } = row;
  return (
    <div
      className={classNames('gantt-row', isSelected && 'selected', activity.inactive && 'inactive')}
      title={inactiveNote(activity)}
      style={place}
      id={rowElementId(row)}
      role="row"
      aria-rowindex={index + 1}
      aria-level={depth + 1}
      aria-selected={isSelected}
      onClick={(event) => form.onSelect(activity, event.altKey)}
      onDoubleClick={() => form.onJump(activity)}
    >
      <Cells activity={activity} depth={depth} form={form} dayHours={dayHours} />
      <Bars activity={activity} form={form} />
    </div>
  );
});

interface BandProps {
  row: WbsRow;
  index: number;
  form: ChartForm;
  isCollapsed: boolean;
  place: CSSProperties;
}

function Band({ row: { id, depth, label, start, finish }, index, form, isCollapsed, place }: BandProps) {
  const { columns, tableWidth, dateForm, onToggle } = form;
  // The label spans the code and name columns, for instance 86 + 160 = 246 pixels, so the dates
  // after it line up with those of the activities. The assertions hold because `columnWidths`
  // drops only other columns in a narrow pane.
  const labelWidth = columns.get('code')! + columns.get('name')!;
  return (
    <div
      className={`gantt-row wbs band${Math.min(4, depth)}`}
      style={place}
      role="row"
      aria-rowindex={index + 1}
      aria-level={depth + 1}
      aria-expanded={!isCollapsed}
      onClick={() => onToggle(id)}
    >
      <div className="gantt-cols" style={{ width: tableWidth }}>
        <Cell width={labelWidth} indent={indent(depth)} title={label}>
          <span aria-hidden>{isCollapsed ? '⊞' : '⊟'}</span> {label}
        </Cell>
        <Cell width={columns.get('start')} kind="date">
          {formatDay(start, dateForm)}
        </Cell>
        <Cell width={columns.get('finish')} kind="date">
          {formatDay(finish, dateForm)}
        </Cell>
      </div>
      {start !== null && finish !== null && <div className="bar summary" style={barStyle(form, start, finish)} />}
    </div>
  );
}

interface CellsProps extends Pick<RowProps, 'form' | 'dayHours'> {
  activity: Activity;
  depth: number;
}

function Cells({ activity, depth, form, dayHours }: CellsProps) {
  const { columns, tableWidth, dateForm, source, linkCounts } = form;
  const { code, name, status, percentComplete, totalFloatHours } = activity;
  // Zero float does not count as behind, nor does unknown float, and a completed activity is not
  // marked even if its float is below zero.
  const isBehind = status !== 'complete' && totalFloatHours !== null && totalFloatHours < 0;
  const { start, finish } = activityDates(activity, source);
  return (
    <div className="gantt-cols" style={{ width: tableWidth }}>
      <Cell width={columns.get('code')} indent={indent(depth)} title={code}>
        {code}
      </Cell>
      <Cell width={columns.get('name')} title={notedName(activity)}>
        {name}
      </Cell>
      <Cell width={columns.get('start')} kind="date">
        {formatDay(start, dateForm)}
      </Cell>
      <Cell width={columns.get('finish')} kind="date">
        {formatDay(finish, dateForm)}
      </Cell>
      <Cell width={columns.get('pct')} kind="number">
        {Math.round(percentComplete)}
      </Cell>
      <Cell width={columns.get('tf')} kind={isBehind ? 'number bad' : 'number'}>
        {hoursAsDays(totalFloatHours, dayHours, 1) ?? undefined}
      </Cell>
      <Cell width={columns.get('links')} kind="number">
        {linkCounts.get(activity.id)}
      </Cell>
    </div>
  );
}

interface CellProps {
  /** None: the pane has no room for the column. */
  width: number | undefined;
  /**
   * Pixels of padding on the left, already computed from the depth: depth 2 gives 6 + 12 × 2 = 30.
   * Without it the style sets no padding.
   */
  indent?: number;
  kind?: string;
  title?: string;
  children: ReactNode;
}

function Cell({ width, indent: paddingLeft, kind, title, children }: CellProps) {
  // No element at all, rather than an empty one, so a dropped column takes no room and the next
  // cell moves up to it.
  if (width === undefined) return null;
  return (
    <span role="gridcell" className={kind} style={{ width, paddingLeft }} title={title}>
      {children}
    </span>
  );
}

function Bars({ activity, form }: { activity: Activity; form: ChartForm }) {
  const { critical, status, percentComplete } = activity;
  // Equal baseline dates give a marker and a start before the finish gives a bar; with no
  // baseline, or dates in reverse, neither is drawn. This rests on the dates alone, while the
  // current bar asks `isMilestone`, so the two shapes of one activity can differ.
  const baseline = baselineBar(activity);
  const { start, finish } = activityDates(activity, form.source);
  const criticalClass = critical ? ' critical' : '';
  return (
    <>
      {baseline && baseline.start === baseline.finish && (
        <div
          className="milestone baseline"
          style={{ left: form.tableWidth + offsetOf(form.scale, baseline.start) - 5 }}
        />
      )}
      {baseline && baseline.start < baseline.finish && (
        <div className="bar baseline" style={barStyle(form, baseline.start, baseline.finish)} />
      )}
      {start !== null && finish !== null && isMilestone(activity) && (
        <div
          className={`milestone${criticalClass} ${status}`}
          style={{ left: form.tableWidth + offsetOf(form.scale, start) - 6 }}
        />
      )}
      {start !== null && finish !== null && !isMilestone(activity) && (
        <div className={`bar${criticalClass} ${status}`} style={barStyle(form, start, finish)}>
          <div className="bar-progress" style={{ width: `${percentComplete}%` }} />
        </div>
      )}
    </>
  );
}

/**
 * Turns two times into a position within the row. With a table of 400 pixels and offsets of 100
 * and 101, the bar begins at 500 and is 2 wide instead of 1: the minimum keeps very short work
 * visible when zoomed out.
 */
function barStyle({ tableWidth, scale }: ChartForm, start: Time, finish: Time): CSSProperties {
  return {
    left: tableWidth + offsetOf(scale, start),
    width: Math.max(2, offsetOf(scale, finish) - offsetOf(scale, start)),
  };
}
