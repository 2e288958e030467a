import { MspDialogFrame } from '../dialogs/msp-dialog-frame';

export function MspResourceInformationDialog() {
  return <MspDialogFrame title="Resource Information">{null}</MspDialogFrame>;
}
