import { type DiagramPlan, headingHeight, logicDiagramRowHeight } from './diagram-plan';

/** The rows of a diagram that one page shows. */
export interface DiagramPage {
  top: number;
  height: number;
  /** Stays free above them, for the name of a group that goes on from the page before. */
  roomAbove: number;
}

/** Divides a diagram among pages of some height, in whole rows. The name of a group stays with the first of its rows. */
export function diagramPages({ rows, groups, height }: DiagramPlan, hasHeadings: boolean, room: number): DiagramPage[] {
  const groupTops = new Map(groups.map(({ firstRow, top }) => [firstRow, top]));
  const pages: DiagramPage[] = [];
  let top = 0;
  let roomAbove = 0;
  const endPage = (bottom: number) => pages.push({ top, height: Math.min(bottom - top, room - roomAbove), roomAbove });
  rows.forEach((row, place) => {
    const start = groupTops.get(place) ?? row.top;
    if (start === top || row.top + logicDiagramRowHeight - top <= room - roomAbove) return;
    endPage(start);
    top = start;
    roomAbove = hasHeadings && !groupTops.has(place) ? headingHeight : 0;
  });
  endPage(height);
  return pages;
}
