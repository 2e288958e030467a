import { counted, nameOrCode, nounFor } from '../../basics/texts';
import { addRecord } from '../../core/edits/change-records';
import { newNamedResource } from '../../core/edits/resources';
import { assignmentsByResource, byId } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { changeResource } from '../../core/tasks/resources/change-resource';
import type { ResourceColumn } from '../../core/tasks/resources/resource-columns';
import { mspUiStore } from '../../state/msp-ui-store';
import { projectStore } from '../../state/project-store';
import { commitSchedule } from '../commit-schedule';
import { askToDeleteResource } from '../delete-resource';
import { refusalOf } from './edit-cell';

/** Takes a text that was typed into a cell of the resource sheet. False when it is refused, as the status line then says. */
export function editResourceCell(id: string, { edit, label }: ResourceColumn, typed: string): boolean {
  const change = (schedule: Schedule) =>
    changeResource(schedule, id, (resource) => {
      const changed = edit!(resource, typed, schedule);
      // "Max." has its full stop.
      if (!changed) throw new Error(`"${typed}" is not a valid ${label.replace(/\.?$/, '.')}`);
      return changed;
    });
  return refusalOf(change, `Edit ${label}`) === null;
}

/** Adds a resource whose name was typed, and selects it; false without a name. */
export function addTypedResource(name: string): boolean {
  if (name.trim() === '') return false;
  const resource = newNamedResource(name);
  const isAdded = commitSchedule((schedule) => addRecord(schedule, 'resources', resource), 'Add resource');
  if (isAdded) mspUiStore.setState({ selRes: resource.id });
  return isAdded;
}

/** Deletes the selected resource with its assignments, and asks first when it has some. Tells whether it is gone. */
export async function deleteSelectedResource(): Promise<boolean> {
  const { schedule } = projectStore.getState();
  const resource = schedule && byId(schedule.resources).get(mspUiStore.getState().selRes ?? '');
  if (!resource) return false;
  const count = assignmentsByResource(schedule.assignments).get(resource.id)?.length ?? 0;
  const question = `This resource has ${counted(count, 'assignment')}. Delete it and its ${nounFor(count, 'assignment')}?`;
  if (!(await askToDeleteResource(resource, nameOrCode(resource), count > 0 ? question : ''))) return false;
  mspUiStore.setState({ selRes: null });
  return true;
}
