/*
 * Checks the model's rules for time and space: how far an activity has come on a date, how
 * elements split into parts and grow, and how an animation's keys give dates, cameras, views and
 * frames. Each test feeds small literal data to the functions and compares plain results, so no
 * scene is needed. Places along an element are fractions from 0 to 1, film times are seconds. The
 * tests share no state and can run in any order.
 */
import { expect, test } from 'vitest';
import { at, exampleProject } from '../schedule/example-project.fixture';
import { scheduleSpan } from '../schedule/span';
import {
  animationDateAt,
  animationViewAt,
  cameraAt,
  frameTimes,
  moveOnly,
  newAnimation,
  putKey,
  withDuration,
} from './animation';
import { activityPhaseAt, activityStatusAt } from './playback/phases';
import type { Animation, CameraKey, ModelElement, ViewKey, ViewSettings } from './records';
import {
  applyGrowthClip,
  applySegments,
  clipBoxKey,
  isClipEmpty,
  segmentClipBox,
  splitAt,
  splitEvenly,
  splitGrid,
} from './segments';

test('an activity is under way from its start up to its finish', () => {
  // The activity lasts four days, so one day in gives a progress of 0.25. The finish itself
  // already counts as after.
  const dates = { start: at('2026-03-09'), finish: at('2026-03-13'), baselineFinish: at('2026-03-10') };
  const [activity] = exampleProject({ A: dates }).activities;
  const phase = (date: string) => activityPhaseAt(activity, at(date));
  expect(phase('2026-03-08')).toEqual({ phase: 'before', progress: 0 });
  expect(phase('2026-03-09')).toEqual({ phase: 'active', progress: 0 });
  expect(phase('2026-03-10')).toEqual({ phase: 'active', progress: 0.25 });
  expect(phase('2026-03-13')).toEqual({ phase: 'after', progress: 1 });
  // The baseline finish is 10 March: on that day the activity is still in progress, and a day
  // later it is late. Once finished it is complete, although it finished after its baseline.
  const statuses = ['2026-03-08', '2026-03-10', '2026-03-11', '2026-03-13'].map((date) =>
    activityStatusAt(activity, at(date)),
  );
  expect(statuses).toEqual(['not-started', 'in-progress', 'late', 'complete']);
  // Without dates there is nothing to span, which gives null and not an empty range.
  expect(scheduleSpan(exampleProject({ A: {} }))).toBeNull();
});

test('elements split into parts that carry their names', () => {
  // Only 0.5 divides the element here. 0.5004 lies too close to it to make a part of its own, and
  // 1 is the end already. The bounds are part of the id, so another cut gives other ids.
  expect(splitAt('e', 'x', [0.5, 0.5004, 1]).map(({ id, from, to }) => [id, from, to])).toEqual([
    ['e#x@0-0.5', 0, 0.5],
    ['e#x@0.5-1', 0.5, 1],
  ]);
  // The count is held between 2 and 50.
  expect([splitEvenly('e', 'y', 1).length, splitEvenly('e', 'y', 80).length]).toEqual([2, 50]);

  const slab: ModelElement = { id: 'e', expressId: 1, ifcType: 'IfcSlab', name: 'Slab', properties: { Tag: '7' } };
  // The second group names both the part and its whole, yet must appear only once in the part's
  // Group property.
  const [first] = applySegments([slab], splitEvenly('e', 'x', 2, 'Pour'), [
    { id: 'g', name: 'Zone A', color: '', elementIds: ['e#x1of2'] },
    { id: 'h', name: 'Week 2', color: '', elementIds: ['e#x1of2', 'e'] },
  ]);
  expect(first.name).toBe('Slab – Pour 1');
  expect(first.properties).toEqual({ Tag: '7', Segment: 'Pour 1', ParentGlobalId: 'e', Group: 'Zone A, Week 2' });
});

test('a grid is listed by layer, row and column, and names only what it divides', () => {
  // Columns run fastest, then rows. The single layer is left out of the names, but not out of the
  // ids.
  expect(splitGrid('e', 2, 2, 1, 'Bay').map(({ id, name }) => [id, name])).toEqual([
    ['e#g1.1.1of2x2x1', 'Bay col 1 · row 1'],
    ['e#g2.1.1of2x2x1', 'Bay col 2 · row 1'],
    ['e#g1.2.1of2x2x1', 'Bay col 1 · row 2'],
    ['e#g2.2.1of2x2x1', 'Bay col 2 · row 2'],
  ]);
  // Odd counts are brought into range: 0 becomes 1 column, 3.6 becomes 4 rows and 99 becomes 20
  // layers, so 1 × 4 × 20 = 80 cells.
  const cells = splitGrid('e', 0, 3.6, 99);
  expect(cells).toHaveLength(80);
  // With four cells to a layer, place 5 is the second row of the second layer.
  expect(cells[5]).toMatchObject({ name: 'Part row 2 · layer 2', axis: 'x', from: 0, to: 1 });
  // Layers go up along y and rows along z: the second of 20 is 0.05 to 0.1, the second of 4 is
  // 0.25 to 0.5.
  expect(segmentClipBox(cells[5])).toEqual({ x: [0, 1], y: [0.05, 0.1], z: [0.25, 0.5] });
});

