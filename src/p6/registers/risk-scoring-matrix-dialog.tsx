import { P6DialogFrame } from '../../panes/dialog/p6-dialog';

export function RiskScoringMatrixDialog() {
  return <P6DialogFrame title="Risk Scoring Matrix">To be built.</P6DialogFrame>;
}
