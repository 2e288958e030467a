import { sum } from '../../basics/numbers';
import { haveSame } from '../../basics/unchanged';
import { findLinkEnds } from '../schedule/activity-places';
import type { Schedule } from '../schedule/schedule';
import { Runs } from './line-runs';
import { type LineWeb, type Marks, marksOf, Web } from './line-web';
import type { NetworkLayout } from './network';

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

export function findWays(layout: NetworkLayout, linked: Linked): NetworkWays {
  const boxes = boxesIn(layout);
  const links = linksBetween(boxes, layout, linked);
  const tracks = new Runs(layout.cols + 1);
  const lanes = new Runs(layout.rows);
  const runs = chooseRuns(links, boxes, tracks, lanes);
  const marks = marksOf(tracks.settle(), lanes.settle());
  const firstTracks = marks.columns.map((mark, gap) => mark - marks.tracks[gap]);
  const firstLanes = marks.rows.map((mark) => mark + 2);
  const trackOf = (run: number) => tracks.markOf(run, firstTracks);
  const isMiddleFree = findFreeMiddles(links, boxes, runs, trackOf);

  const { from, to, isCritical } = links;
  const criticalCount = sum(isCritical);
  const critical = new Web(marks, criticalCount);
  const others = new Web(marks, from.length - criticalCount);
  for (let link = 0; link < from.length; link++) {
    const web = isCritical[link] ? critical : others;
    const [predecessor, successor] = [from[link], to[link]];
    const [leaving, lane, arriving] = [runs.leaving[link], runs.lane[link], runs.arriving[link]];
    web.begin(marks.columns[boxes.col[predecessor]] + 1, marks.rows[boxes.row[predecessor]] + 1);
    if (leaving !== none) web.runTo(trackOf(leaving));
    if (lane !== none) {
      web.runTo(lanes.markOf(lane, firstLanes));
      web.runTo(trackOf(arriving));
    }
    if (arriving !== none) web.runTo(marks.rows[boxes.row[successor]] + Number(isMiddleFree(successor)));
    web.runTo(marks.columns[boxes.col[successor]]);
  }
  return { marks, critical: critical.joined(), others: others.joined() };
}

/** Tells of a box whether lines reach its middle. Beside one that leaves the box before it, they arrive a little higher. */
function findFreeMiddles(
  { from, to }: Links,
  { col, before }: Boxes,
  { leaving, arriving }: LinkRuns,
  trackOf: (run: number) => number,
): (box: number) => boolean {
  // The last track to which a line out of a box runs, and the first from which one comes into it.
  const lastOut = new Int32Array(col.length).fill(none);
  const firstIn = new Int32Array(col.length).fill(2 ** 31 - 1);
  for (let link = 0; link < from.length; link++) {
    if (leaving[link] === none) continue;
    lastOut[from[link]] = Math.max(lastOut[from[link]], trackOf(leaving[link]));
    firstIn[to[link]] = Math.min(firstIn[to[link]], trackOf(arriving[link]));
  }
  return (box) => before[box] === none || lastOut[before[box]] < firstIn[box];
}

const none = -1;

/** The boxes of a network by number, column after column. */
interface Boxes {
  /** The first one of each column. */
  firsts: readonly number[];
  col: Int32Array;
  row: Int32Array;
  /** The next box in the same row, to the left and to the right. */
  before: Int32Array;
  after: Int32Array;
}

function boxesIn({ columns }: NetworkLayout): Boxes {
  let count = 0;
  const firsts = columns.map(({ length }) => {
    count += length;
    return count - length;
  });
  const [col, row] = Array.from({ length: 2 }, () => new Int32Array(count));
  const [before, after] = Array.from({ length: 2 }, () => new Int32Array(count).fill(none));
  const lastInRow: number[] = [];
  columns.forEach(({ length }, column) => {
    for (let place = 0; place < length; place++) {
      const box = firsts[column] + place;
      col[box] = column;
      row[box] = place;
      before[box] = lastInRow[place] ?? none;
      if (before[box] !== none) after[before[box]] = box;
      lastInRow[place] = box;
    }
  });
  return { firsts, col, row, before, after };
}

