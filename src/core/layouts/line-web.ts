/**
 * Lines that run across and down, joined where they lie upon each other: what has to be drawn of them then depends on what
 * is in view, not on how many there are. They run from mark to mark.
 */
export interface LineWeb {
  /** By the mark of their height. None touches the next one. */
  across: readonly (readonly Stretch[])[];
  /** The same by the mark of their track. */
  down: readonly (readonly Stretch[])[];
  /** By the mark of their track, from the top. */
  bends: readonly (readonly Bend[])[];
}

export interface Stretch {
  from: number;
  to: number;
}

/** Where lines turn: it joins the line to one side with that upwards or downwards. */
export interface Bend {
  at: number;
  isToRight: boolean;
  isDownwards: boolean;
}

/**
 * The marks of a network, counted from left to right and from the top. Across, those of a column are the tracks before it
 * and its two edges; down, those of a row are the two heights in which lines reach its boxes, and the lanes below it.
 */
export interface Marks {
  /** How many tracks are before each column, and behind the last one. */
  tracks: readonly number[];
  /** How many lanes are below each row. */
  lanes: readonly number[];
  /** The left edge of each column, and where that of a further one would be. The right edge is next. */
  columns: readonly number[];
  /** The upper height of each row, and where that of a further one would be. The height of its middle is next. */
  rows: readonly number[];
}

export function marksOf(tracks: readonly number[], lanes: readonly number[]): Marks {
  let across = -2;
  const columns = tracks.map((count) => {
    across += 2 + count;
    return across;
  });
  let down = 0;
  const rows = [0, ...lanes.map((count) => (down += 2 + count))];
  return { tracks, lanes, columns, rows };
}

/** Collects lines as single numbers, which are quick to sort. */
export class Web {
  private readonly across: number[][];
  private readonly down: number[][];
  private readonly bends: number[][];

  constructor({ columns, rows }: Marks) {
    this.across = Array.from({ length: rows.at(-1)! }, () => []);
    this.down = Array.from({ length: columns.at(-1)! }, () => []);
    this.bends = Array.from(this.down, () => []);
  }

  /** Adds a line that begins at a mark across, runs at a height to the next mark across, from there to the next height, and so on. */
  add(way: readonly number[]): void {
    for (let turn = 1; turn + 1 < way.length; turn++) {
      const strand = (turn % 2 === 1 ? this.across : this.down)[way[turn]];
      const [from, to] = [way[turn - 1], way[turn + 1]];
      strand.push(Math.min(from, to) * base + Math.max(from, to));
      if (turn + 2 >= way.length) continue;
      // The corner between this piece and the next one.
      const next = way[turn + 2];
      const [x, y] = turn % 2 === 1 ? [to, way[turn]] : [way[turn], to];
      const isToRight = turn % 2 === 1 ? from > to : next > x;
      const isDownwards = turn % 2 === 1 ? next > y : from > to;
      this.bends[x].push(4 * y + 2 * Number(isToRight) + Number(isDownwards));
    }
  }

  joined(): LineWeb {
    return { across: this.across.map(join), down: this.down.map(join), bends: this.bends.map(different) };
  }
}

/** More than there are marks. */
const base = 2 ** 26;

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

function different(bends: readonly number[]): Bend[] {
  return [...new Set(new Float64Array(bends).sort())].map((bend) => ({
    at: Math.floor(bend / 4),
    isToRight: bend % 4 > 1,
    isDownwards: bend % 2 === 1,
  }));
}
