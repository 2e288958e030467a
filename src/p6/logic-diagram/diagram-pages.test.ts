/*
 * Checks how diagramPages divides a plan without bars, since only the heights of rows and headings
 * matter to it.
 */
import { expect, test } from 'vitest';
import { diagramPages } from './diagram-pages';
import { headingHeight, planDiagram, logicDiagramRowHeight as rowHeight } from './diagram-plan';

const group = (firstRow: number, rows: number) => ({ id: `${firstRow}`, label: '', firstRow, rows });
/**
 * With headings of 16 and rows of 30 the groups begin at 0 and 76, and the plan is 192 high,
 * including 10 below the last row.
 */
const plan = planDiagram(
  { bars: [], groups: [group(0, 2), group(2, 3)], rows: 5, start: 0, finish: 0, links: [] },
  true,
);

test('a diagram is divided between rows, and a group that goes on has room for its name again', () => {
  const secondGroup = headingHeight + 2 * rowHeight;
  const thirdOfIt = secondGroup + headingHeight + 2 * rowHeight;
  // The heading of the second group would have room on the first page, but not its first row.
  expect(diagramPages(plan, true, secondGroup + headingHeight + 5)).toMatchObject([
    { top: 0, height: secondGroup, roomAbove: 0 },
    { top: secondGroup, height: headingHeight + 2 * rowHeight, roomAbove: 0 },
    { top: thirdOfIt, roomAbove: headingHeight },
  ]);
  expect(diagramPages(plan, true, plan.height)).toHaveLength(1);
});
