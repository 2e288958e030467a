import { MspDialogFrame } from '../msp-dialog-frame';

export function FilterDefinitionDialog() {
  return <MspDialogFrame title="Filter Definition">{null}</MspDialogFrame>;
}
