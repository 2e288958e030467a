import { projectStore } from '../../state/project-store';
import { recorderStore } from './recorder-store';
import { teardownStore } from './teardown-store';

/*
 * One thing at a time moves the 3D view by itself: the player, on which a tour and a recording ride, or an animation
 * that is previewed or exported. Whoever begins stops the other.
 */

let stopDriver: (() => void) | null = null;

/**
 * Takes over the view for an animation. `stop` is called when something else takes it over, and must give the view back
 * at once. The result ends the drive.
 */
export function driveView(stop: () => void): () => void {
  stopAnimation();
  projectStore.getState().setPlaying(false);
  // A recording outlasts the player by a moment.
  recorderStore.getState().recording?.stop();
  teardownStore.setState({ tour: 'off' });
  const end = () => {
    stopWatching();
    if (stopDriver === giveWay) stopDriver = null;
  };
  const giveWay = () => {
    end();
    stop();
  };
  const stopWatching = projectStore.subscribe(({ playing }) => playing && giveWay());
  stopDriver = giveWay;
  return end;
}

/** Stops an animation that is being previewed or exported. */
export function stopAnimation(): void {
  stopDriver?.();
}
