/*
 * Draws a Project Options frame without contents or an OK button.
 */
import { MspDialogFrame } from './msp-dialog-frame';

export function MspProjectOptionsDialog() {
  return <MspDialogFrame title="Project Options">{null}</MspDialogFrame>;
}
