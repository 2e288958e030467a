import { P6DialogFrame } from '../../panes/dialog/p6-dialog';

export function ObsDialog() {
  return <P6DialogFrame title="Organizational Breakdown Structure">To be built.</P6DialogFrame>;
}
