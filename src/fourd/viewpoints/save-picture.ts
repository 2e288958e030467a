import { messageOf } from '../../basics/errors';
import { fileNamePart } from '../../basics/texts';
import { dayInFilesAndReports } from '../../basics/time';
import { drawFrameCaption } from '../../core/model/frame-caption';
import { legendItems } from '../../core/model/playback/legend';
import type { Viewpoint } from '../../core/model/records';
import { saveDataUrl } from '../../platform/files';
import { projectStore } from '../../state/project-store';
import { drawnFontLoaded } from '../../ui/drawn-fonts';
import { viewerStore } from '../viewport/viewer-store';
import { showViewpoint } from './viewpoints';

/** Shows a viewpoint and offers it as a picture of 1920 × 1080 pixels, whatever the size of the view. */
export async function savePicture(viewpoint: Viewpoint): Promise<void> {
  const { opened, setStatus } = projectStore.getState();
  try {
    await drawnFontLoaded('Inter');
    // The 3D view follows the stores at once, so there is no need to wait while the sequence may play on.
    if (projectStore.getState().opened !== opened || !showViewpoint(viewpoint, 0)) return;
    const code = projectStore.getState().schedule?.projectCode || 'vantrel';
    saveDataUrl(`${code}-${fileNamePart(viewpoint.name)}.png`, pictureOf(viewpoint));
  } catch (error) {
    setStatus(`Saving the image failed: ${messageOf(error)}`);
  }
}

function pictureOf({ name, view }: Viewpoint): string {
  const frame = viewerStore.getState().viewer?.renderFrame(1920, 1080);
  const pen = frame?.getContext('2d');
  if (!frame || !pen) throw new Error('The 3D view gives no picture.');
  const { time, sim, profiles, links, schedule } = projectStore.getState();
  drawFrameCaption(pen, frame.width, frame.height, {
    title: name,
    date: dayInFilesAndReports(time),
    items: view.legend ? legendItems(sim, profiles, links, schedule) : null,
  });
  return frame.toDataURL('image/png');
}
