import type { Animation } from '../../../core/model/records';
import type { AnimationExportOptions } from './export-animation';

interface AnimationExportDialogProps {
  animation: Animation;
  onCancel: () => void;
  onExport: (options: AnimationExportOptions) => void;
}

export function AnimationExportDialog(_: AnimationExportDialogProps) {
  return null;
}
