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

/** What has ended the export before its time, as a sentence. */
let endedBy: string | null = null;

/** Ends the export without a file, once the frame that is being made is done. */
export function cancelExport(): void {
  endedBy ??= 'Export cancelled.';
}

/**
 * Turns an animation into a file that is offered for download, and tells in the status line what has come of it.
 * `showHead` puts the view back to the head time of the editor.
 */
export async function exportAnimation(
  animation: Animation,
  options: AnimationExportOptions,
  showHead: () => void,
): Promise<void> {
  const { schedule, setStatus } = projectStore.getState();
  if (!schedule || exportStore.getState().progress) return;
  const name = `${schedule.projectCode || 'vantrel'}-${fileNamePart(animation.name)}`;
  const times = frameTimes(animation.duration, options.fps);
  exportStore.setState({ progress: { i: 1, n: times.length } });
  endedBy = null;
  let pictures: FilmPictures | undefined;
  let isTakenOver = false;
  const stopGuarding = guardView((reason) => {
    endedBy = reason;
    isTakenOver = true;
    pictures?.end();
  });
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
  stopGuarding();
  if (!isTakenOver) showHead();
  setStatus(endedBy ?? outcome);
}

/** Makes the file, unless something ends the export. The result tells what has been made. */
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
      if (endedBy) return endedBy;
      paint(t);
      await film.add();
      if (i % 3 === 0) exportStore.setState({ progress: { i: i + 1, n } });
    }
    const file = await film.finish();
    if (endedBy) return endedBy;
    saveBlob(`${fileName}${format === 'video' ? '.webm' : '-frames.zip'}`, file);
  } finally {
    film.close();
  }
  const missing = film.missing();
  const gap =
    missing > 0 ? ` ${counted(missing, 'frame is', 'frames are')} missing: the browser had no room for more.` : '';
  return `Exported "${title}" (${counted(n, 'frame')}).${gap}`;
}

/** Calls back when something else needs the view, or when what it shows is gone. The result ends the guard. */
function guardView(onEnd: (reason: string) => void): () => void {
  const endDrive = driveView(() => onEnd('Export cancelled.'));
  const stopWatching = projectStore.subscribe((now, before) => {
    if (now.opened !== before.opened) onEnd('Export cancelled: another project was opened.');
    else if (now.modelShapes !== before.modelShapes) onEnd('Export cancelled: the model was replaced.');
  });
  // The browser asks before it closes a page whose film is not done.
  const ask = (event: Event) => event.preventDefault();
  window.addEventListener('beforeunload', ask);
  return () => {
    endDrive();
    stopWatching();
    window.removeEventListener('beforeunload', ask);
  };
}
