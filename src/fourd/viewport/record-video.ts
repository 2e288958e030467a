import { Video } from 'lucide-react';
import type { Time } from '../../basics/time';
import { type Command, hasProject } from '../../commands/command';
import { playbackSpan } from '../../commands/playback';
import { saveBlob } from '../../platform/files';
import { type Recording, recordCanvas, webmType } from '../../platform/video';
import { projectStore } from '../../state/project-store';
import { afterNextPaint, delayMs } from '../../ui/timing';
import type { ModelViewer } from '../viewer/model-viewer';
import { drawForFilm, filmSize } from './film-pixels';
import { livePanelCanvas, livePanelWidth } from './live-panel-canvas';
import { recorderStore } from './recorder-store';
import { clearView } from './view-driver';
import { viewerStore } from './viewer-store';

/** How long the film rests on the last day. */
const lastDayMs = 1000;

/** Whoever double-clicks "Record" does not mean to press "Stop", which has taken its place. */
const doubleClickMs = 500;

let begunAt = 0;

/** Records the sequence from its start until the playback ends; while that goes on, ends it early. */
export const recordVideo: Command = {
  label: 'Record',
  icon: Video,
  enabled: (project) => hasProject(project) && webmType() !== undefined,
  hint: noVideoHint,
  action: 'Recording',
  run: async () => {
    const { recording: current } = recorderStore.getState();
    const { schedule, setPlaying, setStatus } = projectStore.getState();
    if (current) {
      if (performance.now() - begunAt < doubleClickMs) return;
      setPlaying(false);
      return current.stop();
    }
    const { viewer } = viewerStore.getState();
    const span = playbackSpan();
    if (!viewer || !schedule || !span || !clearView()) return;
    const recording = recordingFrom(span.start, viewer);
    drawForFilm(viewer);
    const video = await playbackFilmed(recording).finally(() => viewer.setPixelRatio(null));
    if (video.size === 0) return setStatus('The recording was stopped before its first picture.');
    saveBlob(`${schedule.projectCode || 'project'}-4d.webm`, video);
    setStatus('Video saved.');
  },
};

/** Tells why nothing can be recorded where the browser is the reason. */
export function noVideoHint(): string | null {
  return webmType() ? null : 'This browser cannot record WebM videos. Chrome, Edge and Firefox can.';
}

/** Begins with a picture of the first day, not with what the view showed until now. */
function recordingFrom(start: Time, viewer: ModelViewer): Recording {
  const { time, setTime } = projectStore.getState();
  setTime(start);
  viewer.renderNow();
  livePanelCanvas.paintNow?.();
  try {
    // A film begun without the live panel stays without it.
    return recordCanvas(viewer.canvas, filmSize(viewer), livePanelCanvas.canvas ? addLivePanel : undefined);
  } catch (error) {
    setTime(time);
    throw error;
  }
}

async function playbackFilmed(recording: Recording): Promise<Blob> {
  const { setPlaying, setStatus } = projectStore.getState();
  let isResting = false;
  const stopWatching = projectStore.subscribe(({ playing, time, opened }, before) => {
    if (isResting) {
      // What comes next is no part of this film.
      if (playing || time !== before.time || opened !== before.opened) recording.stop();
    } else if (before.playing && !playing) {
      isResting = before.time === playbackSpan(before)?.finish;
      if (isResting) void lastDayFilmed().then(recording.stop);
      else recording.stop();
    }
  });
  recorderStore.setState({ recording });
  begunAt = performance.now();
  setPlaying(true);
  setStatus('Recording 4D video… press Stop to finish early.');
  try {
    return await recording.video;
  } finally {
    stopWatching();
    recorderStore.setState({ recording: null });
  }
}

/** Playback ends before its last day is drawn. */
async function lastDayFilmed(): Promise<void> {
  await afterNextPaint();
  await afterNextPaint();
  await delayMs(lastDayMs);
}

/** The panel takes as much of the picture as it takes of a view that is 900 pixels high. */
function addLivePanel(picture: CanvasRenderingContext2D): void {
  const panel = livePanelCanvas.canvas;
  if (!panel) return;
  const scale = picture.canvas.height / 900;
  const width = livePanelWidth * scale;
  const height = (width * panel.height) / panel.width;
  const margin = 24 * scale;
  picture.drawImage(
    panel,
    picture.canvas.width - width - margin,
    picture.canvas.height - height - margin,
    width,
    height,
  );
}
