import { haveSame } from '../../basics/unchanged';
import type { NetworkBox, NetworkLayout } from '../../core/layouts/network';
import { findLinkEnds } from '../../core/schedule/activity-places';
import type { Schedule } from '../../core/schedule/schedule';

/**
 * The lines of all links of one colour. From a box they run along its row into the gap to its right, there up or down,
 * and along the row of the successor to its left edge. So many of them lie upon each other that they are joined, row
 * by row and gap by gap: what has to be drawn then depends on what is in view, not on the number of links.
 */
export interface LineWeb {
  /** By row, from one mark of the columns to another. */
  alongRows: readonly (readonly Stretch[])[];
  /** By the column to the left of a gap, from the middle of one row to that of another. */
  alongGaps: readonly (readonly Stretch[])[];
}

/** None touches the next one. */
export interface Stretch {
  from: number;
  to: number;
}

export interface NetworkLines {
  /** Those between two critical activities. */
  critical: LineWeb;
  others: LineWeb;
}

/* Marks count the places in which lines begin, turn and end: three to a column, from left to right. */
export const leftEdgeOf = (col: number) => 3 * col;
export const rightEdgeOf = (col: number) => 3 * col + 1;
export const turnOf = (col: number) => 3 * col + 2;

export function networkLines(layout: NetworkLayout, { activities, relationships }: Schedule): NetworkLines {
  const critical = new Strands(layout);
  const others = new Strands(layout);
  const boxes = activities.map(({ id }) => layout.boxes.get(id));
  const { from, to } = findLinkEnds(activities, relationships);
  for (let link = 0; link < from.length; link++) {
    const [predecessor, successor] = [boxes[from[link]], boxes[to[link]]];
    if (!predecessor || !successor) continue;
    const isCritical = activities[from[link]].critical && activities[to[link]].critical;
    (isCritical ? critical : others).add(predecessor, successor);
  }
  return { critical: critical.joined(), others: others.joined() };
}

/** Collects stretches as single numbers, which are quick to sort. */
class Strands {
  private readonly rows: number[][];
  private readonly gaps: number[][];

  constructor({ rows, cols }: NetworkLayout) {
    this.rows = Array.from({ length: rows }, () => []);
    this.gaps = Array.from({ length: cols }, () => []);
  }

  add(predecessor: NetworkBox, successor: NetworkBox): void {
    const turn = turnOf(predecessor.col);
    note(this.rows[predecessor.row], rightEdgeOf(predecessor.col), turn);
    note(this.gaps[predecessor.col], predecessor.row, successor.row);
    note(this.rows[successor.row], turn, leftEdgeOf(successor.col));
  }

  joined(): LineWeb {
    return { alongRows: this.rows.map(join), alongGaps: this.gaps.map(join) };
  }
}

/** More than there are marks or rows. */
const base = 2 ** 26;

function note(strand: number[], a: number, b: number): void {
  if (a !== b) strand.push(Math.min(a, b) * base + Math.max(a, b));
}

function join(strand: readonly number[]): Stretch[] {
  const joined: Stretch[] = [];
  for (const stretch of new Float64Array(strand).sort()) {
    const from = Math.floor(stretch / base);
    const to = stretch - from * base;
    const last = joined.at(-1);
    if (last && from <= last.to) last.to = Math.max(last.to, to);
    else joined.push({ from, to });
  }
  return joined;
}

/** Gives a function that finds the lines again and again, for a view; it works only when one of them may have changed. */
export function lastingLines(): (layout: NetworkLayout, schedule: Schedule) => NetworkLines {
  let last: { layout: NetworkLayout; schedule: Schedule; lines: NetworkLines } | undefined;
  return (layout, schedule) => {
    const isSame = last?.layout === layout && hasSameLinks(last.schedule, schedule);
    const lines = last && isSame ? last.lines : networkLines(layout, schedule);
    last = { layout, schedule, lines };
    return lines;
  };
}

function hasSameLinks(before: Schedule, after: Schedule): boolean {
  return (
    before.relationships === after.relationships && haveSame(['id', 'critical'], before.activities, after.activities)
  );
}
