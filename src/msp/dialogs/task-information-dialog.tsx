/*
 * Shows an empty Task Information frame, without an OK handler or state.
 */
import { MspDialogFrame } from './msp-dialog-frame';

export function MspTaskInformationDialog() {
  return <MspDialogFrame title="Task Information">{null}</MspDialogFrame>;
}
