import { plainNumber } from '../../../basics/numbers';
import { withFields } from '../../../basics/unchanged';
import { withProjectSettings } from '../../edits/project-details';
import { withOwn } from '../../merged-projects/member-sources';
import { hoursAsDays, projectHoursPerDay } from '../../schedule/lookups';
import type { ScheduleOptions } from '../../schedule/options';
import { openProjects } from '../../schedule/own-project';
import type { Schedule } from '../../schedule/schedule';

type NewTaskMode = NonNullable<Schedule['newTaskMode']>;

/** The options of a project as a form shows them. */
export interface ProjectOptionsForm {
  newTaskMode: NewTaskMode;
  currency: string;
  /** The slack up to which tasks are critical, in days. */
  criticalDays: string;
  /** Each of the projects that are open together has critical paths of its own. */
  hasPathPerProject: boolean;
}

export function projectOptionsOf(schedule: Schedule): ProjectOptionsForm {
  const { projectSettings, scheduleOptions } = schedule;
  return {
    newTaskMode: newTaskModeOf(schedule) ?? 'auto',
    currency: projectSettings?.currency ?? '',
    criticalDays: String(hoursAsDays(scheduleOptions?.criticalFloatHours ?? 0, projectHoursPerDay(schedule), 0)),
    hasPathPerProject: scheduleOptions?.floatBasis === 'each-project',
  };
}

/** Whether new tasks are scheduled by hand; null where several open projects differ in it. */
export function newTaskModeOf(schedule: Schedule): NewTaskMode | null {
  const [mode, ...others] = new Set(openProjects(schedule).map((project) => project.newTaskMode ?? 'auto'));
  return others.length > 0 ? null : mode;
}

export function withNewTaskMode(schedule: Schedule, newTaskMode: NewTaskMode): Schedule {
  return withOwn(schedule, null, { newTaskMode });
}

/** The project with the options that were changed in a form since it opened. Its slack becomes the whole days shown. */
export function applyProjectOptions(
  schedule: Schedule,
  opened: ProjectOptionsForm,
  edited: ProjectOptionsForm,
): Schedule {
  let result = schedule;
  const isChanged = (field: keyof ProjectOptionsForm) => edited[field] !== opened[field];
  const setOption = (option: Partial<ScheduleOptions>) => {
    result = withFields(result, { scheduleOptions: { ...result.scheduleOptions, ...option } });
  };
  if (isChanged('newTaskMode')) result = withNewTaskMode(result, edited.newTaskMode);
  if (isChanged('currency')) result = withProjectSettings(result, { currency: edited.currency });
  const criticalFloatHours = (plainNumber(edited.criticalDays) ?? 0) * projectHoursPerDay(schedule);
  if (criticalFloatHours !== (schedule.scheduleOptions?.criticalFloatHours ?? 0)) setOption({ criticalFloatHours });
  if (isChanged('hasPathPerProject')) {
    setOption({ floatBasis: edited.hasPathPerProject ? 'each-project' : 'opened-projects' });
  }
  return result;
}
