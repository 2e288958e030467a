import { MspDialogFrame } from '../msp-dialog-frame';

export function MspMoveProjectDialog() {
  return <MspDialogFrame title="Move Project">{null}</MspDialogFrame>;
}
