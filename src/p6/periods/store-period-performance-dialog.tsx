import { P6DialogFrame } from '../../panes/dialog/p6-dialog';

export function StorePeriodPerformanceDialog() {
  return <P6DialogFrame title="Store Period Performance">To be built.</P6DialogFrame>;
}
