import { MspDialogFrame } from '../msp-dialog-frame';

export function BarStylesDialog() {
  return <MspDialogFrame title="Bar Styles">{null}</MspDialogFrame>;
}
