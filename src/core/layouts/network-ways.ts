import { entryOf } from '../../basics/grouping';
import { haveSame } from '../../basics/unchanged';
import { findLinkEnds } from '../schedule/activity-places';
import type { Schedule } from '../schedule/schedule';
import { type LineWeb, type Marks, marksOf, Web } from './line-web';
import type { NetworkBox, NetworkLayout } from './network';

/**
 * The lines of all links of a network. Whoever follows them from a box to the right arrives at its successors and nowhere
 * else: each piece belongs to one predecessor, from which it spreads, or to one successor, in which it ends, and none
 * runs behind a box. Lines that join or part bend there; those that only cross go straight on.
 */
export interface NetworkWays {
  marks: Marks;
  /** Those between two critical activities. */
  critical: LineWeb;
  others: LineWeb;
}

/** What of a project decides about the lines. */
type Linked = Pick<Schedule, 'activities' | 'relationships'>;

interface Link {
  from: Stand;
  to: Stand;
  isCritical: boolean;
}

/** A box among the others of its row. */
interface Stand extends NetworkBox {
  before: Stand | null;
  after: Stand | null;
  linksOut: number;
  linksIn: number;
  /** The last track to which a line out of it runs, and the first from which one comes. */
  lastOut: number;
  firstIn: number;
}

/** Where a line runs between two boxes: straight on, along one track, or along a track, a lane and another track. */
type Course = readonly Run[];

export function findWays(layout: NetworkLayout, { activities, relationships }: Linked): NetworkWays {
  const stands = standsIn(layout);
  const ends = findLinkEnds(activities, relationships);
  const standOf = activities.map(({ id }) => stands.get(id));
  const links: Link[] = [];
  for (let link = 0; link < relationships.length; link++) {
    const [from, to] = [standOf[ends.from[link]], standOf[ends.to[link]]];
    if (!from || !to) continue;
    from.linksOut++;
    to.linksIn++;
    links.push({ from, to, isCritical: activities[ends.from[link]].critical && activities[ends.to[link]].critical });
  }

  const tracks = new Runs(layout.cols + 1);
  const lanes = new Runs(layout.rows);
  const courses = links.map((link) => courseOf(link, tracks, lanes));
  const marks = marksOf(tracks.settle(), lanes.settle());
  const trackOf = ({ gap, place }: Run) => marks.columns[gap] - marks.tracks[gap] + place;
  const laneOf = ({ gap, place }: Run) => marks.rows[gap] + 2 + place;
  courses.forEach((course, place) => {
    if (course.length === 0) return;
    const { from, to } = links[place];
    from.lastOut = Math.max(from.lastOut, trackOf(course[0]));
    to.firstIn = Math.min(to.firstIn, trackOf(course.at(-1)!));
  });

  const critical = new Web(marks);
  const others = new Web(marks);
  courses.forEach((course, place) => {
    const { from, to, isCritical } = links[place];
    const turns = course.map((run, turn) => (turn % 2 === 0 ? trackOf(run) : laneOf(run)));
    // Beside a line that leaves the box before it, others arrive a little higher.
    const isInMiddle = !to.before || to.before.lastOut < to.firstIn;
    if (turns.length > 0) turns.push(marks.rows[to.row] + Number(isInMiddle));
    const way = [marks.columns[from.col] + 1, marks.rows[from.row] + 1, ...turns, marks.columns[to.col]];
    (isCritical ? critical : others).add(way);
  });
  return { marks, critical: critical.joined(), others: others.joined() };
}

function standsIn({ columns }: NetworkLayout): Map<string, Stand> {
  const stands = new Map<string, Stand>();
  const lastInRow: Stand[] = [];
  for (const { id, col, row } of columns.flat()) {
    const before = lastInRow[row] ?? null;
    const stand = { id, col, row, before, after: null, linksOut: 0, linksIn: 0, lastOut: -1, firstIn: Infinity };
    if (before) before.after = stand;
    lastInRow[row] = stand;
    stands.set(id, stand);
  }
  return stands;
}

