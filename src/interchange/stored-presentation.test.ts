/*
 * Opens small project files through parseProjectFile and compares the presentation that comes out,
 * once with sound data that must pass unchanged and once with damaged data that must be cut down
 * or filled up. Both tests share one camera and one view, so an expected value can be the input
 * itself.
 */
import { expect, test } from 'vitest';
import { newAnimation } from '../core/model/animation';
import type { Viewpoint, ViewSettings } from '../core/model/records';
import { parseProjectFile } from './project-file';

/**
 * Goes through JSON text, as a stored file does, with nothing in the project but its format and
 * the presentation.
 */
const opened = (presentation: unknown) =>
  parseProjectFile(JSON.stringify({ format: 'vantrel-project', presentation })).presentation;

const camera = { pos: [10.5, 20, -3], target: [0, 1, 0], fov: 35 } satisfies Viewpoint['camera'];
/**
 * The box has min 0.4 above max 0.2 on the second axis and still has to come back as it is: the
 * numbers are checked one by one, not against each other.
 */
const view: ViewSettings = {
  cuts: [{ id: 'cut1', axis: 'y', pos: 0.6, flip: true, on: false }],
  box: { on: true, min: [0, 0.4, 0], max: [1, 0.2, 1] },
  legend: true,
  colorMode: 'status',
  dateSource: 'baseline',
};
const viewpoint: Viewpoint = {
  id: 'vp1',
  name: 'North',
  time: null,
  camera,
  view,
  createdAt: '2026-03-09T08:00:00.000Z',
};

test('sound viewpoints and animations come back as they were saved', () => {
  const animation = newAnimation('anim1', 'Tour', { start: 0, finish: 86_400_000 }, camera, view);
  const presentation = {
    viewpoints: [viewpoint, { ...viewpoint, id: 'vp2', time: 1_773_043_200_000.5, view: { cuts: [], box: null } }],
    animations: [animation, { ...animation, id: 'anim2', camera: [], view: [] }],
  };
  expect(opened(presentation)).toEqual(presentation);
});

test('of damaged ones, what can be shown is kept', () => {
  const nowhere = { cuts: [], box: null };
  // In 'bare' the time 9e15 lies beyond any date and becomes null. In 'a' the key at 40 moves to
  // the duration of 10. In 'b' the duration comes from the latest key, 60, though it stands first,
  // and the keys keep their order. 'c' has no keys and gets 30.
  expect(
    opened({
      viewpoints: [
        null,
        { id: 'lost', name: 'No camera', time: 5 },
        { id: 'far', camera: { ...camera, target: [0, null, 0] } },
        { id: 'bare', camera: { pos: camera.pos, target: camera.target, fov: 'wide' }, time: 9e15, view: 5 },
        {
          ...viewpoint,
          view: { cuts: [{ id: 'x', axis: 'w' }, ...view.cuts, ...view.cuts], box: {}, colorMode: 'red' },
        },
        { ...viewpoint, name: 'Same id' },
      ],
      animations: [
        { name: 'No id' },
        {
          id: 'a',
          duration: 10,
          camera: [{ t: 40, camera }, { t: 'soon', camera }, { t: 1 }],
          time: [{ t: 2, date: '1' }],
        },
        {
          id: 'b',
          duration: null,
          time: [
            { t: 60, date: 5 },
            { t: 3, date: 4 },
          ],
          view: [{ t: 0, view: {} }, { t: 1 }],
        },
        { id: 'c', camera: 'none' },
      ],
    }),
  ).toEqual({
    viewpoints: [
      { id: 'bare', name: 'Viewpoint', time: null, camera: { ...camera, fov: 45 }, view: nowhere, createdAt: '' },
      { ...viewpoint, view: { cuts: view.cuts, box: { on: false, min: [0, 0, 0], max: [1, 1, 1] } } },
    ],
    animations: [
      { id: 'a', name: 'Animation', duration: 10, camera: [{ t: 10, camera, interp: 'smooth' }], time: [], view: [] },
      {
        id: 'b',
        name: 'Animation',
        duration: 60,
        camera: [],
        time: [
          { t: 60, date: 5 },
          { t: 3, date: 4 },
        ],
        view: [{ t: 0, view: nowhere }],
      },
      { id: 'c', name: 'Animation', duration: 30, camera: [], time: [], view: [] },
    ],
  });
  expect(opened('none')).toEqual({ viewpoints: [], animations: [] });
});
