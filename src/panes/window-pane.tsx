import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { takeFreeFocus } from '../ui/focus';
import './window-pane.css';

interface WindowPaneProps {
  /** What can be done in the window, and at the right how much it holds. */
  tools: ReactNode;
  /** A `Grid` takes all the height that is left. */
  children: ReactNode;
  /** The fields of the selected record, below the others. */
  details?: ReactNode;
}

/** A window of records: its tools in a row, and the records below them, which the keys scroll from the start. */
export function WindowPane({ tools, children, details }: WindowPaneProps) {
  const pane = useRef<HTMLDivElement>(null);
  const hasRecords = useRef(false);
  // They may have to be read first.
  useLayoutEffect(() => {
    const records = hasRecords.current ? null : pane.current!.querySelector<HTMLElement>('.grid');
    if (!records) return;
    hasRecords.current = true;
    // Only when it has gone with the window that was here before; a focus elsewhere stays.
    if (document.activeElement !== document.body) return;
    records.tabIndex = -1;
    takeFreeFocus(records);
  });
  return (
    <div ref={pane} className="p6-pane" data-live>
      <div className="p6-panetools">{tools}</div>
      {children}
      {details && <div className="p6-panedetails">{details}</div>}
    </div>
  );
}