/* Along a track, places count rows and the gaps below them in turn. */
const ofRow = (row: number) => 2 * row;
const ofLane = (gap: number) => 2 * gap + 1;

/**
 * A link goes along the rows of its boxes as far as these are free, and else between two rows. The piece that is shared
 * belongs to the one of its ends that has more links.
 */
function courseOf({ from, to }: Link, tracks: Runs, lanes: Runs): Course {
  const isForward = to.col > from.col;
  if (isForward && from.after === to) return [];
  const isSpreading = from.linksOut >= to.linksIn;
  const owner = `${isSpreading ? 'from' : 'to'} ${isSpreading ? from.id : to.id}`;
  const [leaving, arriving] = [from.col + 1, to.col];
  const track = (gap: number, a: number, b: number) => tracks.reach(gap, owner, a, b);
  if (isForward && (!from.after || from.after.col >= to.col)) return [track(arriving, ofRow(from.row), ofRow(to.row))];
  if (isForward && (!to.before || to.before.col <= from.col)) return [track(leaving, ofRow(from.row), ofRow(to.row))];

  const [near, far] = isSpreading ? [from.row, to.row] : [to.row, from.row];
  const gap = far < near ? near - 1 : near;
  return [
    track(leaving, ofRow(from.row), ofLane(gap)),
    lanes.reach(gap, owner, leaving, arriving),
    track(arriving, ofLane(gap), ofRow(to.row)),
  ];
}

/** A straight piece of line in a gap between columns or rows. */
interface Run {
  gap: number;
  from: number;
  to: number;
  /** Above zero for one that leads further on, below for one that leads back. */
  lead: number;
  /** Among those that run side by side. */
  place: number;
}

class Runs {
  private readonly gaps: Map<string, Run>[];

  constructor(count: number) {
    this.gaps = Array.from({ length: count }, () => new Map());
  }

  /** The run of an owner in a gap, which from now on reaches from one place to another. */
  reach(gap: number, owner: string, from: number, to: number): Run {
    const run = entryOf(this.gaps[gap], owner, () => ({ gap, from, to, lead: 0, place: 0 }));
    run.from = Math.min(run.from, from, to);
    run.to = Math.max(run.to, from, to);
    run.lead += to - from;
    return run;
  }

  /** Puts them side by side, in an order in which few cross. Gives how many places each gap needs. */
  settle(): number[] {
    return this.gaps.map((gap) => {
      const runs = [...gap.values()];
      const forth = runs.filter(({ lead }) => lead >= 0).sort((a, b) => a.from - b.from);
      const back = runs.filter(({ lead }) => lead < 0).sort((a, b) => b.to - a.to);
      const forthPlaces = settleInTurn(forth, (run, last) => run.from > last.to);
      const places = forthPlaces + settleInTurn(back, (run, last) => run.to < last.from);
      for (const run of forth) run.place = forthPlaces - 1 - run.place;
      for (const run of back) run.place = places - 1 - run.place;
      return places;
    });
  }
}

/** Each run gets the first place in which it is clear of the last one there. */
function settleInTurn(runs: readonly Run[], isClear: (run: Run, last: Run) => boolean): number {
  const lasts: Run[] = [];
  for (const run of runs) {
    const free = lasts.findIndex((last) => isClear(run, last));
    run.place = free < 0 ? lasts.length : free;
    lasts[run.place] = run;
  }
  return lasts.length;
}

/** Gives a function that finds the lines again and again, for a view; it works only when one of them may have changed. */
export function lastingWays(): (layout: NetworkLayout, schedule: Linked) => NetworkWays {
  let last: { layout: NetworkLayout; schedule: Linked; ways: NetworkWays } | undefined;
  return (layout, schedule) => {
    const isSame = last?.layout === layout && hasSameLinks(last.schedule, schedule);
    const ways = last && isSame ? last.ways : findWays(layout, schedule);
    last = { layout, schedule, ways };
    return ways;
  };
}

function hasSameLinks(before: Linked, after: Linked): boolean {
  return (
    before.relationships === after.relationships && haveSame(['id', 'critical'], before.activities, after.activities)
  );
}
