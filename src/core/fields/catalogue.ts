/*
 * Builds the ordered list of columns through which activities are shown and edited. Getters read
 * from the activity itself or from the `ColumnContext`, which holds texts, costs and baselines
 * worked out per schedule. Setters change nothing themselves: they return a patch, `{}` when there
 * is nothing to change, or null to refuse. `withCellValue` applies the patch, and on null throws
 * an error with the sentence from `refusal`, or a general one. Progress entries such as begun,
 * done, percent and hours left go through `told`, so one place decides whether they can be so.
 */
import { clamp } from '../../basics/numbers';
import { daysBetween, type Time } from '../../basics/time';
import { workHoursBetween } from '../calendar/work-time';
import { heldFrom, lastingUntil, whyFixed } from '../edits/bar-edits';
import { type Fact, recorded } from '../edits/progress';
import { activityProjectCode, pathInProject } from '../merged-projects/members';
import {
  type Activity,
  type ActivityPatch,
  durationTypeOf,
  isMilestone,
  isScheduledByHand,
  typeChange,
} from '../schedule/activity';
import { agreedOn } from '../schedule/baselines';
import { constraintOfType, constraintOn, finishOn } from '../schedule/day-edges';
import { byId, isFromP6 } from '../schedule/lookups';
import { obsName, responsibleObs } from '../schedule/obs';
import { ownBaseline, ownDataDate, ownProject } from '../schedule/own-project';
import { durationPercent, physicalPercentOf } from '../schedule/percent-complete';
import type { Schedule } from '../schedule/schedule';
import type { ColumnContext, ColumnDef } from './column';
import {
  choiceColumn,
  costColumn,
  dateColumn,
  durationColumn,
  flagColumn,
  floatColumn,
  numberColumn,
  percentColumn,
  textColumn,
} from './column-builders';
import { namesLinks } from './column-context';
import { displaySettings } from './display';
import {
  activityStatusLabels,
  activityTypeLabels,
  constraintTypeLabels,
  durationTypeLabels,
  levelingPriorityLabels,
  percentTypeLabels,
  valueOfLabel,
} from './labels';

