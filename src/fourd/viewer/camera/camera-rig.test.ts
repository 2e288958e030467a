/*
 * Checks where the camera rig puts its camera by flights, fits, moves by hand and changes of the
 * view's shape, and what is then in the picture. The clock is held at 0, so flights and slides
 * begin at 0 and the tests move them on by passing later times to `step`. Each test gets a new rig
 * with `house` as the whole model and the camera at `level`. Most expectations are either a pose
 * worked out by hand, or corners of boxes projected through the camera that would draw them.
 */
import { Box3, Ray, Vector3 } from 'three';
import { beforeEach, expect, test, vi } from 'vitest';
import type { CameraPose, Point3 } from '../../../core/model/records';
import { rounded } from '../scene.fixture';
import { CameraRig } from './camera-rig';
import { outlineOf } from './outline';

const box = (centre: Point3, size: Point3) =>
  new Box3().setFromCenterAndSize(new Vector3(...centre), new Vector3(...size));
/**
 * The first box is the model, the others are what travels about it. It gives a function because
 * the rig asks for its subject anew whenever it has to frame it again.
 */
const outline =
  (...boxes: Box3[]) =>
  () =>
    outlineOf([boxes[0]], boxes.slice(1));
/** Its diagonal is 100. */
const house = box([10, 0, 0], [48, 60, 64]);
const level: CameraPose = { pos: [0, 0, 10], target: [0, 0, 0], fov: 45 };
/**
 * It differs from `level` by 100 in x and by 20 degrees, so the share of a flight that is done can
 * be read off a pose.
 */
const east: CameraPose = { pos: [100, 0, 10], target: [100, 0, 0], fov: 65 };

let rig: CameraRig;
beforeEach(() => {
  vi.spyOn(performance, 'now').mockReturnValue(0);
  // Without a canvas there are no pointer events. The tests play the hand by calling the controls
  // themselves.
  rig = new CameraRig(null, () => {});
  rig.whole = outline(house);
  rig.setPose(level);
});

/** Where the camera has the corners of a box: across, up and away, each from -1 to 1 if it is in the picture. */
function cornersSeen(seen: Box3, reach = seen, pictureAspect: number | null = null): Vector3[] {
  const camera = pictureAspect === null ? rig.prepare(reach) : rig.pictureCamera(reach, pictureAspect);
  const { min, max } = seen;
  // x changes slowest and z fastest, so corner 0 has all the minima and corner 7 all the maxima.
  // Tests below rely on that.
  const corners = [min.x, max.x].flatMap((x) =>
    [min.y, max.y].flatMap((y) => [min.z, max.z].map((z) => new Vector3(x, y, z))),
  );
  return corners.map((corner) => corner.project(camera));
}

/**
 * The depth is checked along with the two sides, so a box cut by the near or far plane counts as
 * not seen.
 */
const sees = (seen: Box3, reach = seen, pictureAspect: number | null = null) =>
  cornersSeen(seen, reach, pictureAspect).every((corner) => [...corner].every((value) => Math.abs(value) <= 1));

// Distances are in diagonals: the top view stands 1.25 × 100 = 125 above the centre. The small
// element has a diagonal of 1.73 but is taken to have 0.22 × 100 = 22, so the camera stays 1.5 ×
// 22 = 33 away, which along [0, 3, 4] is [0, 19.8, 26.4]. The direction from below is lifted to
// one from above.
test.each<[string, () => void, number, Point3]>([
  ['the top view', () => rig.viewFrom('top'), 700, [10, 125, 0.012]],
  ['the left view', () => rig.viewFrom('left'), 700, [-115, 0.012, 0]],
  ['the whole model', () => rig.zoomAll(), 600, [10, 0, 130]],
  ['an element, from above', () => rig.flyTo(rig.whole, 900, [0, -1, 0], 2), 900, [10, 200, 0]],
  ['a small element', () => rig.flyTo(outline(box([10, 0, 0], [1, 1, 1])), 50, [0, 3, 4], 1.5), 50, [10, 19.8, 26.4]],
])('a flight to %s', (_, start, ms, pos) => {
  start();
  rig.step(ms - 1);
  expect(rig.flying).toBe(true);
  rig.step(ms);
  expect(rig.flying).toBe(false);
  expect(rig.getPose()).toEqual({ pos: pos.map((value) => expect.closeTo(value)), target: [10, 0, 0], fov: 45 });
});

test('a flight eases, and is not disturbed by an orbit', () => {
  rig.setPose(east, 1000);
  rig.step(250);
  rig.orbit(1);
  // A quarter of the time has brought it 0.0625 of the way: 6.25 of 100 in x, and 1.25 of 20
  // degrees. The orbit was ignored, as it is during any flight.
  expect(rig.getPose()).toEqual({ pos: [6.25, 0, 10], target: [6.25, 0, 0], fov: 46.25 });
  rig.step(5000);
  rig.orbit(Math.PI / 2);
  expect(rounded(rig.getPose().pos)).toEqual([110, 0, 0]);
});

