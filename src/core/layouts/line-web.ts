/**
 * Lines that run across and down, joined where they lie upon each other: what has to be drawn of them then depends on what
 * is in view, not on how many there are. They run from mark to mark.
 */
export interface LineWeb {
  /** By the mark of their height: where each begins and ends, in turn. None touches the next one. */
  across: readonly (readonly number[])[];
  /** The same by the mark of their track. */
  down: readonly (readonly number[])[];
  /** Where lines turn, by the mark of their track: heights from the top, as `bendOf` reads them. */
  bends: readonly (readonly number[])[];
}

/** A bend joins a line to one side with a line upwards or downwards. */
interface Bend {
  height: number;
  isToRight: boolean;
  isDownwards: boolean;
}

export function bendOf(bend: number): Bend {
  return { height: Math.floor(bend / 4), isToRight: bend % 4 > 1, isDownwards: bend % 2 === 1 };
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
  /** The piece of line that is being drawn, and whether the one before it ran to the left or upwards. */
  private isAcross = true;
  private from = 0;
  private at = 0;
  private hasTurned = false;
  private wasBack = false;

  constructor({ columns, rows }: Marks) {
    this.across = new Array(rows.at(-1)!).fill(none);
    this.down = new Array(columns.at(-1)!).fill(none);
    this.bends = [...this.down];
  }

  /** Begins a line at a mark across; it runs at a height. */
  begin(from: number, height: number): void {
    this.isAcross = true;
    this.from = from;
    this.at = height;
    this.hasTurned = false;
  }

  /** Lets the line run on to a mark, where it ends or turns into the other direction. */
  runTo(to: number): void {
    const { isAcross, from, at } = this;
    const isBack = to < from;
    addTo(isAcross ? this.across : this.down, at, isBack ? to * base + from : from * base + to);
    if (this.hasTurned) {
      // The corner where this piece begins joins it to the one before.
      const isToRight = isAcross ? !isBack : this.wasBack;
      const isDownwards = isAcross ? this.wasBack : !isBack;
      const [track, height] = isAcross ? [from, at] : [at, from];
      addTo(this.bends, track, 4 * height + 2 * Number(isToRight) + Number(isDownwards));
    }
    this.isAcross = !isAcross;
    this.from = at;
    this.at = to;
    this.hasTurned = true;
    this.wasBack = isBack;
  }

  joined(): LineWeb {
    return { across: this.across.map(join), down: this.down.map(join), bends: this.bends.map(different) };
  }
}

/** More than there are marks. */
const base = 2 ** 26;
/** Of most marks in a large network, lines of one colour have none. */
const none: number[] = [];

function addTo(strands: number[][], mark: number, item: number): void {
  if (strands[mark] === none) strands[mark] = [item];
  else strands[mark].push(item);
}

function join(strand: number[]): readonly number[] {
  if (strand === none) return none;
  const joined: number[] = [];
  let end = -1;
  for (const stretch of strand.sort(byNumber)) {
    const from = Math.floor(stretch / base);
    const to = stretch - from * base;
    if (from > end) joined.push(from, to);
    else if (to > end) joined[joined.length - 1] = to;
    end = Math.max(end, to);
  }
  return joined;
}

function different(bends: number[]): readonly number[] {
  if (bends.length < 2) return bends;
  return bends.sort(byNumber).filter((bend, place) => bend !== bends[place - 1]);
}

const byNumber = (a: number, b: number) => a - b;
