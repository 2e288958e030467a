import { counted, nounFor } from '../../basics/texts';
import { commitSchedule } from '../../commands/commit-schedule';
import { askForMergeTarget } from '../../commands/questions';
import { mergeObs } from '../../core/edits/obs';
import { byId } from '../../core/schedule/lookups';
import { wbsOfObs } from '../../core/schedule/obs';
import type { ObsNode, Schedule } from '../../core/schedule/schedule';

/**
 * Removes an element of the organisation. The planner is asked who takes over what it was responsible for. Gives the
 * element to go on with, null for none; undefined when nothing has been removed.
 */
export async function deleteOrMergeObs(schedule: Schedule, element: ObsNode): Promise<ObsNode | null | undefined> {
  const { id, parentId, name } = element;
  const duties = wbsOfObs(schedule.wbs, id).length + (schedule.obsId === id ? 1 : 0);
  const them = nounFor(duties, 'it', 'them');
  const target =
    duties > 0
      ? await askForMergeTarget({
          question: `${name} is responsible for ${counted(duties, 'element')}. Type the OBS name to hand ${them} to, or leave empty to clear ${them}:`,
          proposal: byId(schedule.obs ?? []).get(parentId ?? '')?.name ?? '',
          candidates: ({ obs = [] }) => obs.filter((other) => other.id !== id),
          nameOf: (other) => other.name,
          unknown: (answer) => `No OBS named ${answer}.`,
        })
      : null;
  if (target === undefined) return undefined;
  const label = target ? `Merge OBS into ${target.name}` : 'Delete OBS';
  return commitSchedule((project) => mergeObs(project, id, target?.id ?? null), label) ? target : undefined;
}