test.each([
  ['a fit', () => rig.fit(rig.whole)],
  ['a pose', () => rig.setPose(level)],
  ['the hand', () => rig.controls.rotateLeft(0.01)],
])('%s ends a flight', (_, interrupt) => {
  rig.setPose(east, 1000);
  rig.step(100);
  interrupt();
  rig.step(1000);
  // An undisturbed flight would have its target at x = 100 by now. The limit is 11 because the fit
  // looks at the centre of the house, at x = 10.
  expect(rig.getPose().target[0]).toBeLessThan(11);
});

test('a glide goes all the way of the hand and comes to rest, but does not move a pose that was set meanwhile', () => {
  rig.controls.rotateLeft(Math.PI / 2);
  for (let now = 16; now < 1000; now += 16) rig.step(now);
  expect(rig.getPose().pos[0]).toBeCloseTo(-10, 8);
  expect(rig.getPose().pos[2]).toBeCloseTo(0, 8);
  // Leaves a turn half done. Setting the pose has to use up the rest of it first, or the next
  // update of the controls would turn the new pose.
  rig.controls.rotateLeft(1);
  rig.setPose(level);
  rig.step(1100);
  rig.controls.update();
  expect(rounded(rig.getPose().pos)).toEqual(level.pos);
});

test('a fit shows all of its box, also in an upright view, and nothing changes for an empty one', () => {
  rig.fit(outline(new Box3()));
  expect(rig.getPose()).toEqual(level);
  rig.fit(rig.whole);
  // The camera is 1.45 diagonals, or 145, from the centre [10, 0, 0].
  expect(rounded(rig.getPose().pos)).toEqual([95.368, 64.026, 98.173]);
  expect([rig.camera.near, rig.camera.far]).toEqual([0.1, 2000]);
  for (const aspect of [2, 1, 0.4]) {
    rig.setAspect(aspect);
    rig.fit(rig.whole);
    expect(sees(house)).toBe(true);
  }
});

test('the model stays whole and as large when the view changes its shape, also after a move by hand and in flight', () => {
  const distanceAt = (aspect: number) => {
    rig.setAspect(aspect);
    return rig.controls.getDistance();
  };
  // Each of these makes the rig forget what it has framed. From then on it can keep the size only
  // by scaling the distance of the pose that it has.
  for (const move of [() => rig.controls.rotateLeft(0.1), () => rig.orbit(0.1), () => rig.setPose(rig.getPose())]) {
    rig.setAspect(0.4);
    rig.fit(rig.whole);
    expect(distanceAt(2)).toBeCloseTo(145);
    move();
    expect([distanceAt(0.4) > 200, sees(house)]).toEqual([true, true]);
    expect(distanceAt(2)).toBeCloseTo(145);
  }
  rig.zoomAll();
  rig.step(300);
  // The flight is replaced by one to a pose for the narrow view. As the clock still says 0, that
  // one also lands at 600.
  distanceAt(0.3);
  rig.step(600);
  expect([rig.flying, sees(house)]).toEqual([false, true]);
  // This pose is inside the house, and a camera so close is not moved when the view changes its
  // shape.
  rig.setPose(level);
  expect(distanceAt(2)).toBeCloseTo(10);
});

test('what travels beyond the model is seen too, and moves the camera no further than that takes', () => {
  const crane = box([-40, 10, 60], [10, 40, 10]);
  for (const aspect of [0.5, 1, 2.5]) {
    rig.setAspect(aspect);
    rig.fit(outline(house, crane));
    expect(sees(house) && sees(crane)).toBe(true);
  }
  // This box lies within the house, so it must not shift the centre.
  rig.fit(outline(house, box([20, 0, 0], [1, 1, 1])));
  expect(rig.getPose().target).toEqual([10, 0, 0]);
});

