import { counted, nounFor } from '../../basics/texts';
import { linkedElementIds } from '../../core/model/linking/element-links';
import { byId } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { projectStore } from '../../state/project-store';

/**
 * What the model loses with the activities that are no longer left, and for how long, as a sentence to add to another; it
 * may be empty.
 */
export function lostWork(before: Schedule, left: Schedule, howLong = ''): string {
  const { links } = projectStore.getState();
  if (links.length === 0) return '';
  const [had, has] = [byId(before.activities), byId(left.activities)];
  const lost = links.filter(({ activityId }) => had.has(activityId) && !has.has(activityId));
  const count = linkedElementIds(lost).size;
  if (count === 0) return '';
  return ` ${counted(count, 'element')} of the model ${nounFor(count, 'loses', 'lose')} this work${howLong}.`;
}