/** The fields that every activity has, in the order in which pickers offer them and titles are matched. */
export const activityColumnCatalogue: readonly ColumnDef[] = [
  textColumn('code', 'Activity ID', 'General', 96, (a) => a.code, {
    // Spaces around the code are dropped, so " A100 " is stored as "A100", and a blank one is
    // refused. Whether another activity has the code is checked later, in `withCellValue`.
    set: (_a, text) => (text.trim() === '' ? null : { code: text.trim() }),
  }),
  textColumn('name', 'Activity Name', 'General', 230, (a) => a.name, { set: (_a, name) => ({ name }) }),
  {
    ...textColumn('wbs', 'WBS', 'General', 90, (a, context) => context.wbsPath(a.wbsId)),
    isTextOf: (a, text, { s, wbsPath }) => {
      // The text and the activity's own path go through the same conversion with the same project
      // code, so that they are compared in one form.
      const [told, own] = [text, wbsPath(a.wbsId)].map((path) => pathInProject(path, activityProjectCode(s, a)));
      return told === own;
    },
  },
  textColumn('project', 'Project ID', 'General', 90, (a, { s }) => activityProjectCode(s, a)),
  textColumn('obs', 'Responsible Manager', 'General', 140, (a, { s }) => obsName(s, responsibleObs(s, a.wbsId))),
  textColumn('wbsName', 'WBS Name', 'General', 150, (a, { s }) => (a.wbsId && byId(s.wbs).get(a.wbsId)?.name) || ''),
  choiceColumn('type', 'Activity Type', 'General', 110, activityTypeLabels, (a) => a.type, {
    set: typeChange,
  }),
  levelPriorityColumn(),
  choiceColumn('status', 'Activity Status', 'Status', 92, activityStatusLabels, (a) => a.status),
  {
    ...textColumn('calendar', 'Calendar', 'General', 120, (a, { s }) =>
      a.calendarId ? (byId(s.calendars).get(a.calendarId)?.name ?? '') : 'Project default',
    ),
    // The default one may be called by its name.
    isTextOf: (a, text, { cal }) => cal(a)?.name.toLowerCase() === text.toLowerCase(),
  },
  durationColumn('od', 'Original Duration', 64, (a) => a.originalDurationHours, {
    // Until work starts, the remaining duration follows the original one: typing 40 hours sets
    // both to 40. Afterwards only the original changes, since what remains then depends on
    // progress.
    set: (a, hours) =>
      canLast(a, hours)
        ? { originalDurationHours: hours, ...(a.status === 'not-started' && { remainingDurationHours: hours }) }
        : null,
  }),
  durationColumn('rd', 'Remaining Duration', 74, (a) => a.remainingDurationHours, {
    // A complete activity has nothing left to set, and a milestone takes only zero or an empty
    // value here.
    set: (a, hours, { s }) => (a.status === 'complete' || !canLast(a, hours) ? null : told(s, a, { hoursLeft: hours })),
  }),
  durationColumn('ad', 'Actual Duration', 62, actualHours),
  durationColumn('acd', 'At Completion Duration', 74, (a, { cal }) => {
    // Without a calendar or one of the dates there is no span to measure, so the original duration
    // stands in for it.
    const calendar = cal(a);
    if (!calendar || a.start === null || a.finish === null) return a.originalDurationHours;
    return workHoursBetween(calendar, a.start, a.finish);
  }),
  {
    ...percentColumn('pct', 'Schedule % Complete', (a) => a.percentComplete, {
      // Typed 120 becomes 100 and an empty cell becomes 0. Text that is no number does not get
      // this far, as `percentColumn` wraps the setter in `numberSetter`.
      set: (a, typed, { s }) => told(s, a, { percent: clamp(typed ?? 0, 0, 100) }),
    }),
    // In P6, this is how much should be done by the data date.
    ownTitle: 'Schedule % Complete (progress)',
    titleInP6: 'Activity % Complete',
  },
  percentColumn('durPct', 'Duration % Complete', durationPercent),
  dateColumn('start', 'Start', (a) => a.start, {
    isActual: (a) => a.actualStart !== null && a.status !== 'not-started',
    set: (a, start, { s }) => {
      // A cell that is only left, filled down or imported again must not constrain the activity.
      if (start === a.start) return {};
      // What has happened can be corrected, but not be without a date.
      if (start === null) return null;
      // Once begun, a new start corrects the recorded fact. Only an activity that has not started
      // is held by `heldFrom`.
      if (a.status !== 'not-started') return told(s, a, { begunAt: start });
      // Null makes `withCellValue` ask `refusal` below, which calls `whyFixed` again for its
      // sentence; the two have to test the same thing.
      return whyFixed(s, a) ? null : heldFrom(s, a, start);
    },
    // For a started activity this gives null, so that the general sentence of `withCellValue` is
    // used.
    refusal: (a, { s }) => (a.status === 'not-started' ? whyFixed(s, a) : null),
  }),
  dateColumn('finish', 'Finish', (a) => a.finish, {
    edge: finishOn,
    isActual: (a) => a.status === 'complete',
    set: (a, finish, { s }) => {
      // The finish of a complete activity is a fact: it can be moved, but not emptied.
      if (a.status === 'complete') return finish === null ? null : told(s, a, { doneAt: finish });
      const { start } = a;
      // Past this line both dates are known to exist. The copy `{ ...a, start }` carries the
      // narrowed, non-null start on to `lastingUntil`, which `a` alone would not do for the type
      // checker.
      if (finish === null || start === null || !isScheduledByHand(a) || whyFixed(s, a)) return null;
      return finish === a.finish ? {} : lastingUntil(s, { ...a, start }, finish);
    },
    // Follows the cases of the setter above: complete, scheduled by hand, then all others. A case
    // added there needs its sentence here.
    refusal: (a, { s }) => {
      if (a.status === 'complete') return null;
      if (isScheduledByHand(a)) return whyFixed(s, a) ?? `${a.code} has to finish after its start.`;
      return `The finish of ${a.code} follows from its start and duration; change those instead.`;
    },
  }),
  dateColumn('actualStart', 'Actual Start', (a) => a.actualStart, {
    // An empty cell is passed on as null, unlike in the Start column, and `recorded` decides what
    // that means.
    set: (a, time, { s }) => told(s, a, { begunAt: time }),
  }),
  dateColumn('actualFinish', 'Actual Finish', (a) => a.actualFinish, {
    edge: finishOn,
    set: (a, time, { s }) => told(s, a, { doneAt: time }),
  }),
  dateColumn('expectedFinish', 'Expected Finish', (a) => a.expectedFinish, {
    edge: finishOn,
    // Needs no check of status; an empty cell clears the date.
    set: (_a, expectedFinish) => ({ expectedFinish }),
  }),
  dateColumn('suspendDate', 'Suspend Date', (a) => a.suspendDate, {
    // Only work in progress can be suspended, but the date can be cleared in any status, so that
    // one left over does not get stuck.
    set: (a, suspendDate) => (a.status === 'in-progress' || suspendDate === null ? { suspendDate } : null),
  }),
  dateColumn('resumeDate', 'Resume Date', (a) => a.resumeDate, {
    // A resume date needs a suspend date to go with it; `!= null` covers both null and undefined.
    // Clearing is possible without one.
    set: (a, resumeDate) => (a.suspendDate != null || resumeDate === null ? { resumeDate } : null),
  }),
  dateColumn('earlyStart', 'Early Start', (a) => (a.status === 'complete' ? null : a.start)),
  dateColumn('earlyFinish', 'Early Finish', (a) => (a.status === 'complete' ? null : a.finish)),
  dateColumn('lateStart', 'Late Start', (a) => a.lateStart),
  dateColumn('lateFinish', 'Late Finish', (a) => a.lateFinish),
  dateColumn('blStart', 'BL Project Start', (a) => a.baselineStart, {
    set: (activity, baselineStart, context) =>
      canCorrectPlan(context, activity, baselineStart) ? { baselineStart } : null,
  }),
  dateColumn('blFinish', 'BL Project Finish', (a) => a.baselineFinish, {
    edge: finishOn,
    set: (activity, baselineFinish, context) =>
      canCorrectPlan(context, activity, baselineFinish) ? { baselineFinish } : null,
  }),
  baselineDateColumn('bl2Start', 'BL2 Start', 'bl2', 'start'),
  baselineDateColumn('bl2Finish', 'BL2 Finish', 'bl2', 'finish'),
  baselineDateColumn('bl3Start', 'BL3 Start', 'bl3', 'start'),
  baselineDateColumn('bl3Finish', 'BL3 Finish', 'bl3', 'finish'),
  varianceColumn('startVar', 'Variance - BL Project Start Date', (a) => [a.start, a.baselineStart]),
  varianceColumn('finishVar', 'Variance - BL Project Finish Date', (a) => [a.finish, a.baselineFinish]),
  floatColumn('tf', 'Total Float', (a) => a.totalFloatHours),
  floatColumn('ff', 'Free Float', (a) => a.freeFloatHours),
  flagColumn('critical', 'Critical', 56, (a) => a.critical),
  flagColumn('longestPath', 'Longest Path', 60, (a) => a.longestPath === true),
  numberColumn('floatPath', 'Float Path', 'Float', 50, (a) => a.floatPath),
  numberColumn('floatPathOrder', 'Float Path Order', 'Float', 60, (a) => a.floatPathOrder),
  constraintColumn('constraint', 'Primary Constraint', 'constraint'),
  constraintDateColumn('constraintDate', 'Primary Constraint Date', 'constraint'),
  constraintColumn('constraint2', 'Secondary Constraint', 'secondaryConstraint'),
  constraintDateColumn('constraint2Date', 'Secondary Constraint Date', 'secondaryConstraint'),
  durationColumn('leveledDelay', 'Leveling Delay', 62, (a) => a.leveledDelayHours || null),
  {
    ...textColumn('preds', 'Predecessors', 'Relationships', 140, (a, { preds }) => joined(preds.get(a.id))),
    isTextOf: (a, text, { s }) => namesLinks(s, a, 'preds', text),
  },
  {
    ...textColumn('succs', 'Successors', 'Relationships', 140, (a, { succs }) => joined(succs.get(a.id))),
    isTextOf: (a, text, { s }) => namesLinks(s, a, 'succs', text),
  },
  textColumn('resources', 'Resources', 'Costs', 140, (a, { resNames }) => joined(resNames.get(a.id))),
  costColumn('budgetCost', 'Budgeted Total Cost', 'Costs', 96, (cost) => cost.budget),
  costColumn('actualCost', 'Actual Total Cost', 'Costs', 92, (cost) => cost.actual),
  costColumn('remainingCost', 'Remaining Total Cost', 'Costs', 96, (cost) => cost.remaining),
  costColumn('atCompletionCost', 'At Completion Total Cost', 'Costs', 100, (cost) => cost.actual + cost.remaining),
  costColumn('budgetUnits', 'Budgeted Labor Units', 'Units', 92, (cost) => cost.budgetUnits),
  costColumn('actualUnits', 'Actual Labor Units', 'Units', 88, (cost) => cost.actualUnits),
  costColumn('remainingUnits', 'Remaining Labor Units', 'Units', 92, (cost) => cost.remainingUnits),
  textColumn('notes', 'Notebook', 'General', 160, (a) => a.notes ?? '', {
    // Empty notes are stored as undefined, which the getter turns back into an empty text.
    set: (_a, notes) => ({ notes: notes === '' ? undefined : notes }),
  }),
  percentColumn('physicalPct', 'Physical % Complete', (a) => physicalPercentOf(a) ?? null, { set: setPhysicalPercent }),
  {
    ...choiceColumn(
      'pctType',
      'Percent Complete Type',
      'Status',
      92,
      percentTypeLabels,
      (a) => a.pctType ?? 'duration',
    ),
    // A missing type counts as 'duration' in the getter and here, so choosing that label for an
    // activity without a type changes nothing. A label that matches none also resolves to
    // 'duration'.
    set: (a, label) => {
      const pctType = valueOfLabel(percentTypeLabels, label) ?? 'duration';
      return pctType === (a.pctType ?? 'duration') ? {} : { pctType };
    },
  },
  choiceColumn('durationType', 'Duration Type', 'General', 150, durationTypeLabels, durationTypeOf, {
    // The setter of `choiceColumn` has already turned the label into its value and dropped an
    // unchanged choice, so the value can be stored as it is.
    set: (_a, durationType) => ({ durationType }),
  }),
  numberColumn('steps', 'Steps', 'Status', 46, (a) => a.steps?.length || null),
];

