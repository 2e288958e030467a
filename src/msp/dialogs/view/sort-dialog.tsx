import { MspDialogFrame } from '../msp-dialog-frame';

export function MspSortDialog() {
  return <MspDialogFrame title="Sort">{null}</MspDialogFrame>;
}
