import { Video } from 'lucide-react';
import type { Command } from '../../commands/command';
import { playbackSpan } from '../../commands/playback';
import { elementsUnderWay } from '../../core/model/playback/work-under-way';
import { type ProjectStoreState, projectStore } from '../../state/project-store';
import { subscribeToAll } from '../../ui/create-store';
import type { ModelViewer } from '../viewer/model-viewer';
import { noVideoHint, recordVideo } from '../viewport/record-video';
import { recorderStore } from '../viewport/recorder-store';
import { teardownStore } from '../viewport/teardown-store';
import { clearView } from '../viewport/view-driver';
import { viewerStore } from '../viewport/viewer-store';

/*
 * A tour rides on the player, or on a recording of it: it begins with them and ends when both have stopped. While it is
 * paused the sequence goes on, and only the camera is the planner's.
 */

/** How long the planner keeps the camera after the last press or key. */
const tourPauseMs = 25_000;
const tourHopMs = 7_000;
const hopFlightMs = 1800;
const radiansPerSecond = 0.12;
const hopTurn = (radiansPerSecond * (tourHopMs - hopFlightMs)) / 1000;
/** After a frame that took longer, the camera would be seen to jump. */
const longestTurnMs = 100;

export const canTour = (project: ProjectStoreState) => playbackSpan(project) !== null;

/** Plays the schedule on a tour. One that has come to its finish is played from the start. */
export function startTour(): void {
  const span = playbackSpan();
  const { time, setTime, setPlaying } = projectStore.getState();
  if (!span || !clearView()) return;
  if (time >= span.finish) setTime(span.start);
  teardownStore.setState({ tour: 'on' });
  setPlaying(true);
}

/** Gives the camera back for good. The sequence plays on. */
export function stopTour(): void {
  if (teardownStore.getState().tour !== 'off') teardownStore.setState({ tour: 'off' });
}

/** Records the sequence on a tour, with the work under way in focus. `recordVideo` ends it early. */
export const recordTour: Command = {
  label: 'Record tour',
  icon: Video,
  enabled: (project) => canTour(project) && noVideoHint() === null,
  hint: noVideoHint,
  action: 'Recording',
  run: async () => {
    const { focus, tour } = teardownStore.getState();
    // Before the recording, so that its first picture has them.
    teardownStore.setState({ focus: true, tour: 'on' });
    const film = recordVideo.run();
    // It has begun by now, or will not begin.
    if (!recorderStore.getState().recording) teardownStore.setState({ focus, tour });
    await film;
  },
};

/** Has the tour end with what it rides on, and at the finish with the whole model. The result stops watching. */
export function endTourWithPlayback(): () => void {
  const isCarried = () => projectStore.getState().playing || recorderStore.getState().recording !== null;
  let wasCarried = isCarried();
  return subscribeToAll(
    projectStore,
    recorderStore,
  )(() => {
    const before = wasCarried;
    wasCarried = isCarried();
    if (!before || wasCarried) return;
    const { time } = projectStore.getState();
    const isAtFinish = teardownStore.getState().tour === 'on' && time === playbackSpan()?.finish;
    stopTour();
    if (isAtFinish) viewerStore.getState().viewer?.flyTo(null, hopFlightMs);
  });
}

let resumption: ReturnType<typeof setTimeout> | undefined;

/** Leaves the camera to the planner until nothing has been heard of them for a while. */
export function pauseTour(): void {
  const { tour } = teardownStore.getState();
  if (tour === 'off') return;
  clearTimeout(resumption);
  resumption = setTimeout(() => {
    if (teardownStore.getState().tour === 'paused') teardownStore.setState({ tour: 'on' });
  }, tourPauseMs);
  if (tour === 'on') teardownStore.setState({ tour: 'paused' });
}

/** Pauses the tour at each press or turn of the wheel on the 3D view, and at each key. The result stops that. */
export function pauseTourByInput(view: HTMLElement): () => void {
  const listening = new AbortController();
  const options = { signal: listening.signal, capture: true, passive: true };
  view.addEventListener('pointerdown', pauseTour, options);
  view.addEventListener('wheel', pauseTour, options);
  const onKey = ({ repeat }: KeyboardEvent) => {
    // The key that has started the tour may still be held down.
    if (!repeat || teardownStore.getState().tour === 'paused') pauseTour();
  };
  window.addEventListener('keydown', onKey, options);
  return () => listening.abort();
}

/**
 * Gives what leads the camera from frame to frame: a flight to the work under way at first and every few seconds, and a
 * slow turn around it in between.
 */
export function tourGuide(viewer: Pick<ModelViewer, 'boxOf' | 'flyTo' | 'orbit'>): (elapsedMs: number) => void {
  let sinceHopMs = Infinity;
  return (elapsedMs) => {
    sinceHopMs += elapsedMs;
    if (sinceHopMs > tourHopMs) {
      sinceHopMs = 0;
      const work = workUnderWay();
      // What is linked need not be in the model.
      const subject = work && !viewer.boxOf(work).isEmpty() ? work : null;
      viewer.flyTo(subject, hopFlightMs, undefined, undefined, hopTurn);
    }
    viewer.orbit((Math.min(elapsedMs, longestTurnMs) / 1000) * radiansPerSecond);
  };
}

function workUnderWay(): ReadonlySet<string> | null {
  const { schedule, links, time, sim } = projectStore.getState();
  return schedule && elementsUnderWay(schedule, links, time, sim.dateSource);
}
