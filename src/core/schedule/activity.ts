import { makeId } from '../../basics/ids';
import type { Time } from '../../basics/time';

export type ActivityType = 'task' | 'resource-dependent' | 'loe' | 'milestone' | 'finish-milestone' | 'wbs-summary';
export type ActivityStatus = 'not-started' | 'in-progress' | 'complete';
export type PercentType = 'duration' | 'physical' | 'units';
export type DurationType = 'fixed-duration-units-time' | 'fixed-duration-units' | 'fixed-units' | 'fixed-units-time';
export type RelationshipType = 'FS' | 'SS' | 'FF' | 'SF';
export type ConstraintType =
  | 'start-on-or-after'
  | 'start-on-or-before'
  | 'finish-on-or-after'
  | 'finish-on-or-before'
  | 'start-on'
  | 'finish-on'
  | 'mandatory-start'
  | 'mandatory-finish'
  | 'as-late-as-possible';

export interface Constraint {
  type: ConstraintType;
  date: Time | null;
}

export interface ActivityStep {
  id: string;
  name: string;
  weight: number;
  pct: number;
}

/** An interruption: after `at` working hours of the activity, a pause of `gap` working hours. */
export interface ActivitySplit {
  at: number;
  gap: number;
}

/** A budget at the time of a baseline. What was not planned yet is absent. */
export interface AgreedBudget {
  cost?: number;
  /** The hours of people and equipment, and those of labour alone. */
  work?: number;
  labor?: number;
}

/**
 * One piece of work. Durations and floats are working hours on the activity's calendar. Which fields scheduling writes, and
 * what else is done with some of them, `activity-fields.ts` says.
 */
export interface Activity {
  id: string;
  /** The Activity ID that planners see and other files refer to. */
  code: string;
  name: string;
  /** Null: directly under the project. */
  wbsId: string | null;
  /** Its place among what stands beside it, as `seq` of a WBS node; absent: by its dates. */
  seq?: number;
  type: ActivityType;
  status: ActivityStatus;
  percentComplete: number;
  pctType?: PercentType;
  durationType?: DurationType;
  /** 1 Top to 5 Lowest; absent is 3, Normal. */
  levelingPriority?: number;
  /** Early dates after scheduling, or the actual dates where they exist. */
  start: Time | null;
  finish: Time | null;
  lateStart?: Time | null;
  lateFinish?: Time | null;
  /** Figures take the dates of the baseline from `withSoundBaseline`: a mistyped year must not decide them. */
  baselineStart: Time | null;
  baselineFinish: Time | null;
  /** What the baseline agreed on beside them. */
  baselineBudget?: AgreedBudget;
  actualStart: Time | null;
  actualFinish: Time | null;
  expectedFinish?: Time | null;
  suspendDate?: Time | null;
  resumeDate?: Time | null;
  originalDurationHours: number | null;
  /**
   * A level of effort that lasts as long as a new one does: no run has found links yet that tell its end. False on one that
   * had such links, and is something else at present.
   */
  unspanned?: boolean;
  remainingDurationHours: number | null;
  totalFloatHours: number | null;
  freeFloatHours?: number | null;
  critical: boolean;
  longestPath?: boolean;
  floatPath?: number | null;
  floatPathOrder?: number | null;
  /** By how much levelling delays it. 0: by nothing any more, but the project is still levelled. */
  leveledDelayHours?: number | null;
  /** Null: the project's default calendar. */
  calendarId: string | null;
  constraint: Constraint | null;
  /** Shown and logged, but not scheduled. */
  secondaryConstraint?: Constraint | null;
  /** Activity code values by the name of their code type. */
  codes: Record<string, string>;
  userFields?: Record<string, string>;
  steps?: ActivityStep[];
  /** Notebook texts by topic. */
  notebook?: Record<string, string>;
  notes?: string;
  /** Beside a percentage of another type; `physicalPercentOf` tells it for all. */
  physicalPercent?: number;
  /** The member project ("p1", "p2", …) while several projects are open as one. */
  projectId?: string;
  /** The unique id of the task in its Microsoft Project file. */
  mspUid?: number;
  /** What the last export to Microsoft Project called it, if it was added here to a plan that has come from there. */
  mspName?: string;
  taskMode?: 'manual' | 'auto';
  inactive?: boolean;
  deadline?: Time | null;
  /** Microsoft Project priority, 0 to 1000; absent is 500. */
  priority?: number;
  estimated?: boolean;
  /** Microsoft Project calls it a milestone, though it takes time. */
  markedMilestone?: boolean;
  /** The duration is one of time that passes, day and night, whatever the calendar says. */
  elapsed?: boolean;
  effortDriven?: boolean;
  hideBar?: boolean;
  onTimeline?: boolean;
  splits?: ActivitySplit[];
}

/** New values for some fields of an activity; undefined removes an optional one. */
export type ActivityPatch = { [Field in keyof Activity]?: Activity[Field] | undefined };

