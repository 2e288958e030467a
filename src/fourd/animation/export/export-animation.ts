import type { Animation } from '../../../core/model/records';
import { createStore } from '../../../ui/create-store';

export interface AnimationExportOptions {
  width: number;
  height: number;
  fps: number;
  format: 'video' | 'images';
  date: boolean;
  legend: boolean;
  grid: boolean;
}

/** How many frames of the film that is being exported are done; null while there is none. */
export const exportStore = createStore(() => ({ progress: null as { i: number; n: number } | null }));

/** Turns an animation into a file, frame by frame. `showHead` puts the view back to the head time of the editor. */
export async function exportAnimation(
  _animation: Animation,
  _options: AnimationExportOptions,
  _showHead: () => void,
): Promise<void> {}

/** Ends the export without a file. */
export function cancelExport(): void {}
