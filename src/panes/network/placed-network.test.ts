/*
 * Checks placed networks by the pieces that are drawn of them. Schedules are laid out and placed,
 * linesOf records what the pen receives, and reachedFrom walks over those records as an eye would.
 * The walk knows nothing of the relationships, so the boxes it finds can be compared with the
 * successors in the schedule. Further tests look for overlaps, and check gaps, lookups by place
 * and the cut at an area.
 */
import { expect, test } from 'vitest';
import { randomNumbers } from '../../basics/random-numbers.fixture';
import { layoutNetwork } from '../../core/layouts/network';
import { findWays } from '../../core/layouts/network-ways';
import { exampleProject } from '../../core/schedule/example-project.fixture';
import type { Schedule } from '../../core/schedule/schedule';
import { layoutNetworkDiagram } from '../../core/tasks/views/network-diagram';
import { boxAt, boxesIn, cornerOf, drawLines, type PlacedNetwork, placeNetwork } from './placed-network';

/**
 * Numbers expected in the tests below are worked out from these lengths, so they have to change
 * together.
 */
const form = { boxWidth: 150, boxHeight: 58, columnGap: 50, rowGap: 18, margin: 0 };
const everything = { left: -1e6, top: -1e6, width: 2e6, height: 2e6 };

const placed = (schedule: Schedule, layOut = layoutNetwork) => {
  const layout = layOut(schedule);
  return placeNetwork(layout, findWays(layout, schedule), form);
};

/** Activities that are linked at random: mostly to later ones, but also back and to themselves. */
function tangle(seed: number): Schedule {
  const random = randomNumbers(seed);
  const codes = Array.from({ length: 40 }, (_, place) => `A${place}`);
  const links = Array.from({ length: 70 }, () => {
    const from = Math.floor(random() * codes.length);
    // Squaring favours near targets: from 30, a random 0.5 gives 30 + 0.25 * 10 = 32.5, so 32.
    // Rounding down may also give the activity itself.
    const to = random() < 0.05 ? from : Math.floor(from + random() ** 2 * (codes.length - from));
    return random() < 0.05 ? `A${to} FS A${from}` : `A${from} FS A${to}`;
  });
  // Some projects end in one activity, for which all others wait.
  if (seed % 2 === 0) links.push(...codes.map((code) => `${code} FS end`));
  // In projects with an odd seed nothing is linked to the end, which then stands alone.
  return exampleProject(
    Object.fromEntries([...codes, 'end'].map((code) => [code, { start: random(), critical: random() < 0.5 }])),
    links,
  );
}

const seeds = Array.from({ length: 20 }, (_, seed) => seed + 1);

test.each(seeds)(
  'whoever follows the lines from a box arrives at its successors and nowhere else: project %i',
  (seed) => {
    const schedule = tangle(seed);
    for (const layOut of [layoutNetwork, layoutNetworkDiagram]) {
      const network = placed(schedule, layOut);
      const seen = linesOf(network);
      for (const box of network.layout.boxes.values()) {
        const successors = schedule.relationships.filter(({ predecessorId }) => predecessorId === box.id);
        // A set, since random links may join the same pair twice while a box is reached once.
        const expected = new Set(successors.map(({ successorId }) => successorId));
        expect([...reachedFrom(network, seen, box.id)].sort()).toEqual([...expected].sort());
      }
    }
  },
);

test.each(seeds)('no line runs behind a box or upon another one: project %i', (seed) => {
  const network = placed(tangle(seed));
  const { lines } = linesOf(network);
  for (const { isAcross, at, from, to } of lines) {
    expect(to).toBeGreaterThan(from);
    // A strip 0.1 thick stands for the line. boxesIn leaves out boxes that it merely touches, so a
    // line may begin and end at a box.
    const area = isAcross
      ? { left: from, top: at, width: to - from, height: 0.1 }
      : { left: at, top: from, width: 0.1, height: to - from };
    expect(boxesIn(network, area)).toEqual([]);
  }
  // Side by side, lines of one web need 3 pixels between them, the least spacing in placeNetwork:
  // 60 and 63 pass. Lines that only meet end to end pass too, and different webs are not compared.
  const isUpon = (a: Line, b: Line) =>
    a !== b &&
    a.web === b.web &&
    a.isAcross === b.isAcross &&
    Math.abs(a.at - b.at) < 3 &&
    a.from < b.to &&
    b.from < a.to;
  expect(lines.filter((line) => lines.some((other) => isUpon(line, other)))).toEqual([]);
});

