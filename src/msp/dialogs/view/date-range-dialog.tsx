import { MspDialogFrame } from '../msp-dialog-frame';

export function MspDateRangeDialog() {
  return <MspDialogFrame title="Date Range">{null}</MspDialogFrame>;
}
