import type { ReactNode } from 'react';
import './window-pane.css';

interface WindowPaneProps {
  /** What can be done in the window, and at the right how much it holds. */
  tools: ReactNode;
  /** A `Grid` takes all the height that is left. */
  children: ReactNode;
  /** The fields of the selected record, below the others. */
  details?: ReactNode;
}

/** A window of records: its tools in a row, and the records below them. */
export function WindowPane({ tools, children, details }: WindowPaneProps) {
  return (
    <div className="p6-pane" data-live>
      <div className="p6-panetools">{tools}</div>
      {children}
      {details && <div className="p6-panedetails">{details}</div>}
    </div>
  );
}
