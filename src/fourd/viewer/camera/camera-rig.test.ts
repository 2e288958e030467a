import { Box3, Ray, Vector3 } from 'three';
import { beforeEach, expect, test, vi } from 'vitest';
import type { CameraPose, Point3 } from '../../../core/model/records';
import { rounded } from '../scene.fixture';
import { CameraRig } from './camera-rig';

const box = (centre: Point3, size: Point3) =>
  new Box3().setFromCenterAndSize(new Vector3(...centre), new Vector3(...size));
/** Its diagonal is 100. */
const house = box([10, 0, 0], [48, 60, 64]);
const level: CameraPose = { pos: [0, 0, 10], target: [0, 0, 0], fov: 45 };
const east: CameraPose = { pos: [100, 0, 10], target: [100, 0, 0], fov: 65 };

let rig: CameraRig;
beforeEach(() => {
  vi.spyOn(performance, 'now').mockReturnValue(0);
  rig = new CameraRig(null, () => {});
  rig.setPose(level);
});

/** Whether all corners of a box are in the picture, neither too near nor too far. */
function sees(seen: Box3, reach = seen): boolean {
  const camera = rig.prepare(reach);
  const { min, max } = seen;
  const corners = [min.x, max.x].flatMap((x) =>
    [min.y, max.y].flatMap((y) => [min.z, max.z].map((z) => new Vector3(x, y, z))),
  );
  return corners.every((corner) => [...corner.project(camera)].every((value) => Math.abs(value) <= 1));
}

test.each<[string, () => void, number, Point3]>([
  ['the top view', () => rig.viewFrom('top', house), 700, [10, 125, 0.012]],
  ['the left view', () => rig.viewFrom('left', house), 700, [-115, 0.012, 0]],
  ['the whole model', () => rig.zoomAll(house), 600, [10, 0, 130]],
  ['an element, from above', () => rig.flyTo(house, house, 900, [0, -1, 0], 2), 900, [10, 200, 0]],
  ['a small element', () => rig.flyTo(box([10, 0, 0], [1, 1, 1]), house, 50, [0, 3, 4], 1.5), 50, [10, 19.8, 26.4]],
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
  expect(rig.getPose()).toEqual({ pos: [6.25, 0, 10], target: [6.25, 0, 0], fov: 46.25 });
  rig.step(5000);
  rig.orbit(Math.PI / 2);
  expect(rounded(rig.getPose().pos)).toEqual([110, 0, 0]);
});

test.each([
  ['a fit', () => rig.fit(house)],
  ['a pose', () => rig.setPose(level)],
  ['the hand', () => rig.controls.rotateLeft(0.01)],
])('%s ends a flight', (_, interrupt) => {
  rig.setPose(east, 1000);
  rig.step(100);
  interrupt();
  rig.step(1000);
  expect(rig.getPose().target[0]).toBeLessThan(11);
});

test('a glide goes all the way of the hand and comes to rest, but does not move a pose that was set meanwhile', () => {
  rig.controls.rotateLeft(Math.PI / 2);
  for (let now = 16; now < 1000; now += 16) rig.step(now);
  expect(rig.getPose().pos[0]).toBeCloseTo(-10, 8);
  expect(rig.getPose().pos[2]).toBeCloseTo(0, 8);
  rig.controls.rotateLeft(1);
  rig.setPose(level);
  rig.step(1100);
  rig.controls.update();
  expect(rounded(rig.getPose().pos)).toEqual(level.pos);
});

test('a fit shows all of its box, also in an upright view, and nothing changes for an empty one', () => {
  rig.fit(new Box3());
  expect(rig.getPose()).toEqual(level);
  rig.fit(house);
  expect(rounded(rig.getPose().pos)).toEqual([95.368, 64.026, 98.173]);
  expect([rig.camera.near, rig.camera.far]).toEqual([0.1, 2000]);
  for (const aspect of [2, 1, 0.4]) {
    rig.camera.aspect = aspect;
    rig.fit(house);
    expect(sees(house)).toBe(true);
  }
});

test('a fit follows the shape of the picture until the camera is moved', () => {
  const distanceAt = (aspect: number) => {
    rig.camera.aspect = aspect;
    rig.refit();
    return rig.controls.getDistance();
  };
  for (const move of [() => rig.controls.rotateLeft(0.1), () => rig.orbit(0.1), () => rig.zoomAll(house)]) {
    rig.camera.aspect = 0.4;
    rig.fit(house);
    expect(distanceAt(2)).toBeCloseTo(145);
    move();
    expect(distanceAt(0.4)).toBeCloseTo(145);
  }
});

test('the camera sees the whole site after a fit on a bolt, and a bolt after a fit on the site', () => {
  const road = box([0, 0, 0], [12_000, 40, 300]);
  const bolt = box([0, 0, 0], [0.1, 0.1, 0.1]);
  rig.camera.aspect = 2;
  rig.fit(bolt);
  rig.zoomAll(road);
  rig.step(600);
  expect(sees(road)).toBe(true);
  // A depth buffer of 24 bits then still tells the layers of the road apart.
  expect(rig.camera.position.lengthSq() / rig.camera.near / 2 ** 24).toBeLessThan(0.01);
  rig.fit(road);
  rig.setPose({ ...level, pos: [0, 0, 1] });
  expect(sees(bolt, road)).toBe(true);
});

test('the wheel measures its steps by what it points at, and passes through what it has reached', () => {
  const wallAt = (z: number) => (ray: Ray) => (ray.origin.z > z ? ray.origin.z - z : null);
  const ahead = new Ray(new Vector3(0, 0, 10), new Vector3(0, 0, -1));
  rig.aimWheel(ahead, wallAt(9.9));
  expect(rounded(rig.getPose().target)).toEqual([0, 0, 0]);
  rig.aimWheel(ahead, wallAt(-500));
  expect(rounded(rig.getPose().target)).toEqual([0, 0, -500]);
});
