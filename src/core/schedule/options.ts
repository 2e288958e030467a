/** How a project is scheduled; kept in the project, where missing keys take their defaults. */
export interface ScheduleOptions {
  /** Which predecessors constrain an activity that has started. */
  outOfSequence: 'retained-logic' | 'progress-override' | 'actual-dates';
  floatType: 'finish' | 'start' | 'smallest';
  criticalBy: 'float' | 'longest-path';
  criticalFloatHours: number;
  /** The start of a predecessor that SS and SF lags count from. */
  ssLagFrom: 'actual-start' | 'early-start';
  openEndsCritical: boolean;
  levelWhenScheduling: boolean;
  useExpectedFinish: boolean;
  floatPaths: FloatPathOptions | null;
  /** Leaves out the links between different projects that are open as one. */
  ignoreExternal: boolean;
  lagCalendar: 'predecessor' | 'successor' | '24h' | 'project';
  /** With several projects open: late dates count from each project's own finish or from the latest of all. */
  floatBasis: 'each-project' | 'opened-projects';
  recalcCosts: boolean;
  autoSchedule: boolean;
}

/** Numbers the chains of activities that lead to one activity by their float. */
export interface FloatPathOptions {
  /** Null while none has been chosen; there are no paths then. */
  endActivityId: string | null;
  count?: number;
}

export const defaultFloatPathCount = 10;

export const defaultScheduleOptions: ScheduleOptions = {
  outOfSequence: 'retained-logic',
  floatType: 'finish',
  criticalBy: 'float',
  criticalFloatHours: 0,
  ssLagFrom: 'actual-start',
  openEndsCritical: false,
  levelWhenScheduling: false,
  useExpectedFinish: false,
  floatPaths: null,
  ignoreExternal: false,
  lagCalendar: 'predecessor',
  floatBasis: 'each-project',
  recalcCosts: false,
  autoSchedule: false,
};

export interface LevelingOptions {
  preserveFinish: boolean;
  levelWithinFloat: boolean;
  /** Counts only while there are no `priorities`. */
  priority: string;
  priorities?: LevelingPriority[];
  /** Null: every resource with a limit. */
  resourceIds: string[] | null;
}

/** A field by whose values activities get their resources, the smallest first or, with `desc`, the largest. */
export interface LevelingPriority {
  field: string;
  desc?: boolean;
}

export const defaultLevelingOptions: LevelingOptions = {
  preserveFinish: false,
  levelWithinFloat: false,
  priority: 'late-start',
  resourceIds: null,
};

/** The fields that decide in turn which activity gets its resources first. */
export function levelingPriorities(options: Partial<LevelingOptions>): LevelingPriority[] {
  const { priorities, priority = defaultLevelingOptions.priority } = options;
  return priorities?.length ? priorities : [{ field: priority }];
}

/** The priorities that every project can be levelled by; activity codes and user fields come on top. */
export const levelingPriorityFields: readonly (readonly [field: string, label: string])[] = [
  ['leveling-priority', 'Activity Leveling Priority'],
  ['total-float', 'Total Float'],
  ['late-start', 'Late Start'],
  ['early-start', 'Early Start'],
  ['late-finish', 'Late Finish'],
  ['early-finish', 'Early Finish'],
  ['original-duration', 'Original Duration'],
  ['remaining-duration', 'Remaining Duration'],
  ['project-priority', 'Project Leveling Priority'],
  ['activity-id', 'Activity ID'],
  ['msp-priority', 'Priority (MS Project, higher first)'],
];