/**
 * The maps of the context have no entry for an activity without links or resources; the default
 * turns that into an empty text.
 */
function joined(texts: readonly string[] = []): string {
  return texts.join(', ');
}

/** What a fact makes of an activity; null when it cannot be so. */
function told(schedule: Schedule, activity: Activity, fact: Fact): ActivityPatch | null {
  // `recorded` answers with a string instead of a patch when it refuses. Setters signal refusal by
  // null, so the string is not passed on.
  const patch = recorded(schedule, activity, fact);
  return typeof patch === 'string' ? null : patch;
}

/** A milestone takes no time. */
function canLast(activity: Activity, hours: number | null): boolean {
  // Zero and null both pass, so a milestone accepts 0 or an empty cell and refuses 8.
  return !hours || !isMilestone(activity);
}

/** Planned dates of P6 can be corrected, but not taken away. Those of an assigned baseline are what was agreed upon. */
function canCorrectPlan({ s }: ColumnContext, activity: Activity, date: Time | null): boolean {
  // All three must hold: a date is given, the activity's own project comes from P6, and that
  // project has no baseline assigned.
  return date !== null && isFromP6(ownProject(s, activity)) && !ownBaseline(s, activity);
}

function levelPriorityColumn(): ColumnDef {
  return {
    id: 'levelPriority',
    label: 'Activity Leveling Priority',
    group: 'General',
    type: 'enum',
    width: 90,
    options: levelingPriorityLabels,
    // Priorities count from 1 and the labels from 0. An activity without a priority has 3, and so
    // shows the label at index 2.
    get: (a) => levelingPriorityLabels[(a.levelingPriority ?? 3) - 1] ?? '',
    set: (_a, label) => {
      // `indexOf` gives -1 for an unknown label, which becomes 0 here and is refused below.
      const priority = levelingPriorityLabels.indexOf(String(label)) + 1;
      if (priority === 0) return null;
      // The usual priority, 3, is stored as undefined, matching how the getter reads a missing
      // one.
      return { levelingPriority: priority === 3 ? undefined : priority };
    },
  };
}

