import type { DefectBoard } from '../content/defect-boards';

export function DefectView({ board }: { board: DefectBoard }) {
  return <div className="card">{board.id}</div>;
}
