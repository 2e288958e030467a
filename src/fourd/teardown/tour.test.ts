/*
 * Runs tours against the real stores and the sample project, with fake timers in place of waiting.
 * The tests cover how a tour starts and ends with the player or a recording, how input pauses it,
 * and who gives way when several want the view. The guide is tested apart, with a small fake
 * viewer that notes flights and turns. As the stores are shared by all tests, they are set back
 * before each one.
 */
import { Box3, Vector3 } from 'three';
import { beforeEach, expect, test, vi } from 'vitest';
import { dayMs } from '../../basics/time';
import { runCommand } from '../../commands/command';
import { loadSample } from '../../commands/files/samples';
import { advancePlayback, playbackSpan, stepPlayback } from '../../commands/playback';
import { projectStore } from '../../state/project-store';
import type { ModelViewer } from '../viewer/model-viewer';
import { recorderStore } from '../viewport/recorder-store';
import { teardownStore } from '../viewport/teardown-store';
import { driveView } from '../viewport/view-driver';
import { viewerStore } from '../viewport/viewer-store';
import { endTourWithPlayback, pauseTour, recordTour, startTour, tourGuide } from './tour';

/**
 * The function itself, not its result: each call reads the state of that moment, so checks after a
 * change do not see old values.
 */
const project = projectStore.getState;
const tour = () => teardownStore.getState().tour;

beforeEach(() => {
  vi.useFakeTimers();
  vi.unstubAllGlobals();
  recorderStore.setState({ recording: null });
  teardownStore.setState(teardownStore.getInitialState());
  loadSample('rc');
  // Vitest calls a function returned from here after the test, which ends the watch on playback.
  return endTourWithPlayback();
});

test('a tour plays, from the start where it would else be over, and ends at the finish', () => {
  const { start, finish } = playbackSpan()!;
  // At the finish there is nothing left to play, so the start of the tour has to move the time
  // back.
  project().setTime(finish);
  startTour();
  expect([tour(), project().playing, project().time]).toEqual(['on', true, start]);
  advancePlayback(1000);
  expect([tour(), project().time]).toEqual(['on', start + 7 * dayMs]);
  advancePlayback(1e6);
  expect([tour(), project().playing]).toEqual(['off', false]);
});

test('while a tour is recorded it ends with the recording, which outlasts the player', () => {
  // The video never arrives, so only the change in the store can end this recording.
  recorderStore.setState({ recording: { stop: () => {}, video: new Promise(() => {}) } });
  startTour();
  project().setPlaying(false);
  expect(tour()).toBe('on');
  recorderStore.setState({ recording: null });
  expect(tour()).toBe('off');
});

test('a recording that cannot begin says why, and leaves all as it was', async () => {
  // An empty window offers nothing to record with, so the command has to refuse before it touches
  // the tour or the time.
  vi.stubGlobal('window', {});
  viewerStore.setState({ viewer: { renderNow: () => {}, canvas: {} } as ModelViewer });
  const before = [teardownStore.getState(), project().time, project().playing];
  await runCommand(recordTour);
  expect(project().status).toContain('This browser cannot record WebM videos.');
  // It can also refuse once it has been asked.
  await expect(recordTour.run()).rejects.toThrow();
  expect([teardownStore.getState(), project().time, project().playing]).toEqual(before);
});

test('the pause lasts for 25 s after the last input, and starts no tour that has ended', () => {
  pauseTour();
  expect(tour()).toBe('off');
  startTour();
  pauseTour();
  vi.advanceTimersByTime(20_000);
  pauseTour();
  // By now 44,999 ms have passed since the first input but 24,999 since the second, and only the
  // latter counts. The player goes on during the pause.
  vi.advanceTimersByTime(24_999);
  expect([tour(), project().playing]).toEqual(['paused', true]);
  vi.advanceTimersByTime(1);
  expect(tour()).toBe('on');
  pauseTour();
  // Stopping the player ends the paused tour, and the timer that is still waiting must not bring
  // it back.
  project().setPlaying(false);
  vi.advanceTimersByTime(60_000);
  expect(tour()).toBe('off');
});

test('an animation takes the view from a tour and its recording, and a tour from an animation', () => {
  const recording = { stop: vi.fn(), video: new Promise<Blob>(() => {}) };
  recorderStore.setState({ recording });
  startTour();
  const stop = vi.fn();
  // Whoever takes the view hands over a way to stop it. Taking it ends the tour and its recording;
  // the next tour calls this stop in turn.
  driveView(stop);
  expect([tour(), project().playing, recording.stop.mock.calls.length]).toEqual(['off', false, 1]);
  startTour();
  expect([tour(), project().playing, stop.mock.calls.length]).toEqual(['on', true, 1]);
});

test.each<[string, () => void]>([
  ['a tour', startTour],
  ['a recording', () => void recordTour.run()],
  ['the player', () => project().setPlaying(true)],
  ['a step of the timeline', () => stepPlayback(-7)],
])('an export does not give way to %s, which changes nothing and says why', (_, takeOver) => {
  viewerStore.setState({ viewer: {} as ModelViewer });
  // From the finish a tour would jump back to the start, so one that began in spite of the export
  // would show in the time.
  project().setTime(playbackSpan()!.finish);
  // Null in place of a stop function means that this holder cannot be interrupted; the others have
  // to wait until it calls the returned end.
  const end = driveView(null);
  const look = () => [teardownStore.getState(), project().time, project().playing, recorderStore.getState().recording];
  const before = look();
  takeOver();
  expect(look()).toEqual(before);
  expect(project().status).toContain('The 3D view is busy with an export.');
  end();
  startTour();
  expect(project().playing).toBe(true);
});

test('the guide flies to the work under way at once and every seven seconds, and turns in between', () => {
  const flights: (string[] | null)[] = [];
  let turned = 0;
  // Only the three methods that the guide needs. A box around a single point counts as filled, a
  // new one without points as empty.
  const lead = tourGuide({
    // The crane is not in the model.
    boxOf: (ids) => (ids?.size ? new Box3(new Vector3(), new Vector3()) : new Box3()),
    flyTo: (ids) => flights.push(ids && [...ids]),
    orbit: (angle) => {
      turned += angle;
    },
  });
  const { activities } = project().schedule!;
  project().setTime(activities.find(({ code }) => code === 'SW-110')!.start!);
  lead(0);
  // Nothing is under way at this time, yet the guide must not react before its seven seconds are
  // over.
  project().setTime(0);
  for (let second = 0; second < 7; second++) lead(1000);
  expect(flights).toHaveLength(1);
  expect(flights[0]).toHaveLength(12);
  // A step of 1000 ms turns the view no further than one of 100 ms would: 0.1 * 0.12 = 0.012 each,
  // 0.084 after seven.
  expect(turned).toBeCloseTo(7 * 0.1 * 0.12);
  // The first frame after the full seven seconds brings the next flight, now to the whole model,
  // as there is no work to frame.
  lead(16);
  expect(flights[1]).toBe(null);
});
