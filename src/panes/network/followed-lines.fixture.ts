/*
 * Reads a placed network back from its drawing. The pieces that drawLines hands to the pen are
 * filed by their coordinates, and a walk then goes from piece to piece until it meets boxes. It
 * never consults the relationships, so its result can be held against them. Both webs are filed
 * together, and the walk does not tell them apart.
 */
import { entryOf } from '../../basics/grouping';
import { cornerOf, drawLines, type PlacedNetwork } from './placed-network';

/** A straight line along one coordinate, at one place of the other. */
interface Line {
  at: number;
  from: number;
  to: number;
}

interface Bend {
  x: number;
  y: number;
  dx: number;
  dy: number;
}

/** The lines of a network as they are drawn, for an eye that follows them. */
export function seenLines(network: PlacedNetwork) {
  const { layout, ways, form } = network;
  const across = new Map<number, Line[]>();
  const down = new Map<number, Line[]>();
  // Each bend is filed twice, since it can be entered along its row or along its column.
  const bendsAcross = new Map<number, Bend[]>();
  const bendsDown = new Map<number, Bend[]>();
  const everything = { left: -1e9, top: -1e9, width: 2e9, height: 2e9 };
  for (const web of [ways.critical, ways.others]) {
    drawLines(network, web, everything, {
      line: (fromX, fromY, toX, toY) => {
        if (fromY === toY) entryOf(across, fromY, () => []).push({ at: fromY, from: fromX, to: toX });
        else entryOf(down, fromX, () => []).push({ at: fromX, from: fromY, to: toY });
      },
      bend: (x, y, dx, dy) => {
        entryOf(bendsAcross, y, () => []).push({ x, y, dx, dy });
        entryOf(bendsDown, x, () => []).push({ x, y, dx, dy });
      },
    });
  }
  const boxes = [...layout.boxes.values()].map((box) => {
    const { x, y } = cornerOf(network, box);
    return { id: box.id, left: x, top: y, right: x + form.boxWidth, bottom: y + form.boxHeight };
  });
  const lines = { across: [...across.values()].flat(), down: [...down.values()].flat() };

  /** Runs on from a place in a direction, and takes every turn for which nobody has to turn back. */
  const follow = (start: { x: number; y: number; dx: number; dy: number }): Set<string> => {
    const arrived = new Set<string>();
    const seen = new Set<string>();
    // Grows while the loop runs over it, one entry for each turn taken; the keys in seen end the
    // walk where lines form a ring.
    const ahead = [start];
    for (const { x, y, dx, dy } of ahead) {
      const key = `${x} ${y} ${dx} ${dy}`;
      if (seen.has(key)) continue;
      seen.add(key);
      const [way, here] = dx === 0 ? [dy, y] : [dx, x];
      const strand = (dx === 0 ? down.get(x) : across.get(y)) ?? [];
      const ends = strand
        .filter(({ from, to }) => from <= here && to >= here)
        .map(({ from, to }) => (way > 0 ? to : from));
      // With no line here the end is the place itself, so a bend that begins where another ended
      // is still taken.
      const end = way > 0 ? Math.max(here, ...ends) : Math.min(here, ...ends);
      const isPassed = (place: number) => (place - here) * way >= 0 && (end - place) * way >= 0;
      for (const bend of (dx === 0 ? bendsDown.get(x) : bendsAcross.get(y)) ?? []) {
        const [beginX, endY] = [bend.x + bend.dx, bend.y + bend.dy];
        // A bend is entered only towards its corner: going right, one at x 100 with dx -4 is
        // entered at 96, and one with dx 4 is passed by.
        if (dx !== 0 && bend.dx * dx < 0 && isPassed(beginX))
          ahead.push({ x: bend.x, y: endY, dx: 0, dy: Math.sign(bend.dy) });
        if (dy !== 0 && bend.dy * dy < 0 && isPassed(endY))
          ahead.push({ x: beginX, y: bend.y, dx: Math.sign(bend.dx), dy: 0 });
      }
      // Lines stop short of a bend but run right up to a box, so only an exact match is an
      // arrival.
      for (const box of boxes) if (dx > 0 && end === box.left && y > box.top && y < box.bottom) arrived.add(box.id);
    }
    return arrived;
  };

  return {
    lines,
    boxes,
    /** The ids of the boxes at which one arrives from a box. */
    reachedFrom: (id: string): Set<string> => {
      const { right, top, bottom } = boxes.find((box) => box.id === id)!;
      const begins = lines.across.filter(({ at, from }) => from === right && at > top && at < bottom);
      return new Set(begins.flatMap(({ at }) => [...follow({ x: right, y: at, dx: 1, dy: 0 })]));
    },
  };
}
