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
  /** Among all boxes. */
  place: number;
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
  const standOf = activities.map(({ id }) => {
    const box = layout.boxes.get(id);
    return box && stands[box.col][box.row];
  });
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
    const web = isCritical ? critical : others;
    web.begin(marks.columns[from.col] + 1, marks.rows[from.row] + 1);
    for (let turn = 0; turn < course.length; turn++) web.runTo((turn % 2 === 0 ? trackOf : laneOf)(course[turn]));
    // Beside a line that leaves the box before it, others arrive a little higher.
    const isInMiddle = !to.before || to.before.lastOut < to.firstIn;
    if (course.length > 0) web.runTo(marks.rows[to.row] + Number(isInMiddle));
    web.runTo(marks.columns[to.col]);
  });
  return { marks, critical: critical.joined(), others: others.joined() };
}

/** By column and row. */
function standsIn({ columns }: NetworkLayout): Stand[][] {
  const lastInRow: Stand[] = [];
  let place = 0;
  return columns.map((column) =>
    column.map(({ id, col, row }) => {
      const before = lastInRow[row] ?? null;
      const stand = {
        id,
        col,
        row,
        place,
        before,
        after: null,
        linksOut: 0,
        linksIn: 0,
        lastOut: -1,
        firstIn: endless,
      };
      if (before) before.after = stand;
      lastInRow[row] = stand;
      place++;
      return stand;
    }),
  );
}

/** Beyond all marks. */
const endless = 2 ** 30 - 1;

/* Along a track, places count rows and the gaps below them in turn. */
const ofRow = (row: number) => 2 * row;
const ofLane = (gap: number) => 2 * gap + 1;

/**
 * A link goes along the rows of its boxes as far as these are free, and else between two rows. The piece that is shared
 * belongs to the one of its ends that has more links.
 */
function courseOf({ from, to }: Link, tracks: Runs, lanes: Runs): Course {
  const isForward = to.col > from.col;
  if (isForward && from.after === to) return straightOn;
  const isSpreading = from.linksOut >= to.linksIn;
  const owner = isSpreading ? from.place : -1 - to.place;
  const [leaving, arriving] = [from.col + 1, to.col];
  const isFreeBehind = !from.after || from.after.col >= to.col;
  const isFreeBefore = !to.before || to.before.col <= from.col;
  if (isForward && (isFreeBehind || isFreeBefore)) {
    return [tracks.reach(isFreeBehind ? arriving : leaving, owner, ofRow(from.row), ofRow(to.row))];
  }

  const [near, far] = isSpreading ? [from.row, to.row] : [to.row, from.row];
  const gap = far < near ? near - 1 : near;
  return [
    tracks.reach(leaving, owner, ofRow(from.row), ofLane(gap)),
    lanes.reach(gap, owner, leaving, arriving),
    tracks.reach(arriving, owner, ofLane(gap), ofRow(to.row)),
  ];
}

const straightOn: Course = [];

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
  private readonly gaps: Map<number, Run>[];

  constructor(count: number) {
    this.gaps = Array.from({ length: count }, () => new Map());
  }

  /** The run of an owner in a gap, which from now on reaches from one place to another. */
  reach(gap: number, owner: number, from: number, to: number): Run {
    let run = this.gaps[gap].get(owner);
    if (!run) {
      run = { gap, from, to: from, lead: 0, place: 0 };
      this.gaps[gap].set(owner, run);
    }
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
      const places = settleInTurn(forth, 0, ({ from, to }) => [from, to]);
      return settleInTurn(back, places, ({ from, to }) => [-to, -from]);
    });
  }
}

/** From the last place on, each run gets the first in which it is clear of those before. Gives the number of all places. */
function settleInTurn(runs: readonly Run[], taken: number, spanOf: (run: Run) => [from: number, to: number]): number {
  const ends: number[] = [];
  for (const run of runs) {
    const [from, to] = spanOf(run);
    let place = 0;
    while (ends[place] >= from) place++;
    ends[place] = to;
    run.place = place;
  }
  for (const run of runs) run.place = taken + ends.length - 1 - run.place;
  return taken + ends.length;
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
