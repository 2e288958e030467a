import type { CSSProperties } from 'react';
import { groupedBy } from '../../basics/grouping';
import { clamp, firstIndex } from '../../basics/numbers';
import type { Time } from '../../basics/time';
import type { DiagramBar, DiagramGroup, LogicDiagram } from '../../core/layouts/logic-diagram';

export const logicDiagramHeaderHeight = 34;
export const logicDiagramRowHeight = 30;
/** Stands above the first row of a group, so that its name covers no bar. */
export const headingHeight = 16;
const roomBelow = 10;
/** The same for the style sheet. */
export const diagramSizes = {
  '--head-height': `${logicDiagramHeaderHeight}px`,
  '--heading-height': `${headingHeight}px`,
} as CSSProperties;

/** Where the rows of a diagram lie, and where its bars are found. All heights count from the header. */
export interface DiagramPlan {
  rows: readonly PlannedRow[];
  groups: readonly PlannedGroup[];
  height: number;
  /** By activity id. */
  bars: ReadonlyMap<string, DiagramBar>;
}

export interface PlannedRow {
  top: number;
  isShaded: boolean;
  /** By start; no two of them overlap. */
  bars: readonly DiagramBar[];
}

interface PlannedGroup extends DiagramGroup {
  top: number;
  height: number;
  /** Every second one is, so that they can be told apart. */
  isShaded: boolean;
}

export function planDiagram({ bars, groups }: LogicDiagram, hasHeadings: boolean): DiagramPlan {
  const barsByRow = groupedBy(bars, ({ row }) => row);
  const heading = hasHeadings ? headingHeight : 0;
  const rows: PlannedRow[] = [];
  let bottom = 0;
  const plannedGroups = groups.map((group, index): PlannedGroup => {
    const top = bottom;
    const isShaded = index % 2 === 1;
    bottom += heading + group.rows * logicDiagramRowHeight;
    for (let place = 0; place < group.rows; place++) {
      const inRow = barsByRow.get(group.firstRow + place) ?? [];
      rows.push({
        top: top + heading + place * logicDiagramRowHeight,
        isShaded,
        bars: inRow.sort((a, b) => a.start - b.start),
      });
    }
    return { ...group, top, height: bottom - top, isShaded };
  });
  return {
    rows,
    groups: plannedGroups,
    height: bottom + roomBelow,
    bars: new Map(bars.map((bar) => [bar.activity.id, bar])),
  };
}

/** What lies between two heights, of rows or groups in their order. */
export function between<Item extends { top: number }>(items: readonly Item[], top: number, bottom: number): Item[] {
  const first = firstIndex(items, (item) => item.top > top) - 1;
  return items.slice(
    Math.max(0, first),
    firstIndex(items, (item) => item.top >= bottom),
  );
}

/** The place of the last bar of a row that has begun by some time; -1 before the first. */
export function lastBegunBy({ bars }: PlannedRow, time: Time): number {
  return firstIndex(bars, ({ start }) => start > time) - 1;
}

/** The bars of a row that have something to show between two times; the label of the first may reach into them. */
export function barsBetween(row: PlannedRow, from: Time, to: Time): readonly DiagramBar[] {
  return row.bars.slice(Math.max(0, lastBegunBy(row, from)), lastBegunBy(row, to) + 1);
}

/** The bar of a row that lies nearest to some time. */
export function nearestBar(row: PlannedRow, time: Time): DiagramBar {
  const place = Math.max(0, lastBegunBy(row, time));
  const [before, after] = [row.bars[place], row.bars[place + 1]];
  return after && after.start - time < time - before.finish ? after : before;
}

/** The bar that lies some places further in the row of another, or nearest to it in time some rows further down. */
export function neighbourOf({ rows }: DiagramPlan, bar: DiagramBar, right: number, down: number): DiagramBar {
  if (down !== 0) return nearestBar(rows[clamp(bar.row + down, 0, rows.length - 1)], bar.start);
  const row = rows[bar.row];
  return row.bars[clamp(lastBegunBy(row, bar.start) + right, 0, row.bars.length - 1)];
}
