/*
 * Draws the general, status and date sections of the activity editor. Inputs show the stored
 * activity and write each change back through `change`, so there is no save step. Simple fields
 * send a patch directly, while progress facts first go through `recorded`, which gives either a
 * patch or a text that says why not. Durations are stored in hours and shown in days, converted
 * with the activity's own `dayHours`. The date section only reads.
 */
import { useRef } from 'react';
import { formatDay } from '../../basics/dates';
import { clamp } from '../../basics/numbers';
import { remembered } from '../../basics/remembered';
import type { Time } from '../../basics/time';
import { type Fact, recorded } from '../../core/edits/progress';
import {
  type Activity,
  type ActivityPatch,
  type ActivityStatus,
  activityTypeChoices,
  type ConstraintType,
  constraintTypeOptions,
  isFixed,
  isMilestone,
  isOpenCritical,
  isSummaryLike,
  typeChange,
} from '../../core/schedule/activity';
import { isHeldAgainstPlan } from '../../core/schedule/assigned-baseline';
import { constraintOfType, constraintOn } from '../../core/schedule/day-edges';
import { hoursAsDays } from '../../core/schedule/lookups';
import type { WbsNode } from '../../core/schedule/schedule';
import { projectStore } from '../../state/project-store';
import { useWords } from '../../state/terms';
import { choicesByName } from '../../ui/controls/choice-lists';
import { type Choice, Select } from '../../ui/controls/choices';
import { DateInput, Field, NumberInput } from '../../ui/controls/fields';
import { wbsChoices } from '../wbs-choices';
import { ActivityIdField } from './activity-id-field';
import { ActualDateFields } from './actual-date-field';
import type { SectionProps } from './section';

const statuses: readonly (readonly [ActivityStatus, string])[] = [
  ['not-started', 'Not started'],
  ['in-progress', 'In progress'],
  ['complete', 'Complete'],
];

/**
 * Only the id of `activity` is used, so a patch worked out from an older snapshot still lands on
 * the current activity and touches just the fields it holds.
 */
const change = (activity: Activity, patch: ActivityPatch, edit?: string) =>
  projectStore.getState().updateActivity(activity.id, patch, edit);

/**
 * Shared by the two ways in which the remaining duration is written, so that both go under the
 * same name.
 */
const editOfRest = 'Edit remaining duration';

/**
 * The empty string stands for no WBS node, that is, directly under the project; `GeneralSection`
 * turns it into `null`.
 */
const wbsOrNone = remembered((wbs: readonly WbsNode[]): Choice<string>[] => [['', '(project)'], ...wbsChoices(wbs)]);

/**
 * The editor keeps this section mounted when the selection changes. The ID field holds a draft and
 * the code from before the typing, so it carries its own key; without it, text typed for one
 * activity would show up on the next.
 */
export function GeneralSection({ schedule, activity }: SectionProps) {
  return (
    <section className="details-grid details-general">
      <ActivityIdField key={activity.id} schedule={schedule} activity={activity} />
      <Field label="Type">
        <Select
          value={activity.type}
          options={activityTypeChoices}
          onChange={(type) => change(activity, typeChange(activity, type))}
        />
      </Field>
      <Field label="Name" className="span2">
        <input value={activity.name} onChange={({ target }) => change(activity, { name: target.value })} />
      </Field>
      <Field label="WBS">
        <Select
          value={activity.wbsId ?? ''}
          options={wbsOrNone(schedule.wbs)}
          onChange={(wbsId) => change(activity, { wbsId: wbsId || null })}
        />
      </Field>
      <Field label="Calendar">
        <Select
          value={activity.calendarId ?? ''}
          options={choicesByName(schedule.calendars, 'Project default')}
          onChange={(calendarId) => change(activity, { calendarId: calendarId || null })}
        />
      </Field>
    </section>
  );
}

/**
 * The editor mounts this anew for each activity, which the snapshot below depends on: its first
 * value is taken at mount.
 */