/**
 * `dates` returns the current date first and the planned one second. Swapping them would turn the
 * sign around and contradict `reading`, by which a start after its baseline is negative.
 */
function varianceColumn(id: string, label: string, dates: (a: Activity) => [Time | null, Time | null]): ColumnDef {
  return {
    id,
    label,
    // Reports and the Project layout count what is late above zero.
    reading: '− is late',
    group: 'Dates',
    type: 'duration',
    width: 140,
    align: 'right',
    // Always in calendar days, whatever unit durations are shown in.
    get: (a) => daysBetween(...dates(a), displaySettings.decimals),
  };
}

/**
 * Both names are keys of an activity as well as of its patch, so one pair of builders serves both
 * constraints through `a[field]` and `{ [field]: … }`.
 */
type ConstraintField = 'constraint' | 'secondaryConstraint';

function constraintColumn(id: string, label: string, field: ConstraintField): ColumnDef {
  return {
    id,
    label,
    group: 'Dates',
    type: 'enum',
    width: 120,
    options: ['', ...Object.values(constraintTypeLabels)],
    // A type without a label is shown by its own name rather than as an empty cell, which would
    // look like no constraint.
    get: (a) => {
      const type = a[field]?.type;
      return type ? (constraintTypeLabels[type] ?? type) : '';
    },
    // The empty option removes the whole constraint, its date included. A text that is no known
    // label is refused.
    set: (a, typed, { s }) => {
      if (typed == null || typed === '') return { [field]: null };
      const type = valueOfLabel(constraintTypeLabels, typed);
      return type ? { [field]: constraintOfType(s, a, type, a[field]) } : null;
    },
  };
}