/** The links that have a box at both ends, by their boxes. */
interface Links {
  from: Int32Array;
  to: Int32Array;
  /** 1 where both are critical. */
  isCritical: Uint8Array;
  /** How many begin and end at each box. */
  countOut: Int32Array;
  countIn: Int32Array;
}

function linksBetween({ firsts, col }: Boxes, layout: NetworkLayout, { activities, relationships }: Linked): Links {
  const ends = findLinkEnds(activities, relationships);
  const boxOf = activities.map(({ id }) => {
    const box = layout.boxes.get(id);
    return box ? firsts[box.col] + box.row : none;
  });
  const [from, to] = Array.from({ length: 2 }, () => new Int32Array(relationships.length));
  const isCritical = new Uint8Array(relationships.length);
  const [countOut, countIn] = Array.from({ length: 2 }, () => new Int32Array(col.length));
  let count = 0;
  for (let link = 0; link < relationships.length; link++) {
    const predecessor = ends.from[link];
    const successor = ends.to[link];
    const begin = boxOf[predecessor] ?? none;
    const end = boxOf[successor] ?? none;
    if (begin === none || end === none) continue;
    from[count] = begin;
    to[count] = end;
    isCritical[count] = Number(activities[predecessor].critical && activities[successor].critical);
    countOut[begin]++;
    countIn[end]++;
    count++;
  }
  return {
    from: from.subarray(0, count),
    to: to.subarray(0, count),
    isCritical: isCritical.subarray(0, count),
    countOut,
    countIn,
  };
}

/** The runs of each link: none for one that goes straight on, the same track twice for one that turns only there. */
interface LinkRuns {
  leaving: Int32Array;
  lane: Int32Array;
  arriving: Int32Array;
}

/* Along a track, places count rows and the gaps below them in turn. */
const ofRow = (row: number) => 2 * row;
const ofLane = (gap: number) => 2 * gap + 1;

/**
 * A link goes along the rows of its boxes as far as these are free, and else between two rows. The piece that is shared
 * belongs to the one of its ends that has more links.
 */
function chooseRuns({ from, to, countOut, countIn }: Links, boxes: Boxes, tracks: Runs, lanes: Runs): LinkRuns {
  const [leaving, lane, arriving] = Array.from({ length: 3 }, () => new Int32Array(from.length).fill(none));
  const { col, row, before, after } = boxes;
  for (let link = 0; link < from.length; link++) {
    const [predecessor, successor] = [from[link], to[link]];
    const isForward = col[successor] > col[predecessor];
    if (isForward && after[predecessor] === successor) continue;
    const isSpreading = countOut[predecessor] >= countIn[successor];
    const owner = isSpreading ? predecessor : -1 - successor;
    const [start, end] = [ofRow(row[predecessor]), ofRow(row[successor])];
    const [firstGap, lastGap] = [col[predecessor] + 1, col[successor]];
    const isFreeBehind = after[predecessor] === none || col[after[predecessor]] >= lastGap;
    const isFreeBefore = before[successor] === none || col[before[successor]] < firstGap;
    if (isForward && (isFreeBehind || isFreeBefore)) {
      leaving[link] = tracks.reach(isFreeBehind ? lastGap : firstGap, owner, start, end);
      arriving[link] = leaving[link];
      continue;
    }
    const [near, far] = isSpreading ? [row[predecessor], row[successor]] : [row[successor], row[predecessor]];
    const gap = far < near ? near - 1 : near;
    leaving[link] = tracks.reach(firstGap, owner, start, ofLane(gap));
    lane[link] = lanes.reach(gap, owner, firstGap, lastGap);
    arriving[link] = tracks.reach(lastGap, owner, ofLane(gap), end);
  }
  return { leaving, lane, arriving };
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