test('in a covered view the model glides to where it is largest beside what covers it, and back', () => {
  rig.setAspect(0.8);
  rig.fit(rig.whole);
  const start = rig.getPose();
  const below = { left: 0, top: 0.2, width: 1, height: 0.8 };
  // The free part begins a fifth down the view, at y = 1 - 2 × 0.2 = 0.6. The cover takes the
  // lowest 0.6 of the height, up to y = -1 + 2 × 0.6 = 0.2, and here the right half, so a corner
  // has to be left of the middle or above the cover.
  const isFree = () =>
    cornersSeen(house).every(({ x, y }) => Math.abs(x) < 1 && y > -1 && y < 0.6 && (x < 0 || y > 0.2));
  // First the right half is covered, then the full width, which leaves only the strip between the
  // cover and the top.
  const distances = [0.5, 1].map((width) => {
    rig.setFreeParts([{ ...below, covered: { width, height: 0.6 } }], 700);
    rig.step(700);
    return rig.controls.getDistance();
  });
  expect(isFree()).toBe(true);
  rig.setFreeParts([{ ...below, covered: { width: 0.5, height: 0.6 } }], 0);
  expect(isFree()).toBe(true);
  // More than in the strip above the corner.
  expect(distances[0]).toBeLessThan(0.7 * distances[1]);
  rig.setFreeParts(null, 700);
  rig.step(700);
  expect(rounded(rig.getPose().pos)).toEqual(rounded(start.pos));
  expect(cornersSeen(house)[0].x).toBeCloseTo(-cornersSeen(house)[7].x, 0);
  // So does a film whose pictures are made while a panel opens.
  rig.setFreeParts([{ ...below, covered: { width: 0.5, height: 0.6 } }], 700);
  // A pose set without a duration also ends the slide at once. Otherwise the pose would be read
  // for a room that is still on its way.
  rig.setPose(start);
  expect(rounded(rig.getPose().pos)).toEqual(rounded(start.pos));
});

test.each([
  [0.5, 16 / 9],
  [0.5, 0.5],
  [2, 16 / 9],
])('what fills a view of %d fills a picture of %d, whatever covers the view', (aspect, pictureAspect) => {
  rig.setAspect(aspect);
  const disc = box([0, 0, 0], [10, 10, 0]);
  rig.whole = outline(disc);
  // The narrower side of the view is the one that the square disc fills most.
  const side = aspect < 1 ? 'x' : 'y';
  rig.setPose(level);
  const inView = cornersSeen(disc)[7][side];
  rig.setFreeParts([{ left: 0, top: 0, width: 1, height: 1, covered: { width: 0.5, height: 0.7 } }], 0);
  const inPicture = cornersSeen(disc, disc, pictureAspect)[7];
  expect(Math.max(inPicture.x, inPicture.y)).toBeCloseTo(inView);
});

test.each<[string, Point3]>([
  ['tower', [10, 100, 10]],
  ['slab', [60, 1, 100]],
])('a %s fills a wide picture as it fills an upright view, and is whole in a film whose camera moves', (_, size) => {
  const model = box([0, 0, 0], size);
  // How far the corners reach from the middle of the picture, where 1 is its edge.
  const filled = (corners: Vector3[]) => Math.max(...corners.flatMap(({ x, y }) => [Math.abs(x), Math.abs(y)]));
  rig.setAspect(0.5);
  rig.whole = outline(model);
  rig.fit(rig.whole);
  const inView = filled(cornersSeen(model));
  expect(filled(cornersSeen(model, model, 16 / 9))).toBeCloseTo(inView);
  // For a moving camera the lens may take in more than is needed to fill the picture alike, so the
  // model may come out smaller than in the view but not larger.
  const film = rig.pictureCamera(model, 16 / 9, true);
  expect(filled(rig.whole().corners.map((corner) => corner.clone().project(film)))).toBeLessThanOrEqual(inView + 1e-9);
});

test('the camera sees the whole site after a fit on a bolt, and a bolt after a fit on the site', () => {
  const road = box([0, 0, 0], [12_000, 40, 300]);
  const bolt = box([0, 0, 0], [0.1, 0.1, 0.1]);
  rig.setAspect(2);
  rig.fit(outline(bolt));
  // The whole model changes without a new fit, so the near and far planes still come from the
  // bolt. They have to be widened when the camera is prepared.
  rig.whole = outline(road);
  rig.zoomAll();
  rig.step(600);
  expect(sees(road)).toBe(true);
  // A depth buffer of 24 bits then still tells the layers of the road apart.
  expect(rig.camera.position.lengthSq() / rig.camera.near / 2 ** 24).toBeLessThan(0.01);
  rig.fit(outline(road));
  // Now the range comes from the road while the camera is 1 away from the bolt, which the near
  // plane must not cut off.
  rig.setPose({ ...level, pos: [0, 0, 1] });
  expect(sees(bolt, road)).toBe(true);
});

test('the wheel measures its steps by what it points at, and passes through what it has reached', () => {
  const wallAt = (z: number) => (ray: Ray) => (ray.origin.z > z ? ray.origin.z - z : null);
  const ahead = new Ray(new Vector3(0, 0, 10), new Vector3(0, 0, -1));
  // The ray starts 0.5 ahead of the camera, at z = 9.5, and so is already behind the wall at 9.9.
  // Nothing is hit, and the target stays 10 away.
  rig.aimWheel(ahead, wallAt(9.9));
  expect(rounded(rig.getPose().target)).toEqual([0, 0, 0]);
  // From z = 9.5 the wall is 509.5 away. With the 0.5 added back, the target is 510 from the
  // camera, on the wall.
  rig.aimWheel(ahead, wallAt(-500));
  expect(rounded(rig.getPose().target)).toEqual([0, 0, -500]);
});
