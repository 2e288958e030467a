import { deleteActivities } from '../src/core/edits/activity-sets';
import type { Schedule } from '../src/core/schedule/schedule';
import { projectStore } from '../src/state/project-store';
import { compare, type Subject } from './measure';
import { resourceDependentProject, resourcedProject } from './projects';

/** An edit after which every assignment stands in another place of the list. */
export const editSubject: Subject = {
  name: 'deleting the first of 50,000 activities, all resource dependent / none',
  goal: 1.5,
  measure: () =>
    compare({
      subject: () => deleteFirst(resourceDependentProject()),
      yardstick: () => deleteFirst(resourcedProject()),
      rounds: 7,
    }),
};

function deleteFirst(schedule: Schedule): void {
  const { setSchedule, commit } = projectStore.getState();
  setSchedule(schedule);
  const opened = projectStore.getState().schedule!;
  commit(deleteActivities(opened, [opened.activities[0].id]), 'Delete');
  setSchedule(null);
}
