import { lastingNetwork, type NetworkInputs, type NetworkLayout, networkOf } from '../../layouts/network';
import { type Activity, isActiveTask } from '../../schedule/activity';
import { findLinkEnds } from '../../schedule/activity-places';
import { linkChains } from '../../schedule/activity-records';

/**
 * Tasks as boxes in columns by logic: each stands to the right of all its predecessors, and the boxes of a column follow
 * each other by start. Summary and inactive tasks have none.
 */
export function layoutNetworkDiagram(schedule: NetworkInputs): NetworkLayout {
  const { activities } = schedule;
  const startOf = (place: number) => activities[place].start ?? 0;
  const order = activities.flatMap((task, place) => (isActiveTask(task) ? place : []));
  order.sort((a, b) => startOf(a) - startOf(b));
  const columnOf = columnsByLogic(schedule, order);
  const columns: Activity[][] = [];
  for (const place of order) {
    while (columns.length <= columnOf[place]) columns.push([]);
    columns[columnOf[place]].push(activities[place]);
  }
  return networkOf(columns);
}

/** Lays out the diagram again and again, for a view of it; it is the very same one until a box moves. */
export const lastingNetworkDiagram = () => lastingNetwork(layoutNetworkDiagram, ['id', 'start', 'type', 'inactive']);

/**
 * By the place of a task: 0 without predecessors, else one more than the largest column of them. On a loop, a predecessor
 * whose own column is still being looked for counts as 0, so the order decides where the loop begins.
 */
function columnsByLogic({ activities, relationships }: NetworkInputs, order: readonly number[]): Int32Array {
  const { from } = findLinkEnds(activities, relationships);
  const { first, next } = linkChains(activities, relationships).to;
  const columns = new Int32Array(activities.length);
  /** The column that the predecessors looked at so far ask for. */
  const asked = new Int32Array(activities.length);
  /** The link into each task that is looked at next. */
  const link = first.slice();
  const isShown = new Uint8Array(activities.length);
  for (const place of order) isShown[place] = 1;
  const isMet = new Uint8Array(activities.length);
  // Chains can be longer than calls can be nested.
  const path: number[] = [];
  const meet = (place: number) => {
    isMet[place] = 1;
    path.push(place);
  };
  for (const start of order) {
    if (!isMet[start]) meet(start);
    while (path.length > 0) {
      const place = path[path.length - 1];
      const current = link[place];
      const predecessor = from[current];
      if (current < 0) {
        columns[place] = asked[place];
        path.pop();
      } else if (isShown[predecessor] && !isMet[predecessor]) {
        meet(predecessor);
      } else {
        if (isShown[predecessor]) asked[place] = Math.max(asked[place], columns[predecessor] + 1);
        link[place] = next[current];
      }
    }
  }
  return columns;
}
