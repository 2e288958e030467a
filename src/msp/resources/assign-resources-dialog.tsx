import { MspDialogFrame } from '../dialogs/msp-dialog-frame';

export function MspAssignResourcesDialog() {
  return <MspDialogFrame title="Assign Resources">{null}</MspDialogFrame>;
}
