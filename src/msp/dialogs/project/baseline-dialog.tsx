import { MspDialogFrame } from '../msp-dialog-frame';

export function MspSetBaselineDialog() {
  return <BaselineDialog clears={false} />;
}

export function MspClearBaselineDialog() {
  return <BaselineDialog clears />;
}

function BaselineDialog({ clears }: { clears: boolean }) {
  return <MspDialogFrame title={clears ? 'Clear Baseline' : 'Set Baseline'}>{null}</MspDialogFrame>;
}
