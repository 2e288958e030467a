import { clamp } from '../../basics/numbers';
import { compareNatural } from '../../basics/texts';
import { haveSame } from '../../basics/unchanged';
import type { Activity } from '../schedule/activity';
import { findLinkEnds, type LinkEnds } from '../schedule/activity-places';
import type { Schedule } from '../schedule/schedule';

/** Activities as boxes in columns by logic: each stands to the right of all its predecessors. */
export interface NetworkLayout {
  /** By activity id. */
  boxes: ReadonlyMap<string, NetworkBox>;
  /** The same by column and row. */
  columns: readonly (readonly NetworkBox[])[];
  cols: number;
  /** The largest number of boxes in one column. */
  rows: number;
}

export interface NetworkBox {
  id: string;
  col: number;
  row: number;
}

/** What of a project decides where the boxes stand. */
export type NetworkInputs = Pick<Schedule, 'activities' | 'relationships'>;
/** The ids of the activities that have boxes; none for all. */
type Shown = ReadonlySet<string> | null;

/**
 * The column of an activity is the length of the longest chain of predecessors before it. One that lies on a loop, or
 * behind one, has no longest chain; it stays where the chains outside the loop have put it.
 */
export function layoutNetwork({ activities, relationships }: NetworkInputs, only: Shown = null): NetworkLayout {
  const ends = findLinkEnds(activities, relationships);
  const isShown = activities.map(({ id }) => only?.has(id) ?? true);
  const columns: Activity[][] = [];
  longestChains(isShown, ends).forEach((col, place) => {
    if (!isShown[place]) return;
    columns[col] ??= [];
    columns[col].push(activities[place]);
  });
  return networkOf(columns.map((column) => column.sort(inOrder)));
}

/** The layout in which activities stand as these columns list them. */
export function networkOf(activities: readonly (readonly Activity[])[]): NetworkLayout {
  const boxes = new Map<string, NetworkBox>();
  let rows = 0;
  const columns = activities.map((column, col) => {
    rows = Math.max(rows, column.length);
    return column.map(({ id }, row): NetworkBox => {
      const box = { id, col, row };
      boxes.set(id, box);
      return box;
    });
  });
  return { boxes, columns, cols: columns.length, rows };
}

/** The box that lies some columns and rows further, or the nearest there is. */
export function neighbourOf({ columns }: NetworkLayout, box: NetworkBox, right: number, down: number): NetworkBox {
  const column = columns[clamp(box.col + right, 0, columns.length - 1)];
  return column[clamp(box.row + down, 0, column.length - 1)] ?? box;
}

/** By the place of an activity: how many links the longest chain has that leads to it. */
function longestChains(isShown: readonly boolean[], { from, to }: LinkEnds): Int32Array {
  const length = new Int32Array(isShown.length);
  /** The links from activities whose own chain is not known yet. */
  const incoming = new Int32Array(isShown.length);
  // The links out of an activity as a chain of their own: its last one, and before each link the one before.
  const lastOutgoing = new Int32Array(isShown.length).fill(-1);
  const outgoingBefore = new Int32Array(from.length);
  for (let link = 0; link < from.length; link++) {
    if (from[link] === to[link] || !isShown[from[link]] || !isShown[to[link]]) continue;
    incoming[to[link]]++;
    outgoingBefore[link] = lastOutgoing[from[link]];
    lastOutgoing[from[link]] = link;
  }
  const known: number[] = [];
  for (let place = 0; place < isShown.length; place++) if (incoming[place] === 0) known.push(place);
  for (const place of known) {
    for (let link = lastOutgoing[place]; link >= 0; link = outgoingBefore[link]) {
      const next = to[link];
      length[next] = Math.max(length[next], length[place] + 1);
      if (--incoming[next] === 0) known.push(next);
    }
  }
  return length;
}

function inOrder(a: Activity, b: Activity): number {
  return (a.start ?? 0) - (b.start ?? 0) || compareNatural(a.code, b.code);
}

/**
 * Gives a function that lays out a network again and again, for a view of it. It gives the very same layout for as long
 * as no box has moved, and does no work for edits that cannot move one: those of other fields than `deciding`.
 */
export function lastingNetwork(
  layOut = layoutNetwork,
  deciding: readonly (keyof Activity)[] = ['id', 'code', 'start'],
): (schedule: NetworkInputs, only?: Shown) => NetworkLayout {
  const hasSameInputs = (before: NetworkInputs, after: NetworkInputs) =>
    before.relationships === after.relationships && haveSame(deciding, before.activities, after.activities);
  let last: { schedule: NetworkInputs; only: Shown; layout: NetworkLayout } | undefined;
  return (schedule, only = null) => {
    let layout = last?.layout;
    if (!last || !layout || last.only !== only || !hasSameInputs(last.schedule, schedule)) {
      const next = layOut(schedule, only);
      if (!layout || !hasSameBoxes(layout, next)) layout = next;
    }
    last = { schedule, only, layout };
    return layout;
  };
}

function hasSameBoxes(before: NetworkLayout, after: NetworkLayout): boolean {
  return (
    before.cols === after.cols &&
    before.columns.every((column, col) => {
      const now = after.columns[col];
      return column.length === now.length && column.every(({ id }, row) => id === now[row].id);
    })
  );
}
