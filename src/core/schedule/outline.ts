import { groupedBy } from '../../basics/grouping';
import { remembered } from '../../basics/remembered';
import { compareNatural } from '../../basics/texts';
import type { Time } from '../../basics/time';
import { treeRows } from '../../basics/tree';
import type { Activity } from './activity';
import { wbsTree } from './lookups';
import type { Schedule, WbsNode } from './schedule';
import { activityDates, type DateSource } from './span';

export interface WbsRow {
  kind: 'wbs';
  id: string;
  depth: number;
  label: string;
  start: Time | null;
  finish: Time | null;
}

export interface ActivityRow {
  kind: 'activity';
  id: string;
  depth: number;
  activity: Activity;
}

export type OutlineRow = WbsRow | ActivityRow;

/**
 * The schedule as its WBS outline: under each node its activities by start and Activity ID, then its child nodes,
 * with the dates of everything below rolled up. Collapsed nodes keep their own row.
 */
export function buildOutlineRows(
  schedule: Schedule,
  source: DateSource,
  collapsed: ReadonlySet<string> = new Set(),
): OutlineRow[] {
  const activities = sortedActivities[source](schedule.activities);
  const dates = rolledUpDates(schedule.wbs, activities, source);
  const rows: OutlineRow[] = [];

  const addActivities = (wbsId: string | null, depth: number) => {
    for (const activity of activities.get(wbsId) ?? [])
      rows.push({ kind: 'activity', id: activity.id, depth, activity });
  };
  addActivities(null, 0);
  for (const { node, depth } of treeRows(wbsTree(schedule.wbs), collapsed)) {
    rows.push({ kind: 'wbs', id: node.id, depth, label: `${node.code} ${node.name}`.trim(), ...dates.get(node.id)! });
    if (!collapsed.has(node.id)) addActivities(node.id, depth + 1);
  }
  return rows;
}

/** Sorting is most of the work, and it holds while nodes are folded and unfolded. */
const sortedActivities = {
  current: remembered((activities: readonly Activity[]) => activitiesByWbs(activities, 'current')),
  baseline: remembered((activities: readonly Activity[]) => activitiesByWbs(activities, 'baseline')),
};

function activitiesByWbs(activities: readonly Activity[], source: DateSource): Map<string | null, Activity[]> {
  const groups = groupedBy(activities, (activity) => activity.wbsId);
  const startOf = (activity: Activity) => activityDates(activity, source).start ?? 0;
  for (const group of groups.values()) {
    group.sort((a, b) => startOf(a) - startOf(b) || compareNatural(a.code, b.code));
  }
  return groups;
}

function rolledUpDates(
  wbs: readonly WbsNode[],
  activities: ReadonlyMap<string | null, Activity[]>,
  source: DateSource,
): Map<string, { start: Time | null; finish: Time | null }> {
  const { topDown, parentOf } = wbsTree(wbs);
  const dates = new Map(topDown.map((node) => [node.id, { start: null as Time | null, finish: null as Time | null }]));
  const widen = (id: string, start: Time | null, finish: Time | null) => {
    const own = dates.get(id)!;
    if (start !== null && (own.start === null || start < own.start)) own.start = start;
    if (finish !== null && (own.finish === null || finish > own.finish)) own.finish = finish;
  };
  for (let i = topDown.length - 1; i >= 0; i--) {
    const { id } = topDown[i];
    for (const activity of activities.get(id) ?? []) {
      const { start, finish } = activityDates(activity, source);
      widen(id, start, finish);
    }
    const parent = parentOf.get(id);
    const { start, finish } = dates.get(id)!;
    if (parent) widen(parent.id, start, finish);
  }
  return dates;
}
