/*
 * Lays a diagram out anew for paper and gives one element for each page. The print size is chosen
 * by trial: each try makes a scale, a layout, a plan and pages that belong together, and the
 * drawing must use all four from the same try. Each page then draws the same plan, cut to its own
 * stretch of height.
 */
import type { CSSProperties, ReactNode } from 'react';
import { formatNumber } from '../../core/fields/display';
import { type LogicDiagram, layoutLogicDiagram } from '../../core/layouts/logic-diagram';
import type { Schedule } from '../../core/schedule/schedule';
import type { Timescale } from '../../panes/gantt/timescale';
import { mostPrintedRows } from '../../panes/printing/printed-view';
import type { SheetRoom } from '../../panes/printing/sheet-plan';
import { prefsStore } from '../../state/prefs-store';
import { DiagramDrawing } from './diagram-drawing';
import { type DiagramPage, diagramPages } from './diagram-pages';
import { type DiagramPlan, diagramSizes, logicDiagramHeaderHeight as headHeight, planDiagram } from './diagram-plan';
import type { RowLook } from './diagram-rows';
import { scaleFilling } from './diagram-scale';
import { type DiagramView, roomForBars } from './use-diagram';

interface ShownDiagram {
  diagram: LogicDiagram;
  view: DiagramView;
  schedule: Schedule;
  matching: RowLook['matching'];
}

/** All of a diagram: on one page if it can be read there, else on as many as it needs. */
export function printedDiagram({ diagram, view, schedule, matching }: ShownDiagram, room: SheetRoom): ReactNode[] {
  if (diagram.bars.length === 0) return [];
  if (diagram.bars.length > mostPrintedRows) {
    const most = formatNumber(mostPrintedRows);
    throw new Error(`no diagram of more than ${most} activities is printed. Filter them first.`);
  }
  // The plan is not the one on the screen, as the width of the paper gives other room for bars and
  // so other rows.
  const { plan, scale, print, pages } = fitDiagram(schedule, diagram, view.groupByWbs, room);
  // Pages divide the height only: each one shows the full width of the time axis.
  const inView = { left: 0, width: scale.width };
  const look = { scale, inView, matching, prefs: prefsStore.getState() };
  return pages.map(({ top, height, roomAbove }) => {
    // Width and height are in pixels of the diagram before it is made smaller.
    const box = { width: scale.width, height: headHeight + roomAbove + height, scale: print };
    return (
      <div
        key={top}
        className="p6l-pane"
        style={{ ...diagramSizes, ...box, '--body-offset': `${roomAbove - top}px` } as CSSProperties}
      >
        <DiagramDrawing plan={plan} view={view} schedule={schedule} look={look} area={{ ...inView, top, height }} />
      </div>
    );
  });
}

interface FittedDiagram {
  plan: DiagramPlan;
  scale: Timescale;
  /** By how much it is drawn smaller than on the screen. */
  print: number;
  pages: DiagramPage[];
}

const largestPrint = 0.75;
const smallestPrint = 0.65;

/** In smaller print, more bars have room beside each other, so that the diagram becomes wider and lower. */
function fitDiagram(schedule: Schedule, shown: LogicDiagram, groupByWbs: boolean, room: SheetRoom): FittedDiagram {
  // The layout starts from the whole schedule, so the activities shown have to be named to keep
  // the filters in force.
  const only = new Set(shown.bars.map(({ activity }) => activity.id));
  // The sizes tried are 0.75, 0.675 and 0.6075. The last is below `smallestPrint`, so it is taken
  // however many pages it needs, and the loop ends.
  for (let print = largestPrint; ; print *= 0.9) {
    // Smaller print makes the room larger in diagram pixels: 750 of them on paper hold 1000 at
    // 0.75.
    const scale = scaleFilling(shown, schedule.dataDate, room.width / print);
    const diagram = layoutLogicDiagram(schedule, { groupByWbs, only, ...roomForBars(scale.pxPerDay) });
    const plan = planDiagram(diagram, groupByWbs);
    const pages = diagramPages(plan, groupByWbs, room.height / print - headHeight);
    if (pages.length === 1 || print <= smallestPrint) return { plan, scale, print, pages };
  }
}
