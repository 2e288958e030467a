/*
 * Draws what lies over or beside the rows of the chart: a band, a line, shaded ranges, pinned
 * texts and the legend. The marks over the chart turn dates into pixels with the scale they are
 * handed, so they line up with bars drawn on that same scale. The legend needs no scale. It reads
 * the layout and the baseline switch on screen, or takes a finished look from its caller, and both
 * ways end in one list of entries.
 */
import type { CSSProperties } from 'react';
import type { Time } from '../../basics/time';
import { formatDate } from '../../core/fields/display';
import { notesOf } from '../../core/layouts/bar-additions';
import type { Curtain, CustomBar, TextAttachment } from '../../core/layouts/layout';
import { baselineWord } from '../../core/schedule/assigned-baseline';
import type { Schedule } from '../../core/schedule/schedule';
import { updatePeriod } from '../../core/schedule/update-period';
import { offsetOf, stretchOf, type Timescale } from '../../panes/gantt/timescale';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { p6UiStore } from '../../state/p6-ui-store';
import { projectStore } from '../../state/project-store';
import { showCutText } from '../../ui/controls/cut-text';
import type { RowView } from '../table/row-view';
import { type ChartLook, drawnBars, formatDates } from './chart-look';

/** The band over the next update period, while the spotlight is on. */
export function Spotlight({ scale, dataDate }: { scale: Timescale; dataDate: Time }) {
  if (!p6UiStore.useValue(({ spotlight }) => spotlight)) return null;
  const { start, finish } = updatePeriod(dataDate);
  return <div className="p6g-spot" style={stretchOf(scale, start, finish)} title="Spotlight: the next update period" />;
}

export function DataDateLine({ scale, dataDate }: { scale: Timescale; dataDate: Time }) {
  // Rounded to a whole pixel, as a fractional offset could blur a thin line.
  const left = Math.round(offsetOf(scale, dataDate));
  return <div className="p6g-dd" style={{ left }} title={`Data date ${formatDate(dataDate)}`} />;
}

/** The shaded ranges of days. */
export function Curtains({ scale, curtains }: { scale: Timescale; curtains: readonly Curtain[] }) {
  // A range that ends where it starts, or before, has no width to shade and is dropped, even if it
  // is set to show.
  return curtains
    .filter(({ show, start, finish }) => show && finish > start)
    .map(({ id, start, finish, color, label }) => (
      <div
        key={id}
        className="p6g-curtain"
        style={{ ...stretchOf(scale, start, finish), ...ownColor(color) }}
        title={`${label || 'Curtain'}: ${formatDates(start, finish)}`}
      >
        {label && <span>{label}</span>}
      </div>
    ));
}

/** The texts that are pinned to dates of this project. */
export function Notes({ view, scale, notes }: { view: RowView; scale: Timescale; notes: readonly TextAttachment[] }) {
  return notesOf(view.schedule, notes)
    .filter(({ show, text }) => show && text !== '')
    .map(({ id, date, activityId, text, color }) => {
      // A note without an activity goes to the first row, place 0. One whose activity has no row
      // in this view gets undefined and is not drawn. Test for undefined, not for falsy, since 0
      // is a real place.
      const place = activityId === null ? 0 : view.rowOf(activityId);
      if (place === undefined) return null;
      const left = Math.round(offsetOf(scale, date));
      // Half a row is added to reach the middle: place 3 with rows of 24 pixels gives a top of 84.
      // The width ends at the right edge of the chart, so that a long text near it does not widen
      // the area that scrolls.
      return (
        <div
          key={id}
          className="p6g-text"
          style={{ left, top: (place + 0.5) * view.rowHeight, maxWidth: scale.width - left, ...ownColor(color) }}
          title={`${formatDate(date)}: ${text}`}
        >
          {text}
        </div>
      );
    });
}

/** The legend for the screen, where it stands below the chart, so that it hides no bar. */
export function ChartLegend({ schedule }: { schedule: Schedule }) {
  const options = p6LayoutStore.useValue(({ layout }) => layout.bars);
  const isTracking = projectStore.useValue((state) => state.ganttTracking);
  // Goes through drawnBars as the chart does, so the baseline gets its entry while the switch is
  // on, even if the layout leaves it out.
  return options.legend && <Legend look={{ ...drawnBars(options, isTracking), plan: baselineWord(schedule) }} />;
}

/**
 * Just what the entries need, so a whole ChartLook fits as well as the smaller object that
 * ChartLegend puts together.
 */
type LegendLook = Pick<ChartLook, 'bars' | 'plan'> & { customBars: readonly CustomBar[] };

/** What the colours of the chart mean. */
export function Legend({ look }: { look: LegendLook }) {
  return (
    <ul className="p6g-legend painted" aria-label="Legend">
      {legendEntries(look).map(([key, name, color]) => (
        <li key={key}>
          <i style={{ background: color }} />
          <span onPointerOver={({ currentTarget }) => showCutText(currentTarget)}>{name}</span>
        </li>
      ))}
    </ul>
  );
}

export function legendEntries({ bars, customBars, plan }: LegendLook) {
  // The const assertion keeps a tuple of three, which Legend takes apart by position.
  const entry = (key: string, name: string, color: string) => [key, name, color] as const;
  // The order here is the order on screen, with the user's own bars between the baseline and the
  // progress line. A bar that is switched off leaves false or undefined in its place, which the
  // filter removes.
  return [
    bars.actual && entry('actual', 'Actual Work', 'var(--p6-actual)'),
    bars.remaining && entry('remaining', 'Remaining Work', 'var(--p6-remaining)'),
    bars.critical && entry('critical', 'Critical Remaining Work', 'var(--p6-critical)'),
    bars.baseline && entry('baseline', plan === 'Planned' ? 'Planned Dates' : 'Project Baseline', 'var(--p6-baseline)'),
    ...customBars.map(({ id, name, color }) => entry(id, name, color)),
    bars.progressLine && entry('progress', 'Progress Line', 'var(--p6-progress-line)'),
  ].filter((shown) => shown !== false && shown !== undefined);
}

/** Hands a colour that the user chose to the style sheet, which fits it to the theme. */
function ownColor(color: string): CSSProperties {
  // The cast is needed because CSSProperties knows no custom properties.
  return { '--own-color': color } as CSSProperties;
}
