import { useState } from 'react';
import type { Time } from '../../basics/time';
import { withPatch } from '../../core/edits/change-activities';
import { finishFirst, recorded } from '../../core/edits/progress';
import { type Activity, type ActivityPatch, isMilestone } from '../../core/schedule/activity';
import { finishOn, onOtherDay, startOn } from '../../core/schedule/day-edges';
import type { Schedule } from '../../core/schedule/schedule';
import { projectStore } from '../../state/project-store';
import { DateInput, Field } from '../../ui/controls/fields';
import type { SectionProps } from './section';

/** When an activity really began, and when it was really done. */
export function ActualDateFields({ schedule, activity }: SectionProps) {
  const { actualStart, actualFinish } = activity;
  const { status, take } = useActualDates(activity);
  const startOnDay = (day: Time) => onOtherDay(startOn, schedule, day, actualStart, activity);
  const finishOnDay = (day: Time) => onOtherDay(finishOn, schedule, day, actualFinish, activity);
  return (
    <>
      <Field label="Actual start">
        <DateInput
          title="Actual start"
          value={actualStart}
          disabled={status === 'not-started'}
          onDay={startOnDay}
          onChange={(begunAt) => take({ begunAt })}
        />
      </Field>
      <Field label="Actual finish">
        <DateInput
          title="Actual finish"
          value={actualFinish}
          disabled={status !== 'complete'}
          onDay={finishOnDay}
          onChange={(doneAt) => take({ doneAt })}
        />
      </Field>
    </>
  );
}

type ActualDate = { begunAt: Time | null } | { doneAt: Time | null };

/** What is typed into the two fields until something else is edited. */
interface Entry {
  before: Activity;
  /** The last one of each field, also if it was refused: it may fit what is typed into the other. */
  typed: readonly ActualDate[];
  /** Each field of the activity that has changed on the way, as it was before. */
  old: ActivityPatch;
  /** The undo steps after it. A scheduling run adds none. */
  past: unknown;
}

/**
 * Takes actual dates as they are typed. A mistyped one may have changed much, so each starts from the activity as it was
 * before the typing. The status is that of before too: an emptied field can be typed into again.
 */
function useActualDates(activity: Activity) {
  const past = projectStore.useValue((state) => state.past);
  const [last, setLast] = useState<Entry | null>(null);
  const entry = last?.past === past ? last : null;
  const take = (date: ActualDate): string | null => {
    const { schedule, updateActivity } = projectStore.getState();
    if (!schedule) return null;
    const { before, typed, old } = entry ?? { before: activity, typed: [], old: {} };
    const other = typed.find((one) => 'begunAt' in one !== 'begunAt' in date);
    const { patch, refusal } = withDates(schedule, before, date, other);
    updateActivity(activity.id, { ...old, ...patch }, 'Edit actual dates');
    const changed = Object.keys(patch).map((field) => [field, before[field as keyof Activity]]);
    setLast({
      before,
      typed: other ? [other, date] : [date],
      old: { ...old, ...Object.fromEntries(changed) },
      past: projectStore.getState().past,
    });
    return refusal;
  };
  return { status: (entry?.before ?? activity).status, take };
}

/** What an activity becomes with two dates, as far as it can have them, and why it cannot have the one typed last. */
function withDates(schedule: Schedule, before: Activity, date: ActualDate, other: ActualDate | undefined) {
  let patch: ActivityPatch = {};
  let dated = before;
  const add = (one: ActualDate): string | null => {
    const change = recorded(schedule, dated, one);
    if (typeof change === 'string') return change;
    const changed = withPatch(dated, change);
    // A start that only the plan has told gives way to a finish before it, but not one that was typed.
    const hasTypedStart = dated !== before && 'doneAt' in one && dated.actualStart !== null && !isMilestone(dated);
    if (hasTypedStart && changed.actualStart !== dated.actualStart) return finishFirst;
    patch = { ...patch, ...change };
    dated = changed;
    return null;
  };
  const isOtherRefused = other !== undefined && add(other) !== null;
  const refusal = add(date);
  if (isOtherRefused) add(other);
  return { patch, refusal };
}
