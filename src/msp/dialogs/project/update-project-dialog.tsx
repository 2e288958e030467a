import { MspDialogFrame } from '../msp-dialog-frame';

export function MspUpdateProjectDialog() {
  return <MspDialogFrame title="Update Project">{null}</MspDialogFrame>;
}
