/*
 * Draws what one activity has on its chart row: baseline, own bar or milestone, float, custom
 * bars, label and link handle. ActivityBars picks the parts by the options in look and by which
 * dates exist, and each part turns dates into pixels through the same timescale, so they line up.
 * Solid spans and single moments are drawn by two small helpers that baseline and custom bars
 * share. The data-drag attributes name what a drag from that element means.
 */
import type { DateSpan } from '../../basics/date-span';
import { cellText } from '../../core/fields/column';
import { columnsById } from '../../core/fields/columns';
import { formatDate } from '../../core/fields/display';
import { matchesFilter } from '../../core/fields/filters';
import { baselineSpans, customBarDates } from '../../core/layouts/custom-bar-dates';
import { type Activity, isMilestone } from '../../core/schedule/activity';
import {
  actualUntil,
  baselineBar,
  type DatedActivity,
  floatEnd,
  hasDates,
  splitPoint,
} from '../../core/schedule/bar-dates';
import { inactiveNote } from '../../core/schedule/counted';
import { offsetOf, stretchOf, type Timescale } from '../../panes/gantt/timescale';
import { classNames } from '../../ui/class-names';
import { type ChartLook, formatDates } from './chart-look';

/**
 * Milestone and WorkBars take a DatedActivity and use start and finish without null checks;
 * ActivityBars renders them only after hasDates has narrowed the activity.
 */
interface BarsProps<Drawn = Activity> {
  activity: Drawn;
  scale: Timescale;
  look: ChartLook;
  /** On paper there is nothing to drag. */
  isPrinted?: boolean | undefined;
}

/** All that stands on the row of an activity, from the bottom up. */
export function ActivityBars({ activity, scale, look, isPrinted }: BarsProps) {
  const { finish } = activity;
  const { bars } = look;
  // Null either when the option is off or when floatEnd finds no end, so one check below covers
  // both.
  const floatsTo = bars.float ? floatEnd(activity, look.dayHours(activity)) : null;
  const Bar = isMilestone(activity) ? Milestone : WorkBars;
  return (
    <>
      {bars.baseline && <BaselineBar activity={activity} scale={scale} look={look} />}
      {hasDates(activity) && <Bar activity={activity} scale={scale} look={look} isPrinted={isPrinted} />}
      {finish !== null && floatsTo !== null && (
        <div className="p6g-float" style={stretchOf(scale, finish, floatsTo)} title="Total float" />
      )}
      <CustomBars activity={activity} scale={scale} look={look} />
      <BarEnd activity={activity} scale={scale} look={look} isPrinted={isPrinted} />
    </>
  );
}

function BaselineBar({ activity, scale, look }: BarsProps) {
  const bar = baselineBar(activity);
  if (!bar) return null;
  const { shape, style, dates } = drawnBaseline(bar, scale);
  return <div className={classNames('p6g-bl', shape)} style={style} title={`${look.plan} ${dates}`} />;
}

/** What was planned for one moment is drawn as a milestone. */
function drawnBaseline({ start, finish }: DateSpan, scale: Timescale) {
  // The mark is shifted 5 pixels left to centre it on its moment: an offset of 200.4 rounds to 200
  // and gives left 195.
  return start === finish
    ? { shape: 'moment', style: { left: Math.round(offsetOf(scale, start)) - 5 }, dates: formatDate(start) }
    : drawnSpan({ start, finish }, scale);
}

function drawnSpan({ start, finish }: DateSpan, scale: Timescale) {
  // Has the same three fields as the moment above, so callers can take either result apart alike;
  // a false shape adds no class.
  return { shape: false, style: stretchOf(scale, start, finish), dates: formatDates(start, finish) } as const;
}

function Milestone({ activity, scale, look }: BarsProps<DatedActivity>) {
  const { code, type, status, critical, start, finish } = activity;
  // A finish milestone stands at its finish, any other at its start. With the middle at 204, the
  // mark runs from 199 to 209.
  const middle = Math.round(offsetOf(scale, type === 'finish-milestone' ? finish : start));
  return (
    <div
      className={classNames('p6g-ms', status === 'complete' ? 'done' : look.bars.critical && critical && 'crit')}
      style={{ left: middle - 5, width: 10 }}
      title={inactiveNote(activity) ?? `${code} ${formatDate(start)}`}
    />
  );
}