export interface Relationship {
  id: string;
  predecessorId: string;
  successorId: string;
  type: RelationshipType;
  lagHours: number;
  /** The lag is one of time that passes, day and night. */
  elapsedLag?: boolean;
  /** Written by scheduling: this link sets the successor's dates. */
  driving?: boolean;
  freeFloatHours?: number | null;
}

/** How many hours of its duration a day has in the Project layout, which goes by the day of the project. */
export function hoursPerWorkDay({ elapsed }: Pick<Activity, 'elapsed'>, hoursPerDay: number): number {
  return elapsed ? 24 : hoursPerDay;
}

export const relationshipTypes: readonly RelationshipType[] = ['FS', 'SS', 'FF', 'SF'];

/** The activity types as the detail panes offer them. */
export const activityTypeChoices: readonly (readonly [ActivityType, string])[] = [
  ['task', 'Task'],
  ['resource-dependent', 'Resource dependent'],
  ['milestone', 'Start milestone'],
  ['finish-milestone', 'Finish milestone'],
  ['loe', 'Level of effort'],
  ['wbs-summary', 'WBS summary'],
];

export const constraintTypeOptions: readonly (readonly [ConstraintType | '', string])[] = [
  ['', 'None'],
  ['start-on-or-after', 'Start on or after'],
  ['start-on-or-before', 'Start on or before'],
  ['finish-on-or-after', 'Finish on or after'],
  ['finish-on-or-before', 'Finish on or before'],
  ['start-on', 'Start on'],
  ['finish-on', 'Finish on'],
  ['mandatory-start', 'Mandatory start'],
  ['mandatory-finish', 'Mandatory finish'],
  ['as-late-as-possible', 'As late as possible'],
];

/** Level-of-effort and WBS-summary activities take their dates from others instead of being scheduled. */
export function isSummaryLike(activity: Activity): boolean {
  return activity.type === 'loe' || activity.type === 'wbs-summary';
}

/** Whether a planner has set the dates of an activity: until it begins, no scheduling run moves them. */
export function isScheduledByHand({ taskMode, status, start }: Activity): boolean {
  return taskMode === 'manual' && status === 'not-started' && start !== null;
}

export function isMilestone({ type }: Pick<Activity, 'type'>): boolean {
  return type === 'milestone' || type === 'finish-milestone';
}

/** A complete activity counts as such only with both actual dates. */
export function isFixed({ status, actualStart, actualFinish }: Activity): boolean {
  return status === 'complete' && actualStart !== null && actualFinish !== null;
}

/**
 * What stays when the duration, the work or the resources of an activity change. One without a type is like a new task of
 * Microsoft Project: it keeps the units of its resources.
 */
export function durationTypeOf({ durationType = 'fixed-units-time' }: Pick<Activity, 'durationType'>): DurationType {
  return durationType;
}

/** Whether an activity is work of its own that counts: no summary, and not inactive. */
export function isActiveTask({ type, inactive }: Pick<Activity, 'type' | 'inactive'>): boolean {
  return type !== 'wbs-summary' && !inactive;
}

/** What changes when an activity is to be of a type: a milestone takes no time, and a level of effort that of others. */
export function typeChange(activity: Pick<Activity, 'type' | 'unspanned'>, type: ActivityType): Partial<Activity> {
  const isEffort = [activity.type, type].includes('loe') && activity.type !== type;
  return {
    type,
    ...(isMilestone({ type }) && { originalDurationHours: 0, remainingDurationHours: 0 }),
    ...(isEffort && { unspanned: activity.unspanned ?? type === 'loe' }),
  };
}

/** Whether a delay of an activity would delay the project. What is complete may still be marked as critical. */
export function isOpenCritical({ critical, status }: Activity): boolean {
  return critical && status !== 'complete';
}

/** An activity that is not planned yet, with some of its fields. */
export function makeActivity(fields: Partial<Activity> & Pick<Activity, 'code' | 'name'>): Activity {
  return {
    id: makeId('act'),
    wbsId: null,
    type: 'task',
    status: 'not-started',
    percentComplete: 0,
    start: null,
    finish: null,
    baselineStart: null,
    baselineFinish: null,
    actualStart: null,
    actualFinish: null,
    originalDurationHours: 0,
    remainingDurationHours: 0,
    totalFloatHours: null,
    critical: false,
    calendarId: null,
    constraint: null,
    codes: {},
    ...fields,
  };
}

/** The working hours that have been done on an activity. As in scheduling, one that says no more has all to do. */
export function hoursDone(activity: Activity): number {
  if (activity.status === 'not-started') return 0;
  return Math.max(0, (activity.originalDurationHours ?? 0) - hoursToDo(activity));
}

/** The working hours that an activity still needs, as far as anything is known of them. */
export function hoursToDo({ remainingDurationHours, originalDurationHours }: Activity): number {
  return Math.max(0, remainingDurationHours ?? originalDurationHours ?? 0);
}
