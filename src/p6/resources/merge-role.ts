import { counted, nounFor } from '../../basics/texts';
import { commitSchedule } from '../../commands/commit-schedule';
import { askForMergeTarget } from '../../commands/questions';
import { assignmentsPerRole, mergeRole } from '../../core/edits/roles';
import type { Role } from '../../core/schedule/resources';
import type { Schedule } from '../../core/schedule/schedule';

/**
 * Removes a role. One in use can be merged into another first, which the planner is asked for. Gives the role to go on
 * with, null for none; undefined when nothing has been removed.
 */
export async function deleteOrMergeRole(schedule: Schedule, role: Role): Promise<Role | null | undefined> {
  const others = ({ roles = [] }: Schedule) => roles.filter(({ id }) => id !== role.id);
  const uses = assignmentsPerRole(schedule.assignments).get(role.id) ?? 0;
  const first = others(schedule).at(0);
  const them = nounFor(uses, 'it', 'them');
  const target =
    uses > 0 && first
      ? await askForMergeTarget({
          question: `${role.code} is used by ${counted(uses, 'assignment')}. Type the Role ID to merge ${them} into, or leave empty to remove the role from ${them}:`,
          proposal: first.code,
          candidates: others,
          nameOf: ({ code }) => code,
          unknown: (code) => `No role ${code}.`,
        })
      : null;
  if (target === undefined) return undefined;
  const label = target ? `Merge role into ${target.code}` : 'Delete role';
  return commitSchedule((project) => mergeRole(project, role.id, target?.id ?? null), label) ? target : undefined;
}
