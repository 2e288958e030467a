/*
 * Tests key dragging, typed lengths and the preview through the real stores, without rendering a
 * component. Each test starts from a fresh project that holds one 30 s film, acts through the
 * functions the editor itself uses, and then reads the stores.
 */
import { beforeEach, expect, test } from 'vitest';
import { newAnimation } from '../../core/model/animation';
import { type Animation, defaultSimSettings, emptyPresentation, type Viewpoint } from '../../core/model/records';
import { exampleProject } from '../../core/schedule/example-project.fixture';
import { freshProject, projectStore } from '../../state/project-store';
import { setLength } from './edit-animation';
import { keyMover, selectKey } from './edit-keyframes';
import { editorStore, showAt } from './editor-store';
import { advancePreview, startPreview } from './preview';

const pose = { pos: [1, 2, 3], target: [0, 0, 0], fov: 50 } satisfies Animation['camera'][0]['camera'];
const view = { cuts: [], box: null, ...defaultSimSettings };
const film = newAnimation('film', 'Film', { start: 1000, finish: 5000 }, pose, view);

const presented = () => projectStore.getState().presentation;
const dateKeys = () => presented().animations[0].time.map(({ t }) => t);

beforeEach(() => {
  projectStore.setState({
    ...freshProject(exampleProject({ A: {} })),
    presentation: { ...emptyPresentation, animations: [film] },
  });
});

test('a drag changes its keys alone, whatever else is changed meanwhile, and nothing in another project', () => {
  const move = keyMover('time', film.time[1]);
  // This passes the key at 28 s. The mover starts again from the keys it was made with, so that
  // key is back after `move(5)`.
  move(29);
  const viewpoints = [{ id: 'saved meanwhile' } as Viewpoint];
  projectStore.getState().setPresentation({ viewpoints, animations: [{ ...presented().animations[0], name: 'New' }] });
  move(5);
  expect(presented()).toMatchObject({ viewpoints, animations: [{ name: 'New' }] });
  expect(dateKeys()).toEqual([0, 5, 28, 30]);
  // No animation has the film's id now, so the next move returns early.
  projectStore.setState({ presentation: emptyPresentation });
  move(10);
  expect(presented()).toEqual(emptyPresentation);
});

test('a length that is typed digit by digit leaves every key in its place', () => {
  selectKey('time', film.time[2]);
  // 1 is raised to the least length, 1000 cut to the most, and 0 counts as nothing typed, which
  // gives the 30 s of `film`.
  for (const [typed, stored] of [
    [1, 2],
    [1000, 600],
    [0, 30],
    [60, 60],
  ]) {
    setLength(film, typed);
    expect(presented().animations[0].duration).toBe(stored);
  }
  expect(dateKeys()).toEqual([0, 4, 56, 60]);
  // Head and selection are stretched step by step from 28 s: about 1.87, 560, 28, then 56.
  expect(editorStore.getState()).toMatchObject({ head: 56, selected: { channel: 'time', t: expect.closeTo(56, 9) } });
});

test('a preview plays by the clock to the end, and another project ends it', () => {
  const { setPlaying } = projectStore.getState();
  setPlaying(true);
  showAt(14);
  startPreview();
  // One second on from 14 s is 15 s, the middle of the film, and so the middle of 1000 to 5000.
  advancePreview(1000);
  expect(projectStore.getState()).toMatchObject({ playing: false, time: 3000 });
  advancePreview(60_000);
  expect(editorStore.getState()).toMatchObject({ head: 30, isPreviewing: false });
  // Started at the end, a preview begins again from 0.
  startPreview();
  expect(editorStore.getState()).toMatchObject({ head: 0, isPreviewing: true });
  projectStore.setState(freshProject(null));
  projectStore.setState(freshProject(exampleProject({ B: {} })));
  expect(editorStore.getState()).toEqual(editorStore.getInitialState());
});
