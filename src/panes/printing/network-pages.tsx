import type { ReactNode } from 'react';
import type { Area } from '../gantt/link-routes';
import { boxesIn, type PlacedNetwork } from '../network/placed-network';
import type { SheetRoom } from './sheet-plan';

/** In smaller print, the texts of a box could not be read. */
const smallestPrint = 0.6;
/** What a page shows before its first column, and above its first row: lines that arrive there, but none of the row before. */
const roomBeside = 10;
const roomAbove = 5;

/**
 * All of a network of boxes: on one page if it can be read there, else on as many as have boxes, none of which is cut. They
 * are filled evenly, so that the print is as large as it can be. `draw` draws an area at its place in the whole.
 */
export function networkPages(network: PlacedNetwork, room: SheetRoom, draw: (area: Area) => ReactNode): ReactNode[] {
  const across = partsOf(network.lefts, roomBeside, room.width / smallestPrint);
  const down = partsOf(network.tops, roomAbove, room.height / smallestPrint);
  const width = Math.max(...across.map(({ length }) => length));
  const height = Math.max(...down.map(({ length }) => length));
  const print = Math.min(1, room.width / width, room.height / height);
  const areas = down.flatMap(({ from: top, length: height }) =>
    across.map(({ from: left, length: width }): Area => ({ left, top, width, height })),
  );
  return areas
    .filter((area) => boxesIn(network, area).length > 0)
    .map((area) => (
      <div key={`${area.left} ${area.top}`} style={{ width, height, position: 'relative', scale: print }}>
        <div style={{ position: 'absolute', left: -area.left, top: -area.top }}>{draw(area)}</div>
      </div>
    ));
}

interface Part {
  from: number;
  length: number;
}

/** Columns or rows, by where they begin and the last one ends, in as few parts as can be, which are as even as can be. */
function partsOf(starts: readonly number[], roomBefore: number, most: number): Part[] {
  const cuts = starts.map((start, place) => (place === starts.length - 1 ? start + roomBefore : start - roomBefore));
  const fewest = partsWithin(cuts, most).length;
  let [tooShort, length] = [0, most];
  while (length - tooShort > 1) {
    const middle = (tooShort + length) / 2;
    if (partsWithin(cuts, middle).length > fewest) tooShort = middle;
    else length = middle;
  }
  return partsWithin(cuts, length);
}

/** Each part takes as much as it has room for, but one column or row at least. */
function partsWithin(cuts: readonly number[], most: number): Part[] {
  const parts: Part[] = [];
  let from = cuts[0];
  for (let place = 1; place < cuts.length; place++) {
    if (cuts[place + 1] - from <= most) continue;
    parts.push({ from, length: cuts[place] - from });
    from = cuts[place];
  }
  return parts;
}
