/*
 * Lays out the diagram from a finished plan and scale: the plan gives heights, the scale gives
 * positions across. It keeps no state, and without a pane it serves for paper as well. Head and
 * body take the same width from the scale, which keeps the month names above their lines.
 */
import type { RefObject } from 'react';
import type { Schedule } from '../../core/schedule/schedule';
import type { Area } from '../../panes/gantt/link-routes';
import { offsetOf } from '../../panes/gantt/timescale';
import { classNames } from '../../ui/class-names';
import { MonthLabels, MonthLines } from './diagram-head';
import { DiagramLinks } from './diagram-links';
import { between, type DiagramPlan } from './diagram-plan';
import { DiagramRow, type RowLook } from './diagram-rows';
import type { DiagramView } from './use-diagram';

interface DiagramDrawingProps {
  plan: DiagramPlan;
  view: DiagramView;
  schedule: Schedule;
  look: RowLook;
  /** What of the diagram is drawn, at least. */
  area: Area;
  /** None on paper. */
  pane?: RefObject<HTMLElement | null>;
}

/** The months, and below them the bars with what runs between and through them. */
export function DiagramDrawing({ plan, view, schedule, look, area, pane }: DiagramDrawingProps) {
  // Without a data date, its line is left out.
  const { relationships, dataDate } = schedule;
  const { scale, inView } = look;
  // Only bands and rows that touch this stretch are drawn. With rows at 16, 46, 76 and 106, a top
  // of 50 and a height of 50 give those at 46 and 76: the first is cut by the upper edge but still
  // needed.
  const { top, height } = area;
  return (
    <>
      <div className="p6l-head" style={{ width: scale.width }} aria-hidden>
        <MonthLabels scale={scale} inView={inView} pane={pane} />
      </div>
      <div className="p6l-body" style={{ width: scale.width, height: plan.height }} role="presentation">
        {between(plan.groups, top, top + height).map((group) => (
          <div
            key={group.top}
            className={classNames('p6l-band', group.isShaded && 'shaded')}
            style={{ top: group.top, height: group.height }}
            role="presentation"
          >
            {view.groupByWbs && <span>{group.label}</span>}
          </div>
        ))}
        <MonthLines scale={scale} inView={inView} />
        {view.showLinks && <DiagramLinks relationships={relationships} plan={plan} scale={scale} area={area} />}
        {between(plan.rows, top, top + height).map((row) => (
          <DiagramRow key={row.top} row={row} look={look} />
        ))}
        {dataDate !== null && <div className="p6l-dd" style={{ left: Math.round(offsetOf(scale, dataDate)) }} />}
      </div>
    </>
  );
}