export function StatusSection({ schedule, activity, dayHours }: SectionProps & { dayHours: number }) {
  const { status, constraint, originalDurationHours, remainingDurationHours, percentComplete } = activity;
  // A string from `recorded` is a refusal: it goes to the status line and the activity stays as it
  // is. `from` is what the patch is worked out from, by default what is shown now.
  const tell = (fact: Fact, edit?: string, from = { schedule, activity }) => {
    const patch = recorded(from.schedule, from.activity, fact);
    if (typeof patch === 'string') projectStore.getState().setStatus(patch);
    else change(activity, patch, edit);
  };
  // Each key changes how much is left, but not when that is worked on.
  const untyped = useRef({ schedule, activity });
  // Takes the snapshot when a number field gets the focus. Typing 45 percent reports 4 and then
  // 45, and both are worked out from the activity as it was before the first key. Starting from
  // the current one instead would build the 45 on the effects of the 4.
  const onFocus = () => {
    untyped.current = { schedule, activity };
  };
  // Used for amounts above zero, as 0 is often just a step on the way to something like 0.5. A 0
  // is written directly as a patch with nothing but the remaining duration, and `onTyped` then
  // passes the stored hours through here.
  const tellRest = (hoursLeft: number | null) => tell({ hoursLeft }, editOfRest, untyped.current);
  // Negative input counts as 0. With 8 hours a day, 2.5 days become 20 hours. Before the start the
  // remaining duration is set to the same 20; once work has begun it is left alone, as it then
  // tells progress.
  const changeDuration = (days: number) => {
    const hours = Math.max(0, days) * dayHours;
    const remaining = status === 'not-started' ? { remainingDurationHours: hours } : {};
    change(activity, { originalDurationHours: hours, ...remaining });
  };
  // The empty choice removes the constraint. Another type is built with the old constraint at
  // hand, so `constraintOfType` can take it into account.
  const changeConstraint = (type: ConstraintType | '') =>
    change(activity, { constraint: type === '' ? null : constraintOfType(schedule, activity, type, constraint) });
  // A milestone may come with a duration from a file; it can still be rid of it.
  const hasNoDuration = isMilestone(activity) && !originalDurationHours && !remainingDurationHours;
  // An as-late-as-possible constraint is set by its type alone, so its date field stays disabled,
  // as it does without a constraint.
  const hasConstraintDate = constraint !== null && constraint.type !== 'as-late-as-possible';
  return (
    <section className="details-grid details-status">
      <h3>Duration and progress</h3>
      <Field label="Original duration (days)">
        <NumberInput
          min={0}
          step={0.5}
          disabled={hasNoDuration}
          value={hoursAsDays(originalDurationHours, dayHours, 2)}
          onChange={changeDuration}
        />
      </Field>
      <Field label="Remaining (days)">
        <NumberInput
          min={0}
          step={0.5}
          disabled={status === 'complete' || hasNoDuration}
          value={hoursAsDays(remainingDurationHours, dayHours, 2)}
          onFocus={onFocus}
          onChange={(days) =>
            days > 0 ? tellRest(days * dayHours) : change(activity, { remainingDurationHours: 0 }, editOfRest)
          }
          onTyped={() => tellRest(remainingDurationHours)}
        />
      </Field>
      <Field label="Status">
        <Select
          value={status}
          options={statuses}
          onChange={(next) => tell({ status: next }, 'Edit status, actual dates')}
        />
      </Field>
      <Field label="% complete">
        <NumberInput
          min={0}
          max={100}
          disabled={status !== 'in-progress'}
          value={percentComplete}
          onFocus={onFocus}
          onChange={(percent) => tell({ percent: clamp(percent, 0, 100) }, 'Edit percent complete', untyped.current)}
        />
      </Field>
      <ActualDateFields schedule={schedule} activity={activity} />
      <Field label="Constraint">
        <Select value={constraint?.type ?? ''} options={constraintTypeOptions} onChange={changeConstraint} />
      </Field>
      <Field label="Constraint date">
        <DateInput
          title="Constraint date"
          value={constraint?.date ?? null}
          disabled={!hasConstraintDate}
          onDay={(day) => (constraint ? constraintOn(schedule, constraint.type, day, activity) : day)}
          onChange={(date) => constraint && change(activity, { constraint: { ...constraint, date } })}
        />
      </Field>
    </section>
  );
}

interface DateSectionProps extends SectionProps {
  dayHours: number;
}

/**
 * Shows dates and floats as text. A missing late start is explained rather than left blank: a dash
 * where no run would give one, else the hint to run the schedule.
 */
export function DateSection({ schedule, activity, dayHours }: DateSectionProps) {
  const words = useWords();
  const { start, finish, lateStart, lateFinish, baselineStart, baselineFinish } = activity;
  const critical = isOpenCritical(activity);
  // Each end falls back to a dash on its own, so a range with only a start still shows that start.
  const range = (from: Time | null | undefined, to: Time | null | undefined) =>
    `${formatDay(from) || '–'} → ${formatDay(to) || '–'}`;
  // No run gives late dates to what is done, to what only spans other work or to what is inactive.
  const noLateDates =
    isFixed(activity) || isSummaryLike(activity) || activity.inactive ? '–' : `run ${words.schedule} (F9)`;
  // The loose comparison catches both `null` and `undefined` but lets 0 through, as a float of 0
  // is a real result and must not look like a missing one. With 8 hours a day, 4 hours read as
  // 0.5d.
  const days = (hours: number | null | undefined) => (hours == null ? '–' : `${hoursAsDays(hours, dayHours, 2)}d`);
  const floats = `${days(activity.totalFloatHours)} / ${days(activity.freeFloatHours)}`;
  return (
    <section className="details-dates">
      <h3>Dates</h3>
      <table className="details-properties">
        <tbody>
          <Property name="Start / Finish">{range(start, finish)}</Property>
          <Property name="Late start / finish">
            {lateStart == null ? noLateDates : range(lateStart, lateFinish)}
          </Property>
          <Property name={isHeldAgainstPlan(schedule, activity) ? 'Planned dates' : 'Baseline'}>
            {baselineStart === null ? 'none' : range(baselineStart, baselineFinish)}
          </Property>
          <Property name="Total / free float" isBad={critical}>
            {critical ? `${floats} · critical` : floats}
          </Property>
        </tbody>
      </table>
    </section>
  );
}

function Property({ name, isBad, children }: { name: string; isBad?: boolean; children: string }) {
  return (
    <tr>
      <th scope="row">{name}</th>
      <td className={isBad ? 'bad' : undefined}>{children}</td>
    </tr>
  );
}
