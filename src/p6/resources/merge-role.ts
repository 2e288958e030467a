import { counted, nounFor } from '../../basics/texts';
import { commitSchedule } from '../../commands/commit-schedule';
import { recordedOn, sayWhatStays } from '../../commands/delete-resource';
import { askForMergeTarget } from '../../commands/questions';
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
  const recorded = recordedOn(schedule.assignments.filter(isWaitingFor(role.id)), 'h');
  const known = recorded && `, and has recorded ${recorded}`;
  const target =
    uses > 0 && first
      ? await askForMergeTarget({
          question: `${role.code} is used by ${counted(uses, 'assignment')}${known}. Type the Role ID to merge ${them} into, or leave empty to remove the role from ${them}:`,
          proposal: first.code,
          candidates: others,
          nameOf: ({ code }) => code,
          unknown: (code) => `No role ${code}.`,
        })
      : null;
  if (target === undefined) return undefined;
  const label = target ? `Merge role into ${target.code}` : 'Delete role';
  if (!commitSchedule((project) => mergeRole(project, role.id, target?.id ?? null), label)) return undefined;
  if (!projectStore.getState().schedule?.roles?.some(({ id }) => id === role.id)) return target;
  sayWhatStays(role.code, recorded);
  return undefined;
}
