import { groupedBy } from '../../basics/grouping';
import { joined } from '../../basics/lists';
import { remembered, rememberedLast } from '../../basics/remembered';
import { compareNatural } from '../../basics/texts';
import { earlier, later, type Time } from '../../basics/time';
import { groupKeeper } from '../../basics/unchanged';
import type { Activity } from './activity';
import { countedActivities } from './counted';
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

interface OutlineActivity {
  kind: 'activity';
  id: string;
  depth: number;
  activity: Activity;
}

export type OutlineRow = WbsRow | OutlineActivity;

/**
 * The schedule as its WBS outline: under each node what `activitiesUnder` gives and its child nodes, with the dates of
 * everything below rolled up. Collapsed nodes keep their own row.
 */
export function buildOutlineRows(
  schedule: Schedule,
  source: DateSource,
  collapsed?: ReadonlySet<string>,
): OutlineRow[] {
  const groups = activitiesByWbs(schedule.activities);
  const dates = rolledUpDates(schedule.wbs, groups, source);
  return joined(
    outlineParts(schedule, { source, collapsed }).map((part): readonly OutlineRow[] => {
      const { depth } = part;
      if ('wbsId' in part) return listed[source](groups.get(part.wbsId)!).rowsAt(depth).slice(part.from, part.end);
      const { id, code, name } = part.node;
      return [{ kind: 'wbs', id, depth, label: `${code} ${name}`.trim(), ...dates.get(id)! }];
    }),
  );
}

/** Activities of one WBS node, or of the project, that follow each other: their places in the list of all of them. */
interface ActivityRun {
  wbsId: string | null;
  from: number;
  end: number;
  depth: number;
}

/** A WBS node, with what lies under it in the parts that follow. */
interface NodePart {
  node: WbsNode;
  depth: number;
}

interface OutlineOptions {
  source?: DateSource;
  collapsed?: ReadonlySet<string> | undefined;
  /** Activities come before all child nodes, wherever they have their places. */
  activitiesFirst?: boolean;
}

/** What the outline is made of, from the top down. */
export function outlineParts(
  { activities, wbs }: Pick<Schedule, 'activities' | 'wbs'>,
  { source = 'current', collapsed, activitiesFirst = false }: OutlineOptions = {},
): readonly (ActivityRun | NodePart)[] {
  const groups = activitiesByWbs(activities);
  const { childrenOf } = wbsTree(wbs);
  const parts: (ActivityRun | NodePart)[] = [];
  /** The last of these comes next. */
  const waiting: (ActivityRun | NodePart)[] = [];
  const wait = (wbsId: string | null, depth: number) => {
    const group = groups.get(wbsId);
    const under = group ? listed[source](group).activities : none;
    for (const part of partsUnder(under, childrenOf.get(wbsId), activitiesFirst).reverse()) {
      waiting.push('id' in part ? { node: part, depth } : { ...part, wbsId, depth });
    }
  };
  wait(null, 0);
  for (let next = waiting.pop(); next; next = waiting.pop()) {
    parts.push(next);
    if ('node' in next && !collapsed?.has(next.node.id)) wait(next.node.id, next.depth + 1);
  }
  return parts;
}

/** What stands directly under a WBS node, or under the project, in the order of the outline. */
export function rowsUnder(schedule: Schedule, wbsId: string | null): (Activity | WbsNode)[] {
  const activities = activitiesUnder(schedule, wbsId);
  const parts = partsUnder(activities, wbsTree(schedule.wbs).childrenOf.get(wbsId));
  return joined<Activity | WbsNode>(
    parts.map((part) => ('id' in part ? [part] : activities.slice(part.from, part.end))),
  );
}

/** The same as runs of activities and the nodes between them. Activities that have no place come before all nodes. */
function partsUnder(
  activities: readonly Activity[],
  nodes: readonly WbsNode[] = [],
  activitiesFirst = false,
): (Pick<ActivityRun, 'from' | 'end'> | WbsNode)[] {
  const parts: (Pick<ActivityRun, 'from' | 'end'> | WbsNode)[] = [];
  // Where one has a place, the first has.
  const isMixed = !activitiesFirst && activities[0]?.seq !== undefined;
  let from = 0;
  const addRun = (end: number) => {
    if (end > from) parts.push({ from, end });
    from = end;
  };
  if (!isMixed) addRun(activities.length);
  for (const node of nodes) {
    let end = from;
    while (end < activities.length && placeOf(activities[end]) <= node.seq) end++;
    addRun(end);
    parts.push(node);
  }
  addRun(activities.length);
  return parts;
}

/**
 * The activities directly under a WBS node, or under the project, in the order of the outline: by their places, else by
 * current start and Activity ID. It is the very same list until one of them changes, so that what is remembered by it
 * outlasts edits of others.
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
  const activities = group.toSorted(
    (a, b) => placeOf(a) - placeOf(b) || startOf(a) - startOf(b) || compareNatural(a.code, b.code),
  );
  const dates = { start: null as Time | null, finish: null as Time | null };
  for (const activity of countedActivities(activities)) widen(dates, activityDates(activity, source));
  const rowsAt = rememberedLast((depth: number) =>
    activities.map((activity): OutlineActivity => ({ kind: 'activity', id: activity.id, depth, activity })),
  );
  return { activities, dates, rowsAt };
}

/** What came without a place to others that have one stands last. */
const placeOf = ({ seq = Number.MAX_VALUE }: Activity) => seq;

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