function WorkBars({ activity, scale, look, isPrinted }: BarsProps<DatedActivity>) {
  const { status, critical, start, finish } = activity;
  const { bars } = look;
  // The actual part runs from start to split, the remaining part from split to finish. With start
  // on day 0, finish on day 10 and split on day 4, both are drawn; a split on day 10 leaves no
  // remaining part, and a split on day 0 no actual one.
  const split = splitPoint(activity, actualUntil(look, activity));
  const isMovable = status === 'not-started';
  // Work without a length is still there: a thin bar shows on which day.
  const hasMore = finish > split || (isMovable && finish === start);
  // The label is measured against the whole bar, not one of its parts, so it can run across the
  // split. A bar 40 pixels wide at 100 puts the text at 103 with at most 36 pixels; one of 15
  // pixels gets none.
  const whole = stretchOf(scale, start, finish);
  const label = labelText(bars.insideLabel, activity, look);
  return (
    <>
      {bars.actual && split > start && <div className="p6g-bar actual" style={stretchOf(scale, start, split)} />}
      {bars.remaining && hasMore && (
        <div
          className={classNames('p6g-bar remaining', bars.critical && critical && 'crit', isMovable && 'movable')}
          style={stretchOf(scale, split, finish)}
          title={
            inactiveNote(activity) ??
            (isMovable
              ? 'Drag to move; drag the right end to change the duration'
              : 'Drag the right end to change the remaining duration')
          }
          data-drag="move"
        >
          {!isPrinted && <div className="p6g-grip" data-drag="resize" />}
        </div>
      )}
      {label && whole.width >= narrowestLabelledBar && (
        <div className="p6g-in" style={{ left: whole.left + 3, maxWidth: whole.width - 4 }}>
          {label}
        </div>
      )}
    </>
  );
}

/** In pixels: a shorter bar would show only a piece of a letter. */
const narrowestLabelledBar = 16;

function CustomBars({ activity, scale, look: { customBars, context } }: BarsProps) {
  // Filters and dates of custom bars are worked out from the context, so without it none can be
  // drawn.
  if (!context) return null;
  return customBars.map(({ id, name, timescale, only, color, row }) => {
    // A bar without a filter applies to any activity; one with a filter is skipped where it does
    // not match.
    if (only && !matchesFilter(only, activity, columnsById(context.s), context)) return null;
    const span = customBarDates(timescale, activity, context);
    if (!span) return null;
    // Only baseline spans may shrink to a moment mark. Other spans stay stretches even when start
    // and finish are equal.
    const { shape, style, dates } = (baselineSpans.has(timescale) ? drawnBaseline : drawnSpan)(span, scale);
    return (
      <div
        key={id}
        className={classNames('p6g-cbar', row, shape)}
        style={{ ...style, background: color }}
        title={`${name}: ${dates}`}
      />
    );
  });
}

/** The label and the link handle to the right of a bar. */
function BarEnd({ activity, scale, look, isPrinted }: BarsProps) {
  if (activity.finish === null) return null;
  // A milestone reaches past its date, hence the 4 extra pixels. For a finish at 300 the link
  // handle starts at 303, or 307 for a milestone. DragGhost ends its line at 307 or 311, so a
  // change of these distances has to be made there too.
  const end = Math.round(offsetOf(scale, activity.finish)) + (isMilestone(activity) ? 4 : 0);
  const label = labelText(look.bars.rightLabel, activity, look);
  return (
    <>
      {label && (
        <div className="p6g-label" style={{ left: end + 5, maxWidth: scale.width - end - 5 }} title={label}>
          {label}
        </div>
      )}
      {activity.status !== 'complete' && !isPrinted && (
        <div
          className="p6g-link"
          style={{ left: end + 3 }}
          title="Drag onto another activity to link it as a successor (hold Shift for start-to-start)"
          data-drag="link"
        />
      )}
    </>
  );
}

function labelText(columnId: string, activity: Activity, { context }: ChartLook): string {
  // The context is needed both to find the column and to work out its text; an unknown column id
  // is tolerated and gives no label.
  const column = context && columnsById(context.s).get(columnId);
  return column ? cellText(column, activity, context) : '';
}
