import { beforeEach, expect, test } from 'vitest';
import { loadSample } from '../../commands/files/samples';
import { splitEvenly } from '../../core/model/segments';
import { projectStore } from '../../state/project-store';
import { demoObjects } from '../viewer/demo-objects';
import { type FedViewer, viewerFeed } from './viewer-feed';

const project = projectStore.getState;

/** Makes a change and tells what the viewer is asked to do for it. */
let callsFor: (change: () => void) => string[];

beforeEach(() => {
  projectStore.setState(projectStore.getInitialState());
  let calls: string[] = [];
  const viewer: FedViewer = {
    setTheme: (theme) => calls.push(theme),
    setObjects: (_objects, segments, fit) => calls.push(`model with ${segments?.length} parts${fit ? ', fitted' : ''}`),
    applyFrame: (states) => calls.push(states.size > 0 ? 'states' : 'no states'),
    setSelection: (ids) => calls.push(`${ids.size} selected`),
    setPathOverlay: (paths, draft) => calls.push(`${paths.length} paths, ${draft?.length} points`),
  };
  const feed = viewerFeed(viewer, demoObjects);
  callsFor = (change) => {
    calls = [];
    change();
    feed(project(), 'dark');
    return calls;
  };
  callsFor(() => loadSample('rc'));
});

test('the viewer is given only what has changed', () => {
  expect(callsFor(() => project().setStatus('Saved.'))).toEqual([]);
  expect(callsFor(() => project().setProfiles(project().profiles.map((one) => ({ ...one, name: 'x' }))))).toEqual([]);
  expect(callsFor(() => project().setTime(0))).toEqual(['states']);
  expect(callsFor(() => project().selectElements(new Set(['a'])))).toEqual(['1 selected']);
  const [{ id }] = project().schedule!.activities;
  expect(callsFor(() => project().updateActivity(id, { name: 'Begin' }))).toEqual([]);
  expect(callsFor(() => project().updateActivity(id, { baselineFinish: 0 }))).toEqual(['states']);
  expect(callsFor(() => project().setSchedule(null))).toEqual(['no states']);
});

test('after a split, states and selection are given again, and only the first one moves the camera', () => {
  const [{ id }] = project().elements;
  const split = (parts: number) => callsFor(() => project().setSegments(splitEvenly(id, 'x', parts)));
  expect(split(2)).toEqual(['model with 2 parts, fitted', 'states', '0 selected']);
  expect(split(3)).toEqual(['model with 3 parts', 'states', '0 selected']);
  expect(split(3)).toEqual(['states']);
  expect(callsFor(() => loadSample('gis'))).toContain('model with 0 parts, fitted');
});

test('paths that are switched off show while one is being drawn', () => {
  expect(callsFor(() => project().setSim({ showPaths: false }))).toContain('0 paths, 0 points');
  expect(callsFor(() => project().setPathDraft([[1, 0, 1]]))).toEqual(['1 paths, 1 points']);
});
