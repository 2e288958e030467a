import { MspDialogFrame } from './msp-dialog-frame';

export function CustomFieldsDialog() {
  return <MspDialogFrame title="Custom Fields">{null}</MspDialogFrame>;
}
