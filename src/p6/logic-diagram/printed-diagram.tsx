import type { CSSProperties } from 'react';
import { type LogicDiagram, layoutLogicDiagram } from '../../core/layouts/logic-diagram';
import type { Schedule } from '../../core/schedule/schedule';
import type { Timescale } from '../../panes/gantt/timescale';
import { prefsStore } from '../../state/prefs-store';
import type { SheetRoom } from '../printing/sheet-plan';
import { DiagramDrawing } from './diagram-drawing';
import { type DiagramPlan, diagramSizes, logicDiagramHeaderHeight as headHeight, planDiagram } from './diagram-plan';
import type { RowLook } from './diagram-rows';
import { scaleFilling } from './diagram-scale';
import { type DiagramView, roomForBars } from './use-diagram';

interface PrintedDiagramProps {
  /** As it is on the screen. */
  diagram: LogicDiagram;
  view: DiagramView;
  schedule: Schedule;
  matching: RowLook['matching'];
  room: SheetRoom;
}

/** All of a diagram on one page, in the largest print that leaves room for it. */
export function PrintedDiagram({ diagram, view, schedule, matching, room }: PrintedDiagramProps) {
  const prefs = prefsStore.useValue((state) => state);
  const { plan, scale, print } = fitDiagram(schedule, diagram, view.groupByWbs, room);
  const inView = { left: 0, width: scale.width };
  const box: CSSProperties = { width: scale.width, height: headHeight + plan.height, scale: print };
  return (
    <div className="p6l-pane" style={{ ...diagramSizes, ...box }}>
      <DiagramDrawing
        plan={plan}
        view={view}
        schedule={schedule}
        look={{ scale, inView, matching, prefs }}
        area={{ ...inView, top: 0, height: plan.height }}
      />
    </div>
  );
}

interface FittedDiagram {
  plan: DiagramPlan;
  scale: Timescale;
  /** By how much it is drawn smaller than on the screen. */
  print: number;
}

const largestPrint = 0.75;
const smallestPrint = 0.1;

/** In smaller print, more bars have room beside each other, so that the diagram becomes wider and lower. */
function fitDiagram(schedule: Schedule, shown: LogicDiagram, groupByWbs: boolean, room: SheetRoom): FittedDiagram {
  const only = new Set(shown.bars.map(({ activity }) => activity.id));
  for (let print = largestPrint; ; print *= 0.9) {
    const scale = scaleFilling(shown, schedule.dataDate, room.width / print);
    const diagram = layoutLogicDiagram(schedule, { groupByWbs, only, ...roomForBars(scale.pxPerDay) });
    const plan = planDiagram(diagram, groupByWbs);
    const fitting = room.height / (headHeight + plan.height);
    if (print <= Math.max(fitting, smallestPrint)) return { plan, scale, print: Math.min(print, fitting) };
  }
}
