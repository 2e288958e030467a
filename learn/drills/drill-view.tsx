import type { DrillSet } from '../content/drills';

export function DrillView({ drill }: { drill: DrillSet }) {
  return <div className="card">{drill.id}</div>;
}
