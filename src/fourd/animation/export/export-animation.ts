import { flushSync } from 'react-dom';
import { messageOf } from '../../../basics/errors';
import { counted, fileNamePart } from '../../../basics/texts';
import { frameTimes } from '../../../core/model/animation';
import type { Animation } from '../../../core/model/records';
import { saveBlob } from '../../../platform/files';
import { projectStore } from '../../../state/project-store';
import { createStore } from '../../../ui/create-store';
import { drawnFontLoaded } from '../../../ui/drawn-fonts';
import { driveView } from '../../viewport/view-driver';
import { beginPictures, type FilmPictures, type PictureOptions } from './film-pictures';
import { recordFilm } from './film-recorder';
import { imageSeries } from './image-series';

export interface AnimationExportOptions extends PictureOptions {
  fps: number;
  format: 'video' | 'images';
}

/** Which frame of how many is being exported; null while there is no export. */
export const exportStore = createStore(() => ({ progress: null as { i: number; n: number } | null }));

let isCancelled = false;

/** Ends the export without a file, once the frame that is being made is done. */
export function cancelExport(): void {
  isCancelled = true;
}

/**
 * Turns an animation into a file that is offered for download, and tells in the status line what has come of it. Until
 * then the view shows the film, whatever becomes of the project. `showHead` puts it back to the head time of the editor.
 */
export async function exportAnimation(
  animation: Animation,
  options: AnimationExportOptions,
  showHead: () => void,
): Promise<void> {
  const { schedule, opened, setStatus } = projectStore.getState();
  if (!schedule || exportStore.getState().progress) return;
  const name = `${schedule.projectCode || 'vantrel'}-${fileNamePart(animation.name)}`;
  const times = frameTimes(animation.duration, options.fps);
  exportStore.setState({ progress: { i: 1, n: times.length } });
  isCancelled = false;
  const endDrive = driveView(null);
  // The browser asks before it closes a page whose film is not done.
  const ask = (event: Event) => event.preventDefault();
  window.addEventListener('beforeunload', ask);
  let pictures: FilmPictures | undefined;
  let outcome: string;
  try {
    pictures = beginPictures(animation, options);
    outcome = await saveFilm(name, animation.name, times, pictures, options);
  } catch (error) {
    outcome = `Export failed: ${messageOf(error)}`;
  }
  // At once: the view gets its own size back, which must not be that beside the row that tells the progress.
  flushSync(() => exportStore.setState({ progress: null }));
  pictures?.end();
  endDrive();
  window.removeEventListener('beforeunload', ask);
  if (projectStore.getState().opened === opened) showHead();
  setStatus(isCancelled ? 'Export cancelled.' : outcome);
}

/** Makes the file, unless the export is cancelled. The result tells what has been made. */
async function saveFilm(
  fileName: string,
  title: string,
  times: readonly number[],
  { canvas, paint }: FilmPictures,
  { width, height, fps, format }: AnimationExportOptions,
): Promise<string> {
  const n = times.length;
  const about = `${title}: ${counted(n, 'frame')} at ${fps} frames per second, ${width} x ${height}.\n`;
  const film = format === 'video' ? recordFilm(canvas, fps) : imageSeries(canvas, about);
  try {
    await drawnFontLoaded('Inter');
    for (const [i, t] of times.entries()) {
      if (isCancelled) return '';
      paint(t);
      await film.add();
      if (i % 3 === 0) exportStore.setState({ progress: { i: i + 1, n } });
    }
    const file = await film.finish();
    if (isCancelled) return '';
    saveBlob(`${fileName}${format === 'video' ? '.webm' : '-frames.zip'}`, file);
  } finally {
    film.close();
  }
  const missing = film.missing();
  const gap =
    missing > 0 ? ` ${counted(missing, 'frame is', 'frames are')} missing: the browser had no room for more.` : '';
  return `Exported "${title}" (${counted(n, 'frame')}).${gap}`;
}
