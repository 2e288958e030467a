import { MspDialogFrame } from './msp-dialog-frame';

export function RecurringTaskDialog() {
  return <MspDialogFrame title="Recurring Task Information">{null}</MspDialogFrame>;
}
