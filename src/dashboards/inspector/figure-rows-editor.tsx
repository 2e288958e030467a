import type { FigureRow } from '../../core/reports/widget';

interface FigureRowsEditorProps {
  rows: readonly FigureRow[];
  onChange: (rows: FigureRow[]) => void;
}

/** The lines of key figures, each computed or typed. */
export function FigureRowsEditor(_props: FigureRowsEditorProps) {
  return null;
}
