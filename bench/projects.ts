import { dayMs } from '../src/basics/time';
import { scheduleProject } from '../src/core/engine/schedule-project';
import type { Schedule } from '../src/core/schedule/schedule';
import { makeLargeProject } from './large-project';
import { once } from './measure';
import { withResources } from './resources';

/** The project of 50,000 activities that most subjects work on. */
export const largeProject = once(() => makeLargeProject(50_000));

/** The same with 40 resources and 100,000 assignments. */
export const resourcedProject = once(() => withResources(largeProject(), 40));

/** The same where all work takes as long as its resources need for it. */
export const resourceDependentProject = once((): Schedule => {
  const { activities, resources, assignments, ...project } = resourcedProject();
  return {
    ...project,
    activities: activities.map((activity) => ({ ...activity, type: 'resource-dependent' })),
    resources: resources.map((resource) => ({ ...resource, calendarId: project.defaultCalendarId })),
    assignments: assignments.map((assignment) => ({ ...assignment, remainingPerHour: 1 })),
  };
});

/** The usual yardstick. The data date is a day later, so that the run has dates to move. */
export function schedulingRun(schedule: Schedule): void {
  scheduleProject({ ...schedule, dataDate: schedule.dataDate! + dayMs });
}
