import { type ReactNode, useRef } from 'react';
import { classNames } from '../../ui/class-names';
import { type Size, useSize } from '../../ui/use-size';
import type { ChartRoom } from '../charts/scale';
import './analysis.css';

interface AnalysisPaneProps {
  /** What is chosen for the whole view. */
  bar: ReactNode;
  /** Its leading figures: a list of `MetricTile`. */
  tiles?: ReactNode;
  chart: (room: ChartRoom) => ReactNode;
  /** The tables. */
  children: ReactNode;
}

/** A view of figures, a chart and tables, arranged by the room that its pane has. */
export function AnalysisPane({ bar, tiles, chart, children }: AnalysisPaneProps) {
  const pane = useRef<HTMLDivElement>(null);
  const size = useSize(pane, { width: 640, height: 640 });
  const shape = shapeOf(size);
  return (
    <div ref={pane} className={classNames('analysis', shape)}>
      <div className="analysis-bar">{bar}</div>
      {tiles && <div className="analysis-tiles">{tiles}</div>}
      <div className="analysis-chart">{chart(chartRoom(size, shape))}</div>
      <div className="analysis-tables">{children}</div>
    </div>
  );
}

type Shape = 'low' | 'wide' | null;

/** A low pane has everything side by side, a wide one the tables beside the rest, any other all in one column. */
function shapeOf({ width, height }: Size): Shape {
  if (width >= 760 && height < 400) return 'low';
  return width >= 1100 ? 'wide' : null;
}

function chartRoom({ width, height }: Size, shape: Shape): ChartRoom {
  if (shape === 'low') return { low: width < 1360 || height < 290 };
  return { compact: width < 400, low: width >= 400 && width < 600 };
}
