import { memo } from 'react';
import { clamp } from '../../basics/numbers';
import { type DisplayPrefs, formatDate } from '../../core/fields/display';
import type { DiagramBar } from '../../core/layouts/logic-diagram';
import type { Activity } from '../../core/schedule/activity';
import { dayHours, findActivity, hoursAsDays } from '../../core/schedule/lookups';
import { type Stretch, type Timescale, timeAt } from '../../panes/gantt/timescale';
import { projectStore } from '../../state/project-store';
import { classNames } from '../../ui/class-names';
import { barsBetween, type PlannedRow } from './diagram-plan';
import { shapeOf, widthOfText } from './diagram-scale';
import { barElementId, selectBar, showBarMenu } from './diagram-selection';

/** What all rows are drawn with. It stays the same while they scroll up and down. */
export interface RowLook {
  scale: Timescale;
  inView: Stretch;
  /** The activities that are not dimmed; null for all. */
  matching: ReadonlySet<string> | null;
  /** Tooltips hold dates, which are written as these say. */
  prefs: DisplayPrefs;
}

/** The bars of a row that are in view, each under its label. */
export const DiagramRow = memo(function DiagramRow({ row, look }: { row: PlannedRow; look: RowLook }) {
  const { scale, inView, matching, prefs } = look;
  const bars = barsBetween(row, timeAt(scale, inView.left), timeAt(scale, inView.left + inView.width));
  return (
    <div className={classNames('p6l-row', row.isShaded && 'shaded')} style={{ top: row.top }} role="presentation">
      {bars.map((bar, place) => {
        const { left, width } = shapeOf(bar, scale);
        const next = bars[place + 1];
        return (
          <Bar
            key={bar.activity.id}
            bar={bar}
            left={left}
            width={width}
            room={(next ? shapeOf(next, scale).left : scale.width) - left - roomBetween}
            isDim={matching?.has(bar.activity.id) === false}
            prefs={prefs}
          />
        );
      })}
    </div>
  );
});

/** Between a label and the next one, in pixels. */
const roomBetween = 4;
/** With less room for it the name of an activity is left out, so that its ID can be read, in pixels. */
const leastOfName = 30;
/** So wide that its label may be out of view while much of the bar is not, in pixels. */
const longBar = 300;

interface BarProps extends Stretch, Pick<RowLook, 'prefs'> {
  bar: DiagramBar;
  /** For its label. */
  room: number;
  isDim: boolean;
}

/** A bar reads for itself whether it is selected and how its activity is now, so that other bars stay as they are. */
const Bar = memo(function Bar({ bar, left, width, room, isDim }: BarProps) {
  const { id } = bar.activity;
  const isSelected = projectStore.useValue(({ selectedActivities }) => selectedActivities.has(id));
  const activity = projectStore.useValue(({ schedule }) => schedule && findActivity(schedule.activities, id));
  const floatDays = projectStore.useValue(({ schedule }) =>
    schedule && activity ? hoursAsDays(activity.totalFloatHours, dayHours(schedule, activity), 1) : null,
  );
  const { code, name, status, critical, percentComplete } = activity ?? bar.activity;
  const hasProgress = status === 'in-progress' && !bar.milestone;
  return (
    <div
      id={barElementId(id)}
      className={classNames(
        'p6l-bar',
        status === 'complete' ? 'done' : critical && 'critical',
        isSelected && 'selected',
        isDim && 'dim',
        width >= longBar && 'long',
      )}
      style={{ left, width }}
      title={tooltipOf(bar, activity ?? bar.activity, floatDays)}
      role="option"
      aria-selected={isSelected}
      onClick={(event) => selectBar(event, id)}
      onContextMenu={(event) => showBarMenu(event, id)}
    >
      <span style={{ maxWidth: room }}>{room < widthOfText(code) + leastOfName ? code : `${code} ${name}`}</span>
      <i className={classNames(bar.milestone && 'milestone', hasProgress && 'begun')}>
        {hasProgress && <b style={{ width: `${clamp(percentComplete, 0, 100)}%` }} />}
      </i>
    </div>
  );
});

function tooltipOf({ start, finish }: DiagramBar, { code, name }: Activity, floatDays: number | null): string {
  const dates = `${formatDate(start)} – ${formatDate(finish)}`;
  const float = floatDays === null ? '' : `\nTotal float ${floatDays} d`;
  return `${code} ${name}\n${dates}${float}`;
}
