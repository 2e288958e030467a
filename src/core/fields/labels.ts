import type { ActivityStatus, ActivityType, ConstraintType, DurationType, PercentType } from '../schedule/activity';
import type { Resource } from '../schedule/resources';
import type { IndicatorColor, ProjectSettings, WbsNode } from '../schedule/schedule';

/** Values and the texts that users see for them, in the order in which editors offer them. */
export type LabelTable<Value extends string> = Readonly<Record<Value, string>>;

export const activityTypeLabels: LabelTable<ActivityType> = {
  task: 'Task Dependent',
  'resource-dependent': 'Resource Dependent',
  loe: 'Level of Effort',
  milestone: 'Start Milestone',
  'finish-milestone': 'Finish Milestone',
  'wbs-summary': 'WBS Summary',
};

export const activityStatusLabels: LabelTable<ActivityStatus> = {
  'not-started': 'Not Started',
  'in-progress': 'In Progress',
  complete: 'Completed',
};

export const constraintTypeLabels: LabelTable<ConstraintType> = {
  'start-on-or-after': 'Start On or After',
  'start-on-or-before': 'Start On or Before',
  'finish-on-or-after': 'Finish On or After',
  'finish-on-or-before': 'Finish On or Before',
  'start-on': 'Start On',
  'finish-on': 'Finish On',
  'mandatory-start': 'Mandatory Start',
  'mandatory-finish': 'Mandatory Finish',
  'as-late-as-possible': 'As Late As Possible',
};

export const durationTypeLabels: LabelTable<DurationType> = {
  'fixed-duration-units-time': 'Fixed Duration and Units/Time',
  'fixed-duration-units': 'Fixed Duration and Units',
  'fixed-units': 'Fixed Units',
  'fixed-units-time': 'Fixed Units/Time',
};

export const percentTypeLabels: LabelTable<PercentType> = {
  duration: 'Duration',
  physical: 'Physical',
  units: 'Units',
};

/** Of projects and of the elements of their WBS. */
export const projectStatusLabels: LabelTable<NonNullable<WbsNode['status']>> = {
  planned: 'Planned',
  active: 'Active',
  inactive: 'Inactive',
  'what-if': 'What-If',
};

/** The baselines that earned value can be held against. */
export const evBaselineLabels: LabelTable<NonNullable<ProjectSettings['evBaseline']>> = {
  project: 'Project Baseline',
  bl2: 'Baseline 2',
  bl3: 'Baseline 3',
};

export const resourceTypeLabels: LabelTable<Resource['type']> = {
  labor: 'Labor',
  equipment: 'Nonlabor',
  material: 'Material',
};

/** For the priorities 1 to 5. */
export const levelingPriorityLabels = ['Top', 'High', 'Normal', 'Low', 'Lowest'];

export const indicatorIcons: LabelTable<IndicatorColor> = { Red: '🔴', Yellow: '🟡', Green: '🟢', Blue: '🔵' };

/** The value that a label stands for; none for any other text. */
export function valueOfLabel<Value extends string>(table: LabelTable<Value>, label: unknown): Value | undefined {
  return (Object.keys(table) as Value[]).find((value) => table[value] === label);
}
