import { Box3, Vector3 } from 'three';
import { beforeEach, expect, test } from 'vitest';
import { loadSample } from '../../commands/files/samples';
import { applySegments, splitEvenly } from '../../core/model/segments';
import { projectStore } from '../../state/project-store';
import { demoObjects } from '../viewer/demo-objects';
import { type Teardown, teardownStore } from './teardown-store';
import { type FedViewer, viewerFeed } from './viewer-feed';

const project = projectStore.getState;

/** Makes a change and tells what the viewer is asked to do for it. */
let callsFor: (change: () => void) => string[];

beforeEach(() => {
  projectStore.setState(projectStore.getInitialState());
  teardownStore.setState(teardownStore.getInitialState());
  // The viewer's methods push to this variable and not to one fixed array, so a new array in
  // `callsFor` drops the phrases of the step before.
  let calls: string[] = [];
  const viewer: FedViewer = {
    setTheme: (theme) => calls.push(theme),
    setObjects: (_objects, segments, fit) => calls.push(`model with ${segments?.length} parts${fit ? ', fitted' : ''}`),
    applyFrame: (states) => calls.push(states.size > 0 ? 'states' : 'no states'),
    setSelection: (ids) => calls.push(`${ids.size} selected`),
    setPathOverlay: (paths, draft) => calls.push(`${paths.length} paths, ${draft?.length} points`),
    // Records nothing, so the expected lists say nothing about travels.
    setTravels: () => {},
    setSections: (planes, box) => calls.push(`${planes.length} planes${box ? ' and a box' : ''}`),
    setCut: (cut) => calls.push(cut ? `cut across ${cut.axis}` : 'no cut'),
    setFocus: (ids) => calls.push(ids ? 'focus' : 'no focus'),
    setExplode: (amount, mode) => calls.push(`pulled apart by ${amount}, ${mode}`),
    boxOf: () => new Box3(new Vector3(), new Vector3()),
  };
  const feed = viewerFeed(viewer, demoObjects);
  callsFor = (change) => {
    calls = [];
    change();
    feed(project(), 'dark', teardownStore.getState());
    return calls;
  };
  // The first feeding hands over everything. It is done here so that the tests see only what
  // follows it.
  callsFor(() => loadSample('rc'));
});

test('the viewer is given only what has changed', () => {
  expect(callsFor(() => project().setStatus('Saved.'))).toEqual([]);
  expect(callsFor(() => project().setProfiles(project().profiles.map((one) => ({ ...one, name: 'x' }))))).toEqual([]);
  expect(callsFor(() => project().setTime(0))).toEqual(['states']);
  const [element] = project().elements;
  // No element has the id 'gone', and the viewer is told of one selected element, not two.
  expect(callsFor(() => project().selectElements(new Set([element.id, 'gone'])))).toEqual(['1 selected']);
  const [{ id }] = project().schedule!.activities;
  expect(callsFor(() => project().updateActivity(id, { name: 'Begin' }))).toEqual([]);
  // A baseline date can change how an activity looks, unlike the name above, so the states are
  // worked out again.
  expect(callsFor(() => project().updateActivity(id, { baselineFinish: 0 }))).toEqual(['states']);
  expect(callsFor(() => project().setSchedule(null))).toEqual(['no states']);
});

test('after a split, states and selection are given again, and only the first one moves the camera', () => {
  const [{ id }] = project().elements;
  const split = (parts: number) =>
    callsFor(() => {
      const segments = splitEvenly(id, 'x', parts);
      projectStore.setState(({ baseElements }) => ({ segments, elements: applySegments(baseElements, segments, []) }));
    });
  expect(split(2)).toEqual(['model with 2 parts, fitted', '0 selected', 'states']);
  expect(split(3)).toEqual(['model with 3 parts', '0 selected', 'states']);
  // The same segment ids come again, so the model stays and so does the selection. The elements
  // are a new array, though, which leads to a new sequence and thus to new states.
  expect(split(3)).toEqual(['states']);
  expect(callsFor(() => loadSample('gis'))).toContain('model with 0 parts, fitted');
});

test('paths that are switched off show while one is being drawn', () => {
  expect(callsFor(() => project().setSim({ showPaths: false }))).toContain('0 paths, 0 points');
  expect(callsFor(() => project().setPathDraft([[1, 0, 1]]))).toEqual(['1 paths, 1 points']);
});

test('the model is taken apart while the teardown panel is open, and put together when it closes', () => {
  const teardown = (change: Partial<Teardown>) => callsFor(() => teardownStore.setState(change));
  const [{ start }] = project().schedule!.activities;
  project().setTime(start!);
  // The panel is still closed, so its settings reach no viewer method. The one 'states' comes from
  // `setTime` above, which had not been fed yet.
  expect(teardown({ cut: { axis: 'y', pos: 0.5, flip: false }, explode: 0.4, focus: true })).toEqual(['states']);
  // The pull by 0 comes first because storeys are measured on the model put together. The next
  // step changes only the amount, so it needs no second measuring.
  expect(teardown({ isOpen: true })).toEqual([
    'cut across y',
    'focus',
    'pulled apart by 0, storeys',
    'pulled apart by 0.4, storeys',
  ]);
  expect(teardown({ explode: 0.5 })).toEqual(['pulled apart by 0.5, storeys']);
  expect(teardown({ isOpen: false })).toEqual(['no cut', 'no focus', 'pulled apart by 0, storeys']);
});