function constraintDateColumn(id: string, label: string, field: ConstraintField): ColumnDef {
  return dateColumn(id, label, (a) => a[field]?.date, {
    set: (a, date) => {
      // A date alone does not make a constraint: its type has to be chosen first. Emptying the
      // date keeps the type.
      const constraint = a[field];
      return constraint ? { [field]: { ...constraint, date } } : null;
    },
    // Which end of the day is meant depends on the type of the constraint, so the activity is
    // looked at for each typed day. With `keepsHour` off, the hour of the replaced date is not
    // carried over.
    edge: (s, day, a) => constraintOn(s, a[field]?.type ?? 'start-on', day, a),
    keepsHour: false,
  });
}

function baselineDateColumn(id: string, label: string, slot: 'bl2' | 'bl3', end: 'start' | 'finish'): ColumnDef {
  // No setter is passed, so these dates can only be read. A baseline that is not chosen leaves the
  // cell empty.
  return dateColumn(id, label, (a, context) => agreedOn(context[slot], a)?.[end]);
}

function actualHours(activity: Activity, { cal, s }: ColumnContext): number | null {
  const { actualStart, actualFinish } = activity;
  // Work that has not begun has lasted 0 hours, whereas a missing calendar below means that the
  // duration is unknown.
  if (actualStart === null) return 0;
  const calendar = cal(activity);
  if (!calendar) return null;
  // Unfinished work counts up to the data date. `Math.max` keeps the span from running backwards:
  // with an actual start on the 10th and a data date on the 5th, it goes from the 10th to the
  // 10th.
  return workHoursBetween(
    calendar,
    actualStart,
    Math.max(actualStart, actualFinish ?? ownDataDate(s, activity) ?? actualStart),
  );
}

function setPhysicalPercent(activity: Activity, typed: number | null): ActivityPatch | null {
  const physicalPercent = clamp(typed ?? 0, 0, 100);
  // The physical percent is then only a note beside the progress, so it is stored alone, even for
  // a complete activity of another percent type.
  if (activity.pctType !== 'physical' || activity.status === 'not-started') return { physicalPercent };
  // For work in progress that is measured physically, both figures move together: typing 40 sets
  // each to 40. A complete one is refused, as its progress must not drop.
  return activity.status === 'complete' ? null : { physicalPercent, percentComplete: physicalPercent };
}
