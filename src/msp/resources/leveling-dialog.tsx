import { MspDialogFrame } from '../dialogs/msp-dialog-frame';

export function MspLevelingDialog() {
  return <MspDialogFrame title="Resource Leveling">{null}</MspDialogFrame>;
}
