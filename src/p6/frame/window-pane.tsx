import type { ReactNode } from 'react';

interface WindowPaneProps {
  /** What can be done in the window, and at the right how much it holds. */
  tools: ReactNode;
  /** A `Grid` takes all the height that is left. */
  children: ReactNode;
}

/** A window of records: its tools in a row, and the records below them. */
export function WindowPane({ tools, children }: WindowPaneProps) {
  return (
    <div className="p6-pane">
      <div className="p6-panetools">{tools}</div>
      {children}
    </div>
  );
}
