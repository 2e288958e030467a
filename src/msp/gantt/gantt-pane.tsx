import type { RefObject, UIEvent } from 'react';
import type { SheetView } from '../sheet/sheet-view';

interface GanttPaneProps {
  view: SheetView;
  pane: RefObject<HTMLDivElement | null>;
  onScroll: (event: UIEvent<HTMLElement>) => void;
  tracking: boolean;
}

/** The chart beside the task sheet: the timescale, and the bars of the rows that the sheet draws. */
export function GanttPane({ pane, onScroll }: GanttPaneProps) {
  return <div ref={pane} className="msp-chart" onScroll={onScroll} />;
}
