/**
 * Lines that run across and down, joined where they lie upon each other: what has to be drawn of them then depends on what
 * is in view, not on how many there are. They run from mark to mark.
 */
export interface LineWeb {
  /** By the mark of their height: where each begins and ends, in turn. None touches the next one. */
  across: ByMark;
  /** The same by the mark of their track. */
  down: ByMark;
  /** Where lines turn, by the mark of their track: heights from the top, as `bendOf` reads them. */
  bends: ByMark;
}

/** Worked out when it is first asked for, as most of a large network never comes into view. */
type ByMark = (mark: number) => readonly number[];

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

/** Collects lines piece by piece. */
export class Web {
  private readonly across: Strands;
  private readonly down: Strands;
  private readonly bends: Strands;
  /** The piece of line that is being drawn, and whether the one before it ran to the left or upwards. */
  private isAcross = true;
  private from = 0;
  private at = 0;
  private hasTurned = false;
  private wasBack = false;

  /** For so many lines, none of which has more than five pieces. */
  constructor({ columns, rows }: Marks, lines: number) {
    this.across = new Strands(rows.at(-1)!, 3 * lines);
    this.down = new Strands(columns.at(-1)!, 2 * lines);
    this.bends = new Strands(columns.at(-1)!, 4 * lines);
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
    (isAcross ? this.across : this.down).add(at, isBack ? to * base + from : from * base + to);
    if (this.hasTurned) {
      // The corner where this piece begins joins it to the one before.
      const isToRight = isAcross ? !isBack : this.wasBack;
      const isDownwards = isAcross ? this.wasBack : !isBack;
      const [track, height] = isAcross ? [from, at] : [at, from];
      this.bends.add(track, 4 * height + 2 * Number(isToRight) + Number(isDownwards));
    }
    this.isAcross = !isAcross;
    this.from = at;
    this.at = to;
    this.hasTurned = true;
    this.wasBack = isBack;
  }

  joined(): LineWeb {
    return { across: this.across.byMark(join), down: this.down.byMark(join), bends: this.bends.byMark(different) };
  }
}

/** More than there are marks. */
const base = 2 ** 26;

/** Numbers by the mark to which they belong. They lie in one list, as many small ones would take several times as long. */
class Strands {
  private readonly marks: Int32Array;
  private readonly items: Float64Array;
  /** By mark. */
  private readonly counts: Int32Array;
  private count = 0;

  constructor(marks: number, most: number) {
    this.marks = new Int32Array(most);
    this.items = new Float64Array(most);
    this.counts = new Int32Array(marks);
  }

  add(mark: number, item: number): void {
    this.marks[this.count] = mark;
    this.items[this.count] = item;
    this.counts[mark]++;
    this.count++;
  }

  /** For each mark, what becomes of its numbers in their order. */
  byMark(finish: (sorted: Float64Array) => number[]): ByMark {
    const { marks, items, counts, count } = this;
    let end = 0;
    // First where the numbers of each mark begin, and in the end where they end.
    const ends = counts.map((own) => {
      end += own;
      return end - own;
    });
    const grouped = new Float64Array(count);
    for (let place = 0; place < count; place++) grouped[ends[marks[place]]++] = items[place];
    const finished: number[][] = [];
    return (mark) => (finished[mark] ??= finish(grouped.subarray(ends[mark] - counts[mark], ends[mark]).sort()));
  }
}

function join(stretches: Float64Array): number[] {
  const joined: number[] = [];
  let end = -1;
  for (const stretch of stretches) {
    const from = Math.floor(stretch / base);
    const to = stretch - from * base;
    if (from > end) joined.push(from, to);
    else if (to > end) joined[joined.length - 1] = to;
    end = Math.max(end, to);
  }
  return joined;
}

function different(bends: Float64Array): number[] {
  const found: number[] = [];
  for (const bend of bends) if (bend !== found.at(-1)) found.push(bend);
  return found;
}
