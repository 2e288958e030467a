/*
 * Asks what should become of a role's assignments, commits the merge or deletion, and reports the
 * outcome in the status text. Deleting a role with recorded work can take two calls: the first
 * leaves the role in place with nothing left to do, the second removes it.
 */
import { counted, nounFor } from '../../basics/texts';
import { commitSchedule, setStatusText } from '../../commands/commit-schedule';
import { fateOfRecorded, recordedOn, sayWhatIsDeleted } from '../../commands/delete-resource';
import { askForMergeTarget, scheduleIfConfirmed } from '../../commands/questions';
import { assignmentsPerRole, isWaitingFor, mergeRole } from '../../core/edits/roles';
import type { Role } from '../../core/schedule/resources';
import type { Schedule } from '../../core/schedule/schedule';
import { projectStore } from '../../state/project-store';

/**
 * Removes a role. One in use can be merged into another first, which the planner is asked for. Gives the role to go on
 * with, null for none; undefined when nothing has been removed.
 */
export async function deleteOrMergeRole(schedule: Schedule, role: Role): Promise<Role | null | undefined> {
  const others = ({ roles = [] }: Schedule) => roles.filter(({ id }) => id !== role.id);
  const uses = assignmentsPerRole(schedule.assignments).get(role.id) ?? 0;
  const first = others(schedule).at(0);
  const them = nounFor(uses, 'it', 'them');
  const waiting = schedule.assignments.filter(isWaitingFor(role.id));
  const fate = fateOfRecorded(waiting, 'h', 'role');
  // This confirmation is only for the case without another role. If there is one, the same warning
  // is made part of the merge question below.
  if (!first && fate && !(await scheduleIfConfirmed(`Delete ${role.code}?\n\n${fate}`))) return undefined;
  // Three answers are told apart: a role to merge into, null to delete without merging, and
  // undefined to stop. An unused role gives null without a question.
  const target =
    uses > 0 && first
      ? await askForMergeTarget({
          question: `${role.code} is used by ${counted(uses, 'assignment')}. Type the Role ID to merge ${them} into, or leave empty to remove the role from ${them}:${fate && `\n\nIf left empty, ${fate}`}`,
          proposal: first.code,
          candidates: others,
          nameOf: ({ code }) => code,
          unknown: (code) => `No role ${code}.`,
        })
      : null;
  if (target === undefined) return undefined;
  const label = target ? `Merge role into ${target.code}` : 'Delete role';
  if (!commitSchedule((project) => mergeRole(project, role.id, target?.id ?? null), label)) return undefined;
  if (target) {
    setStatusText(`Merged ${role.code} into ${target.code}.`);
    return target;
  }
  // The store is read again because a successful commit may still have kept the role, and only a
  // role that is really gone gives null.
  const isGone = !projectStore.getState().schedule?.roles?.some(({ id }) => id === role.id);
  sayWhatIsDeleted(role.code, recordedOn(waiting, 'h'), isGone);
  return isGone ? null : undefined;
}
