import { MspDialogFrame } from '../dialogs/msp-dialog-frame';

export function ChangeWorkingTimeDialog() {
  return <MspDialogFrame title="Change Working Time">{null}</MspDialogFrame>;
}
