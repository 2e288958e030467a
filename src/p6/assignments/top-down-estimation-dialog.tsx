import { P6DialogFrame } from '../../panes/dialog/p6-dialog';

export function TopDownEstimationDialog() {
  return <P6DialogFrame title="Top-Down Estimation">To be built.</P6DialogFrame>;
}