test('a gap grows with the lines in it, and a box is found where it stands', () => {
  const codes = Array.from({ length: 30 }, (_, place) => `${place}`);
  const links = codes.map((code) => `A${code} FS B${29 - Number(code)}`);
  const network = placed(
    exampleProject(
      Object.fromEntries(
        codes.flatMap((code) => [
          [`A${code}`, {}],
          [`B${code}`, {}],
        ]),
      ),
      links,
    ),
  );
  // With the least gap of 50 the second column would begin at 200; 30 links must push it beyond
  // 240.
  expect(network.lefts[1]).toBeGreaterThan(150 + 30 * 3);
  for (const box of network.layout.boxes.values()) {
    const { x, y } = cornerOf(network, box);
    // A box is 150 by 58, so the first point is just inside its far corner and the second is past
    // its right edge.
    expect([boxAt(network, { x: x + 149, y: y + 57 }), boxAt(network, { x: x + 152, y })]).toEqual([box, undefined]);
    // The area reaches 9 pixels past the box, less than the least gaps of 50 and 18, so no
    // neighbour is found.
    expect(boxesIn(network, { left: x + 149, top: y + 57, width: 10, height: 10 })).toEqual([box]);
  }
});

test('only lines within an area are drawn, cut a little outside of it', () => {
  // Beside B, only the line that passes from A to C is seen.
  const network = placed(exampleProject({ A: {}, B: {}, C: {} }, ['A FS B', 'B FS C', 'A FS C']));
  const area = { left: 230, top: 0, width: 100, height: 60 };
  // The cut lies 10 pixels outside the area, at 220 and 340. The lane under the single row is 12
  // high, so its line is at 58 + 12 / 2 = 64: below the area, but within those 10 pixels.
  expect(linesOf(network, area).lines.map(({ from, to, at }) => [from, to, at])).toEqual([[220, 340, 64]]);
});

interface Line {
  web: unknown;
  isAcross: boolean;
  at: number;
  from: number;
  to: number;
}

/** An eye at a place on a line, and which way it looks: 1 to the right or down, -1 back. */
interface Look {
  isAcross: boolean;
  at: number;
  from: number;
  way: number;
}

/** The straight lines within an area, and how each bend leads from one to another. */
function linesOf(network: PlacedNetwork, area = everything) {
  const lines: Line[] = [];
  const turns: { before: Look; after: Look }[] = [];
  for (const web of [network.ways.critical, network.ways.others]) {
    drawLines(network, web, area, {
      line: (fromX, fromY, toX, toY) => {
        const isAcross = fromY === toY;
        const [at, from, to] = isAcross ? [fromY, fromX, toX] : [fromX, fromY, toY];
        lines.push({ web, isAcross, at, from, to });
      },
      bend: (x, y, toSide, toEnd) => {
        // Both looks start where the bend meets a line, and face away from the corner.
        const across = { isAcross: true, at: y, from: x + toSide, way: Math.sign(toSide) };
        const down = { isAcross: false, at: x, from: y + toEnd, way: Math.sign(toEnd) };
        // Turned round, a look enters the bend: with the corner at x 100, toSide -4 and toEnd 4,
        // an eye at 96 looking right goes on downwards. The second turn is the way back.
        turns.push({ before: { ...across, way: -across.way }, after: down });
        turns.push({ before: { ...down, way: -down.way }, after: across });
      },
    });
  }
  return { lines, turns };
}

/** The ids of the boxes at which an eye arrives that follows the lines from a box, without ever turning back. */
function reachedFrom(network: PlacedNetwork, { lines, turns }: ReturnType<typeof linesOf>, id: string): Set<string> {
  const { x, y } = cornerOf(network, network.layout.boxes.get(id)!);
  const reached = new Set<string>();
  const looks = lines
    .filter(({ isAcross, at, from }) => isAcross && from === x + form.boxWidth && at > y && at < y + form.boxHeight)
    .map((line): Look => ({ ...line, way: 1 }));
  for (const { isAcross, at, from, way } of looks) {
    // One drawn line must cover the whole stretch, so a gap in the drawing stops the eye.
    const isSeen = (place: number) =>
      lines.some(
        (line) =>
          line.isAcross === isAcross &&
          line.at === at &&
          Math.min(from, place) >= line.from &&
          Math.max(from, place) <= line.to,
      );
    for (const { before, after } of turns) {
      const isAhead = (before.from - from) * way >= 0 && (before.from === from || isSeen(before.from));
      const isOnLine = before.isAcross === isAcross && before.at === at && before.way === way;
      // Compares by identity, so each turn is added at most once; with copies, a ring of links
      // would keep the loop running for ever.
      if (isOnLine && isAhead && !looks.includes(after)) looks.push(after);
    }
    for (const box of isAcross && way > 0 ? network.layout.boxes.values() : []) {
      const corner = cornerOf(network, box);
      const isBeside = at > corner.y && at < corner.y + form.boxHeight;
      // Boxes behind the eye do not count, so a box reaches itself only by a line that comes round
      // to its left edge.
      if (isBeside && corner.x >= from && isSeen(corner.x)) reached.add(box.id);
    }
  }
  return reached;
}
