import { MspDialogFrame } from '../msp-dialog-frame';

export function MspZoomDialog() {
  return <MspDialogFrame title="Zoom">{null}</MspDialogFrame>;
}
