import type { DecisionScenario } from '../content/decisions';

export function DecisionView({ scenario }: { scenario: DecisionScenario }) {
  return <div className="card">{scenario.id}</div>;
}
