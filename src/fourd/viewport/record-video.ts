import { Video } from 'lucide-react';
import { type Command, hasProject } from '../../commands/command';
import { playbackSpan } from '../../commands/playback';
import { saveBlob } from '../../platform/files';
import { type Recording, recordCanvas } from '../../platform/video';
import { projectStore } from '../../state/project-store';
import { createStore } from '../../ui/create-store';
import { afterNextPaint, delayMs } from '../../ui/timing';
import { livePanelCanvas, livePanelWidth } from '../view-tools';
import { stopAnimation } from './view-driver';
import { viewerStore } from './viewer-store';

/** How long the film rests on the last day. */
const lastDayMs = 1000;

export const recorderStore = createStore<{ recording: Recording | null }>(() => ({ recording: null }));

/** Records the sequence from its start until the playback ends; while that goes on, ends it early. */
export const recordVideo: Command = {
  label: 'Record',
  icon: Video,
  enabled: hasProject,
  action: 'Recording',
  run: async () => {
    const { recording } = recorderStore.getState();
    if (recording) return recording.stop();
    const { viewer } = viewerStore.getState();
    const { schedule, setTime, setStatus } = projectStore.getState();
    const span = playbackSpan();
    if (!viewer || !schedule || !span) return;
    stopAnimation();
    // The film's first picture is the first day, not what the view showed until now.
    setTime(span.start);
    viewer.renderNow();
    const video = await recordPlayback(viewer.canvas);
    saveBlob(`${schedule.projectCode || 'project'}-4d.webm`, video);
    setStatus('Video saved.');
  },
};

async function recordPlayback(view: HTMLCanvasElement): Promise<Blob> {
  const { setPlaying, setStatus } = projectStore.getState();
  const recording = recordCanvas(view, drawLivePanel);
  const stopWatching = projectStore.subscribe(({ playing }, before) => {
    if (!before.playing || playing) return;
    if (before.time === playbackSpan(before)?.finish) void lastDayFilmed().then(recording.stop);
    else recording.stop();
  });
  recorderStore.setState({ recording });
  setPlaying(true);
  setStatus('Recording 4D video… press Stop to finish early.');
  try {
    return await recording.video;
  } finally {
    stopWatching();
    recorderStore.setState({ recording: null });
    setPlaying(false);
  }
}

/** Playback ends before its last day is drawn, and the recorder drops the pictures that it has not yet worked in. */
async function lastDayFilmed(): Promise<void> {
  await afterNextPaint();
  await afterNextPaint();
  await delayMs(lastDayMs);
}

/** The panel takes as much of the picture as it takes of a view that is 900 pixels high. */
function drawLivePanel(picture: CanvasRenderingContext2D): void {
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
