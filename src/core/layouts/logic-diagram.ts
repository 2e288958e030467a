import { type DateSpan, spanOfDates } from '../../basics/date-span';
import { groupedBy } from '../../basics/grouping';
import { compareNatural } from '../../basics/texts';
import type { Time } from '../../basics/time';
import { haveSame } from '../../basics/unchanged';
import { type Activity, isMilestone, isSummaryLike, type Relationship } from '../schedule/activity';
import { findLinkEnds } from '../schedule/activity-places';
import { byId, wbsPaths } from '../schedule/lookups';
import type { Schedule } from '../schedule/schedule';
import { actualOrPlannedDates } from '../schedule/span';
import { FreeRows } from './free-rows';

/** The dated activities of a project, packed into rows that are as few as possible. */
export interface LogicDiagram {
  bars: readonly DiagramBar[];
  groups: readonly DiagramGroup[];
  /** How many there are. */
  rows: number;
  /** From the first bar to the last; both are the data date when there are no bars. */
  start: Time;
  finish: Time;
  links: readonly DiagramLink[];
}

export interface DiagramBar {
  activity: Activity;
  start: Time;
  finish: Time;
  /** Counted over the whole diagram. */
  row: number;
  milestone: boolean;
}

export interface DiagramGroup {
  /** The WBS node; null for the activities without one, and for all while nothing is grouped. */
  id: string | null;
  label: string;
  firstRow: number;
  rows: number;
}

export interface DiagramLink {
  relationship: Relationship;
  from: DiagramBar;
  to: DiagramBar;
}

export interface DiagramOptions {
  groupByWbs: boolean;
  /** The ids of the activities to draw; without them, all are. */
  only?: ReadonlySet<string> | null;
  /** What stays free between two bars of a row, at least. */
  gapMs?: number;
  /** How much of its row an activity takes at least, such as for its label. */
  leastMs?: (activity: Activity) => number;
}

/**
 * Lays out the timescaled logic diagram. An activity goes on in the row of the predecessor that finishes last before
 * it, if there is room, else in the first row that has some. Inactive ones and those that only sum up others are left out.
 */
export function layoutLogicDiagram(schedule: Schedule, options: DiagramOptions): LogicDiagram {
  const { activities, relationships, projectName, dataDate } = schedule;
  const { groupByWbs, only } = options;
  const drawn = activities.map((activity) => (only?.has(activity.id) === false ? null : drawnActivity(activity)));
  const all = drawn.filter((one) => one !== null);
  const links: DiagramLink[] = [];
  const ends = findLinkEnds(activities, relationships);
  relationships.forEach((relationship, place) => {
    const from = drawn[ends.from[place]]?.bar;
    const to = drawn[ends.to[place]];
    if (!from || !to) return;
    links.push({ relationship, from, to: to.bar });
    to.predecessors.push(from);
  });

  let rows = 0;
  const groups = groupByWbs ? groupsByWbs(schedule, all) : [{ id: null, label: projectName, members: all }];
  const placed = groups.map(({ id, label, members }): DiagramGroup => {
    const group = { id, label, firstRow: rows, rows: Math.max(1, placeInRows(members, rows, options)) };
    rows += group.rows;
    return group;
  });
  const bars = all.map(({ bar }) => bar);
  return { bars, groups: placed, rows, links, ...spanOf(bars, dataDate ?? 0) };
}

/** Whether two states of a project make the same diagram, but for texts and progress. */
export function hasSameDiagram(before: Schedule, after: Schedule): boolean {
  return (
    wholeInputs.every((field) => before[field] === after[field]) &&
    haveSame(activityInputs, before.activities, after.activities)
  );
}

const wholeInputs = ['relationships', 'wbs', 'dataDate', 'projectName'] satisfies (keyof Schedule)[];
const activityInputs = [
  ...(['id', 'code', 'type', 'wbsId', 'status', 'critical', 'inactive'] as const),
  ...(['start', 'finish', 'actualStart', 'actualFinish'] as const),
] satisfies (keyof Activity)[];

interface DrawnActivity {
  bar: DiagramBar;
  predecessors: DiagramBar[];
}

/** Its row is not known yet. */
function drawnActivity(activity: Activity): DrawnActivity | null {
  const { start, finish } = actualOrPlannedDates(activity);
  if (start === null || finish === null || activity.inactive || isSummaryLike(activity)) return null;
  const bar = { activity, start, finish: Math.max(start, finish), row: -1, milestone: isMilestone(activity) };
  return { bar, predecessors: [] };
}

function groupsByWbs({ wbs }: Schedule, all: readonly DrawnActivity[]) {
  const nodes = byId(wbs);
  const paths = wbsPaths(wbs);
  return [...groupedBy(all, ({ bar }) => nodes.get(bar.activity.wbsId ?? ''))]
    .map(([node, members]) => {
      const path = node ? paths.get(node.id)! : '';
      return { id: node?.id ?? null, path, label: node ? `${path} ${node.name}`.trim() : '(no WBS)', members };
    })
    .sort((a, b) => compareNatural(a.path, b.path));
}

/** Gives the bars of a group their rows, from `firstRow` on, and tells how many they take. */
function placeInRows(members: readonly DrawnActivity[], firstRow: number, options: DiagramOptions): number {
  const { gapMs = 0, leastMs = () => 0 } = options;
  const rows = new FreeRows(members.length);
  for (const { bar, predecessors } of members.toSorted(inOrder)) {
    const { activity, start, finish, milestone } = bar;
    const wanted = (lastToFinish(predecessors, firstRow)?.row ?? -1) - firstRow;
    const row = wanted >= 0 && rows.isFree(wanted, start - gapMs) ? wanted : rows.firstFree(start - gapMs);
    // Two milestones at the same time would hide each other.
    const end = milestone ? Math.max(finish, start + 1) : finish;
    rows.take(row, Math.max(end, start + leastMs(activity)));
    bar.row = firstRow + row;
  }
  return rows.taken;
}

function inOrder({ bar: a }: DrawnActivity, { bar: b }: DrawnActivity): number {
  return a.start - b.start || a.finish - b.finish || compareNatural(a.activity.code, b.activity.code);
}

/** Of the bars that have a row in the group already; other groups lie further up. */
function lastToFinish(bars: readonly DiagramBar[], firstRow: number): DiagramBar | null {
  let last: DiagramBar | null = null;
  for (const bar of bars) if (bar.row >= firstRow && (!last || bar.finish > last.finish)) last = bar;
  return last;
}

function spanOf(bars: readonly DiagramBar[], without: Time): DateSpan {
  const span = spanOfDates((add) => {
    for (const { start, finish } of bars) {
      add(start);
      add(finish);
    }
  });
  return span ?? { start: without, finish: without };
}
