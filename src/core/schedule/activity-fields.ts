import { each } from '../../basics/grouping';
import type { Activity } from './activity';

/** What some parts of the program do with a field of an activity, and not with every other. */
type Trait =
  /** It is a date of the plan or of the work, which moves with the whole project and may have a mistyped year. */
  | 'date'
  /** A scheduling run writes it. */
  | 'run'
  /** Whoever merges a reflection is told of the activities in which it has changed. */
  | 'told'
  /** What was entered here outlasts an update from a newer file, unless that has changed it. */
  | 'kept'
  /** The same, but files from Microsoft Project tell it of every task: what is absent there has its usual value. */
  | 'keptFromP6';

/** All fields, so that the compiler asks about a new one. */
const traits = {
  ...each([], 'id', 'projectId', 'onProjectCalendar', 'mspUid', 'baselineBudget'),
  ...each(['run'], 'critical', 'longestPath', 'totalFloatHours', 'freeFloatHours', 'lateStart', 'lateFinish'),
  ...each(['run'], 'floatPath', 'floatPathOrder', 'leveledDelayHours'),
  ...each(['date'], 'baselineStart', 'baselineFinish'),
  ...each(['date', 'told'], 'start', 'finish', 'actualStart', 'actualFinish'),
  ...each(['date', 'told', 'kept'], 'expectedFinish'),
  ...each(['date', 'told', 'keptFromP6'], 'suspendDate', 'resumeDate'),
  ...each(['date', 'keptFromP6'], 'deadline'),
  ...each(['told'], 'code', 'name', 'wbsId', 'type', 'calendarId', 'constraint'),
  ...each(['told'], 'status', 'percentComplete', 'originalDurationHours', 'remainingDurationHours'),
  ...each(['told', 'kept'], 'codes', 'userFields', 'steps', 'notebook', 'secondaryConstraint'),
  ...each(['told', 'kept'], 'pctType', 'physicalPercent'),
  ...each(['told', 'keptFromP6'], 'durationType'),
  ...each(['kept'], 'levelingPriority', 'onTimeline'),
  ...each(['keptFromP6'], 'seq', 'taskMode', 'inactive', 'priority', 'estimated', 'markedMilestone', 'elapsed'),
  ...each(['keptFromP6'], 'effortDriven', 'hideBar', 'splits', 'notes'),
} satisfies Record<keyof Activity, readonly Trait[]>;

/** The fields with a trait. */
export type FieldWith<Wanted extends Trait> = {
  [Field in keyof typeof traits]: Wanted extends (typeof traits)[Field][number] ? Field : never;
}[keyof typeof traits];

export function fieldsWith<Wanted extends Trait>(trait: Wanted): FieldWith<Wanted>[] {
  const all = Object.entries<readonly Trait[]>(traits);
  return all.filter(([, own]) => own.includes(trait)).map(([field]) => field as FieldWith<Wanted>);
}
