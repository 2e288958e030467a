/** Where the label of a point on a line stands. */
interface LabelPlace {
  isAbove: boolean;
  /** It ends at the point, and does not begin there. */
  isBefore: boolean;
  /** Its greatest width in pixels; 0 when there is no room for a label. */
  room: number;
}

/** A part of one side of the line that has been given away, and the way in which its label can still grow. */
interface Stretch {
  from: number;
  to: number;
  grows: -1 | 0 | 1;
}

/* In pixels. */
const leastRoom = 60;
const gap = 8;

/**
 * The places of the labels of points, given from left to right, so that none lies on another. They stand below and above
 * the line in turn, or on the other side where that alone has room. A stretch below the line can be taken already.
 */
export function labelPlaces(points: readonly number[], width: number, taken?: Omit<Stretch, 'grows'>): LabelPlace[] {
  const below: Stretch[] = taken ? [{ ...taken, grows: 0 }] : [];
  const above: Stretch[] = [];
  const labels = points.map((point, index) => {
    const isBefore = point > 0.8 * width;
    const from = isBefore ? point - leastRoom : point;
    const stretch: Stretch = { from, to: from + leastRoom, grows: isBefore ? -1 : 1 };
    const wanted = index % 2 === 0 ? below : above;
    const side = [wanted, wanted === below ? above : below].find((side) => isFree(side, stretch));
    side?.push(stretch);
    return { side: side ?? wanted, stretch, isBefore, hasRoom: side !== undefined };
  });
  for (const side of [above, below]) side.sort((a, b) => a.from - b.from);
  return labels.map(({ side, stretch, isBefore, hasRoom }) => ({
    isAbove: side === above,
    isBefore,
    room: hasRoom ? leastRoom + spareRoom(side, stretch, width) : 0,
  }));
}

function isFree(side: readonly Stretch[], { from, to }: Stretch): boolean {
  return side.every((other) => to + gap <= other.from || other.to + gap <= from);
}

/** The way to the next label, which is shared when both grow towards each other. */
function spareRoom(side: readonly Stretch[], stretch: Stretch, width: number): number {
  const { from, to, grows } = stretch;
  const next = side[side.indexOf(stretch) + grows];
  const free = grows > 0 ? (next ? next.from - gap : width) - to : from - (next ? next.to + gap : 0);
  return Math.max(0, next?.grows === -grows ? free / 2 : free);
}

/**
 * The rows in which bars, given from left to right, do not lie on each other. Beyond a number of rows they do, so that the
 * beginning of the one below can still be read.
 */
export function stackedRows<Bar extends { at: number; width: number }>(
  bars: readonly Bar[],
  mostRows: number,
): number[] {
  const last: Bar[] = [];
  return bars.map((bar) => {
    let row = last.findIndex(({ at, width }) => at + width <= bar.at);
    if (row < 0) row = last.length;
    if (row === mostRows) row = last.reduce((best, { at }, place) => (at < last[best].at ? place : best), 0);
    last[row] = bar;
    return row;
  });
}
