import { MspDialogFrame } from '../msp-dialog-frame';

export function MspProjectInformationDialog() {
  return <MspDialogFrame title="Project Information">{null}</MspDialogFrame>;
}