test('growth narrows the part of an element that shows', () => {
  const part = segmentClipBox({ id: 's', parentId: 'e', name: '', axis: 'y', from: 0.2, to: 0.6 });
  // Growth is a fraction of the part, not of the whole element: half of 0.2 to 0.6 ends at 0.2 +
  // 0.5 × 0.4 = 0.4.
  const grown = applyGrowthClip(part, { axis: 'y', lo: 0, hi: 0.5 });
  expect(clipBoxKey(grown)).toBe('y0.2-0.4');
  expect(isClipEmpty(grown)).toBe(false);
  expect(isClipEmpty(applyGrowthClip(part, { axis: 'y', lo: 0, hi: 0 }))).toBe(true);
});

test('an animation holds its ends and passes through its keys', () => {
  const pose = (x: number) => ({
    pos: [x, 0, 0] as [number, number, number],
    target: [0, 0, 0] as [number, number, number],
    fov: 50,
  });
  const view: ViewSettings = { cuts: [], box: null, colorMode: 'profile', dateSource: 'current' };
  const { time } = newAnimation('a', 'A', { start: 1000, finish: 9000 }, pose(0), view, 10);
  // The first and the last second of this film stand still on the start and the finish. Between
  // them the date runs evenly, so the middle shows 5000.
  expect([0, 1, 5, 9, 10].map((t) => animationDateAt(time, t))).toEqual([1000, 1000, 5000, 9000, 9000]);

  const keys: CameraKey[] = [0, 2, 4].map((t) => ({ t, camera: pose(t * t), interp: 'smooth' }));
  // A smooth path still meets each key exactly, and after the last key the camera stays there.
  expect([0, 2, 4, 9].map((t) => cameraAt(keys, t)?.pos[0])).toEqual([0, 4, 16, 16]);
  // A key put 0.01 s from another replaces it, while one 0.03 s away is added beside it.
  expect(putKey(keys, { ...keys[0], t: 2.01 }).map(({ t }) => t)).toEqual([0, 2.01, 4]);
  expect(putKey(keys, { ...keys[0], t: 2.03 })).toHaveLength(4);
});

test.each([
  ['smooth', 1.25, 10.25],
  ['linear', 2, 10],
  ['step', 0, 4],
] as const)('between its keys a camera moves by the way of the first (%s)', (interp, first, second) => {
  const keys = [0, 4, 16].map(
    (x, i): CameraKey => ({ t: i, camera: { pos: [x, 0, 0], target: [0, 0, 0], fov: 50 }, interp }),
  );
  // The smooth values fit a cubic whose slope at a key is half the difference of its neighbours,
  // an end key standing in for the neighbour it lacks. The slopes are then 2, 8 and 6, which gives
  // 2 + (2 - 8) / 8 = 1.25 and 10 + (8 - 6) / 8 = 10.25.
  expect([0.5, 1.5].map((t) => cameraAt(keys, t)?.pos[0])).toEqual([first, second]);
});

test('a view switches at its key, and shows before the first one', () => {
  // The legend is on only in the second view, which tells the two apart.
  const keys = [1, 3].map((t): ViewKey => ({ t, view: { cuts: [], box: null, legend: t === 3 } }));
  expect([0, 1, 2.99, 3, 9].map((t) => animationViewAt(keys, t)?.legend)).toEqual([false, false, false, true, true]);
  expect(animationViewAt([], 1)).toBe(null);
});

test.each([
  [10.03, 252, 10.03],
  [10.01, 251, 10],
])('a film of %s s at 25 frames per second has %i, and the last lies at %s s', (duration, count, last) => {
  // Both films have 251 frames from 0 to 10 s. The 0.03 s left over in the first are three
  // quarters of a frame and earn one more at the very end; the 0.01 s in the second are dropped.
  const times = frameTimes(duration, 25);
  expect([times.length, times.at(-1)]).toEqual([count, last]);
});

test('a moved key takes no other along, and in a longer film the keys keep their places', () => {
  const animation: Animation = { id: 'a', name: 'A', duration: 30, camera: [], time: [], view: [] };
  // Each date is the key's first place in the list, so it shows which key went where, even for the
  // two that share 10 s.
  animation.time = [0, 10, 10, 28].map((t, date) => ({ t, date }));
  const places = ({ time }: Pick<Animation, 'time'>) => time.map(({ t, date }) => [t, date]);
  const movedTo = (t: number) => places({ time: moveOnly(animation.time, animation.time[1], t, 30).keys });
  // A time before the film is held at 0, where the moved key comes after the one already there.
  expect(movedTo(-5).slice(0, 3)).toEqual([
    [0, 0],
    [0, 1],
    [10, 2],
  ]);
  // A time past the end is held at the duration, 30. The other key at 10 s stays.
  expect(movedTo(99).slice(1)).toEqual([
    [10, 2],
    [28, 3],
    [30, 1],
  ]);
  // Twice the duration doubles each time, so 28 of 30 becomes 56 of 60.
  expect(places(withDuration(animation, 60))).toEqual([
    [0, 0],
    [20, 1],
    [20, 2],
    [56, 3],
  ]);
});
