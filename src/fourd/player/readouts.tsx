/* What changes while the sequence plays. Each reads the store for itself, so that a frame draws nothing else. */

import type { CSSProperties } from 'react';
import type { DateSpan } from '../../basics/date-span';
import { clamp } from '../../basics/numbers';
import { formatWeekdayDate, hourMs } from '../../basics/time';
import { activeActivitiesAt } from '../../core/model/playback/under-way';
import type { Activity } from '../../core/schedule/activity';
import { type ProjectStoreState, projectStore } from '../../state/project-store';

const codesShown = 6;

/** Each word has a box of its own, so that "Fri" after "Wed" moves nothing. */
export function PlaybackDate() {
  const [weekday, day, month, year] = projectStore.useValue(({ time }) => formatWeekdayDate(time)).split(' ');
  return (
    <strong className="timeline-date">
      <span className="weekday">{weekday}</span> {day} <span className="month">{month}</span> {year}
    </strong>
  );
}

export function ActiveCount() {
  const count = projectStore.useValue((state) => underWay(state).length);
  return <span className="timeline-count muted">{count} active</span>;
}

export function ActiveCodes() {
  const text = projectStore.useValue((state) => {
    const activities = underWay(state);
    const codes = activities.slice(0, codesShown).map(({ code }) => code);
    return `${codes.join(' · ')}${activities.length > codesShown ? ' …' : ''}`;
  });
  return <span className="timeline-active">{text}</span>;
}

export function DateSlider({ span: { start, finish } }: { span: DateSpan }) {
  const time = projectStore.useValue((state) => clamp(state.time, start, finish));
  // The last whole hour stands for the finish: what ends at half past would else never be seen finished.
  const seek = (value: number) => projectStore.getState().setTime(value + hourMs > finish ? finish : value);
  return (
    <input
      type="range"
      className="timeline-slider painted"
      aria-label="Playback date"
      aria-valuetext={formatWeekdayDate(time)}
      style={{ '--played': finish > start ? (time - start) / (finish - start) : 0 } as CSSProperties}
      min={start}
      max={finish}
      step={hourMs}
      value={time}
      onChange={({ target }) => seek(target.valueAsNumber)}
    />
  );
}

function underWay({ schedule, time, sim }: ProjectStoreState): readonly Activity[] {
  return schedule ? activeActivitiesAt(schedule, time, sim.dateSource) : [];
}
