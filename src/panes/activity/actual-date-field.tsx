import { useRef } from 'react';
import { sameHourOn, type Time } from '../../basics/time';
import { recorded } from '../../core/edits/progress';
import type { Activity, ActivityPatch } from '../../core/schedule/activity';
import { finishOn, startOn } from '../../core/schedule/day-edges';
import { findActivity } from '../../core/schedule/lookups';
import { projectStore } from '../../state/project-store';
import { DateInput, Field } from '../../ui/controls/fields';
import type { SectionProps } from './section';

/** When an activity really began. */
export function ActualStartField({ schedule, activity }: SectionProps) {
  const { actualStart, status } = activity;
  const take = useActualDate('Edit actual start', activity, (was, time) => recorded(schedule, was, { begunAt: time }));
  const onDay = (day: Time) => (actualStart ? sameHourOn(day, actualStart) : startOn(schedule, day, activity));
  return (
    <Field label="Actual start">
      <DateInput value={actualStart} disabled={status === 'not-started'} onDay={onDay} {...take} />
    </Field>
  );
}

/** When it was really done. */
export function ActualFinishField({ schedule, activity }: SectionProps) {
  const { actualFinish, status } = activity;
  const take = useActualDate('Edit actual finish', activity, (was, time) => recorded(schedule, was, { doneAt: time }));
  const onDay = (day: Time) => (actualFinish ? sameHourOn(day, actualFinish) : finishOn(schedule, day, activity));
  return (
    <Field label="Actual finish">
      <DateInput value={actualFinish} disabled={status !== 'complete'} onDay={onDay} {...take} />
    </Field>
  );
}

/**
 * Takes an actual date as it is typed. The 2nd comes on the way to the 20th, so each date changes the activity as it was
 * before the typing, and one that it cannot have leaves it so.
 */
function useActualDate(
  edit: string,
  activity: Activity,
  changeOf: (was: Activity, time: Time | null) => ActivityPatch | string,
) {
  const typing = useRef<{ before: Activity; after: Activity | undefined } | null>(null);
  return {
    onFocus: () => {
      typing.current = null;
    },
    onChange: (time: Time | null) => {
      const before = typing.current?.after === activity ? typing.current.before : activity;
      const change = changeOf(before, time);
      const patch = { ...progressOf(before), ...(typeof change !== 'string' && change) };
      projectStore.getState().updateActivity(activity.id, patch, edit);
      const { schedule } = projectStore.getState();
      typing.current = { before, after: schedule ? findActivity(schedule.activities, activity.id) : undefined };
    },
  };
}

function progressOf(activity: Activity): ActivityPatch {
  const { status, percentComplete, remainingDurationHours, actualStart, actualFinish, start, finish } = activity;
  return { status, percentComplete, remainingDurationHours, actualStart, actualFinish, start, finish };
}
