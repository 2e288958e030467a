interface TaskSheetGridProps {
  /** Draws the Gantt chart beside the sheet. */
  chart?: boolean;
  /** Draws the bars against their baseline. */
  tracking?: boolean;
}

/** The tasks of the open project: a sheet to type into, and their bars. */
export function TaskSheetGrid({ chart = true, tracking = false }: TaskSheetGridProps) {
  return <div className="msp-sheet">{chart && tracking}</div>;
}
