import { MspDialogFrame } from '../msp-dialog-frame';

export function MspProjectStatisticsDialog() {
  return <MspDialogFrame title="Project Statistics">{null}</MspDialogFrame>;
}
