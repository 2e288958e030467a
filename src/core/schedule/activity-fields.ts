import { each } from '../../basics/grouping';
import type { FieldWith } from '../../basics/traits';
import type { Activity } from './activity';

/** What becomes of a field when the project goes to another program as a file, or comes back from there. */
export type FileTrait =
  /** What was entered here outlasts an update from a newer file, unless that has changed it. */
  | 'kept'
  /** Files of P6 have no place for it: an export leaves it out, and an update leaves it as it is here. */
  | 'notInXer'
  /** The same of Microsoft Project XML. */
  | 'notInMspXml'
  /** Nobody enters it for a single record, or other fields tell the same where it is absent. So nothing is lost with it. */
  | 'derived';

/** What some parts of the program do with a field of an activity, and not with every other. */
type Trait =
  | FileTrait
  /** It is a date of the plan or of the work, which moves with the whole project and may have a mistyped year. */
  | 'date'
  /** A scheduling run writes it. */
  | 'run'
  /** Whoever merges a reflection is told of the activities in which it has changed. */
  | 'told';

/** All fields, so that the compiler asks about a new one. */
export const activityFields = {
  ...each(['derived'], 'id'),
  ...each(['derived', 'notInXer'], 'baselineBudget'),
  ...each(['derived', 'notInXer', 'notInMspXml'], 'projectId', 'unspanned', 'mspName'),
  ...each(['run'], 'critical', 'totalFloatHours', 'freeFloatHours', 'lateStart', 'lateFinish'),
  ...each(['run', 'notInMspXml'], 'longestPath', 'floatPath', 'floatPathOrder'),
  ...each(['run', 'notInXer', 'notInMspXml'], 'leveledDelayHours'),
  ...each(['date'], 'baselineStart', 'baselineFinish'),
  ...each(['date', 'told'], 'start', 'finish', 'actualStart', 'actualFinish'),
  ...each(['date', 'told', 'kept'], 'suspendDate', 'resumeDate'),
  ...each(['date', 'told', 'kept', 'notInMspXml'], 'expectedFinish'),
  ...each(['date', 'notInXer'], 'deadline'),
  ...each(['told'], 'name', 'wbsId', 'type', 'calendarId', 'constraint'),
  ...each(['told'], 'status', 'percentComplete', 'originalDurationHours', 'remainingDurationHours'),
  ...each(['told', 'notInMspXml'], 'code'),
  ...each(['told', 'kept'], 'physicalPercent', 'durationType'),
  ...each(
    ['told', 'kept', 'notInMspXml'],
    'codes',
    'userFields',
    'steps',
    'notebook',
    'secondaryConstraint',
    'pctType',
  ),
  ...each(['kept', 'notInMspXml'], 'levelingPriority'),
  ...each(['notInXer', 'notInMspXml'], 'onTimeline'),
  ...each(['notInXer'], 'mspUid', 'seq', 'taskMode', 'inactive', 'priority', 'estimated', 'markedMilestone', 'elapsed'),
  ...each(['notInXer'], 'effortDriven', 'hideBar', 'splits', 'notes'),
} satisfies Record<keyof Activity, readonly Trait[]>;

/** The fields of an activity with a trait. */
export type ActivityFieldWith<Wanted extends Trait> = FieldWith<typeof activityFields, Wanted>;
