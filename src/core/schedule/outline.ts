import { groupedBy } from '../../basics/grouping';
import { joined } from '../../basics/lists';
import { remembered, rememberedLast } from '../../basics/remembered';
import { compareNatural } from '../../basics/texts';
import { earlier, later, type Time } from '../../basics/time';
import { treeRows } from '../../basics/tree';
import { groupKeeper } from '../../basics/unchanged';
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
  const groups = activitiesByWbs(schedule.activities);
  const dates = rolledUpDates(schedule.wbs, groups, source);
  const rows: (readonly OutlineRow[])[] = [];

  const addActivities = (wbsId: string | null, depth: number) => {
    const group = groups.get(wbsId);
    if (group) rows.push(listed[source](group).rowsAt(depth));
  };
  addActivities(null, 0);
  for (const { node, depth } of treeRows(wbsTree(schedule.wbs), collapsed)) {
    const label = `${node.code} ${node.name}`.trim();
    rows.push([{ kind: 'wbs', id: node.id, depth, label, ...dates.get(node.id)! }]);
    if (!collapsed.has(node.id)) addActivities(node.id, depth + 1);
  }
  return joined(rows);
}

/**
 * The activities directly under a WBS node, or under the project, in the order of the outline by current dates. It is the
 * very same list until one of them changes, so that what is remembered by it outlasts edits of others.
 */
export function activitiesUnder({ activities }: Schedule, wbsId: string | null): readonly Activity[] {
  const group = activitiesByWbs(activities).get(wbsId);
  return group ? listed.current(group).activities : none;
}

const none: readonly Activity[] = [];

const keepGroups = groupKeeper<string | null, Activity>();

const activitiesByWbs = remembered((activities: readonly Activity[]) =>
  keepGroups(groupedBy(activities, ({ wbsId }) => wbsId)),
);

/** Sorting is most of the work, so it is only done again for a group in which something changed. */
const listed = {
  current: remembered((group: readonly Activity[]) => listedBy('current', group)),
  baseline: remembered((group: readonly Activity[]) => listedBy('baseline', group)),
};

function listedBy(source: DateSource, group: readonly Activity[]) {
  const startOf = (activity: Activity) => activityDates(activity, source).start ?? 0;
  const activities = group.toSorted((a, b) => startOf(a) - startOf(b) || compareNatural(a.code, b.code));
  const dates = { start: null as Time | null, finish: null as Time | null };
  for (const activity of activities) widen(dates, activityDates(activity, source));
  const rowsAt = rememberedLast((depth: number) =>
    activities.map((activity): ActivityRow => ({ kind: 'activity', id: activity.id, depth, activity })),
  );
  return { activities, dates, rowsAt };
}

interface Dates {
  start: Time | null;
  finish: Time | null;
}

function rolledUpDates(
  wbs: readonly WbsNode[],
  groups: ReadonlyMap<string | null, readonly Activity[]>,
  source: DateSource,
): Map<string, Dates> {
  const { topDown, parentOf } = wbsTree(wbs);
  const dates = new Map<string, Dates>();
  for (const { id } of topDown) {
    const group = groups.get(id);
    dates.set(id, group ? { ...listed[source](group).dates } : { start: null, finish: null });
  }
  for (let i = topDown.length - 1; i >= 0; i--) {
    const parent = parentOf.get(topDown[i].id);
    if (parent) widen(dates.get(parent.id)!, dates.get(topDown[i].id)!);
  }
  return dates;
}

function widen(dates: Dates, { start, finish }: Dates): void {
  dates.start = earlier(dates.start, start);
  dates.finish = later(dates.finish, finish);
}
