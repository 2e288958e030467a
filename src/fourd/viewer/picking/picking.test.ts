/*
 * Casts rays into painted scenes and checks which element or part they find and at which point,
 * whether they pass a ghost, and where a screen point meets the ground. Most rays fall straight
 * down, so x and z choose the target and the y of the hit tells which surface was met. States,
 * selection, motions and splits are set on the painter first, as picking follows what it holds.
 */
import { Group, Mesh, PerspectiveCamera, Ray, SphereGeometry, Vector3 } from 'three';
import { afterEach, expect, test, vi } from 'vitest';
import type { Point3 } from '../../../core/model/records';
import { splitEvenly } from '../../../core/model/segments';
import { block, ghost, hidden, paintedScene, rounded } from '../scene.fixture';
import { groundPoint, hit, meetsGhost, rayThrough } from './picking';

// One test fakes the timers, and they would stay faked for those after it.
afterEach(() => vi.useRealTimers());

const ray = (origin: Point3, direction: Point3) => new Ray(new Vector3(...origin), new Vector3(...direction));
const downAt = (x: number, z: number) => ray([x, 50, z], [0, -1, 0]);

// Each row gives states, selection, the id expected and whether a ghost is passed on the way. A
// ghost behind the element found does not count. The limit itself is still solid: a transparency
// of exactly 0.8 can be picked.
test.each([
  ['the nearer element', {}, [], 'roof', false],
  ['what is behind a hidden one', { roof: hidden }, [], 'slab', false],
  ['what is behind a ghost', { roof: ghost }, [], 'slab', true],
  ['what is before a ghost', { slab: ghost }, [], 'roof', false],
  ['nothing among ghosts', { roof: ghost, slab: ghost }, [], undefined, true],
  ['a selected ghost', { roof: ghost }, ['roof'], 'roof', false],
  ['a selected hidden element', { roof: hidden }, ['roof'], 'roof', false],
  ['an element that is only just solid enough', { roof: { ...ghost, transparency: 0.8 } }, [], 'roof', false],
])('a click finds %s', (_, states, selected, id, passesGhost) => {
  const { painter, show } = paintedScene({ slab: block([0, 0, 0]), roof: block([0, 5, 0]) });
  show(states);
  painter.setSelection(new Set(selected));
  // What a focus ghosts can still be picked.
  painter.setFocus(new Set(['slab']), true);
  expect(hit(painter, downAt(0.1, 0.2))?.id).toBe(id);
  expect(meetsGhost(painter, downAt(0.1, 0.2))).toBe(passesGhost);
});

// The box around both blocks of the frame reaches up to y 10, above the pump, but its surface
// under the ray is at 1 and the pump's at 5. At x -2.5 the ray crosses that box between the blocks
// and meets nothing.
test('the nearest surface wins over the nearest box, also from within a box', () => {
  const frame = new Group().add(block([-5, 9, 0]), block([0, 0, 0]));
  const { painter } = paintedScene({ frame, pump: block([0, 4, 0]) });
  expect(hit(painter, downAt(0, 0))).toEqual({ id: 'pump', point: [0, 5, 0] });
  expect(hit(painter, downAt(-2.5, 0))).toBeNull();
  expect(hit(painter, ray([0, 2, 0], [0, -1, 0]))).toEqual({ id: 'frame', point: [0, 1, 0] });
});

test('of a split element a click picks the part that is there, else the first that can be picked', () => {
  const { painter, objects, show } = paintedScene({ slab: block([0, 0, 0]) });
  const parts = splitEvenly('slab', 'x', 3);
  const partAt = (x: number) => parts.findIndex(({ id }) => id === hit(painter, downAt(x, 0))?.id);
  painter.setObjects(objects, parts);
  expect([-0.9, 0, 0.9].map(partAt)).toEqual([0, 1, 2]);
  show({ [parts[0].id]: ghost, [parts[2].id]: hidden });
  // Where the ghost and the hidden part are, the click falls to the middle part, the only one left
  // to pick.
  expect([-0.9, 0, 0.9].map(partAt)).toEqual([1, 1, 1]);
  // A half turn about the centre of the whole slab, now at x 10, brings the first part to the east
  // end. Parts turning about their own centres would keep their order.
  show({}, Object.fromEntries(parts.map(({ id }) => [id, [[10, 0, 0], Math.PI]])));
  expect([9.1, 10, 10.9].map(partAt)).toEqual([2, 1, 0]);
});

// The crane's box is centred on x 100, and its upper block sits 4 to the east. A quarter turn
// takes that to z 20 − 4 = 16, with its top at 3; at z 24 only the base is left, with its top at
// 1.
test('equipment is found where its path has taken it, turned about its own centre', () => {
  const crane = new Group().add(block([100, 0, 0], [10, 2, 2]), block([104, 2, 0]));
  const { painter, show } = paintedScene({ crane });
  show({}, { crane: [[0, 0, 20], Math.PI / 2] });
  expect(hit(painter, downAt(104, 0))).toBeNull();
  expect(hit(painter, downAt(104, 20))).toBeNull();
  expect(rounded(hit(painter, downAt(100, 16))?.point)).toEqual([100, 3, 16]);
  expect(rounded(hit(painter, downAt(100, 24))?.point)).toEqual([100, 1, 24]);
  // The reach still holds the place at rest, hence x 105, beside the turned length, hence z 25.
  expect(rounded([...painter.reach().max])).toEqual([105, 3, 25]);
});

// The sphere has 50,880 triangles, so it gets three trees, each built by a timer. Every pass of
// the loop casts the same rays with one more tree in place.
test('a large mesh is hit alike before, while and after its trees are built, and stays as it was', () => {
  vi.useFakeTimers();
  const dome = new Mesh(new SphereGeometry(1, 160, 160));
  dome.scale.setScalar(10);
  const order = dome.geometry.index!.array.join();
  const { painter } = paintedScene({ dome: new Group().add(dome) });
  // Near the top, at the middle and near the bottom, so the rays end in triangles of different
  // trees.
  const sides: Point3[] = [
    [0.6, 0.8, 0],
    [0.8, 0, 0.6],
    [0, -0.96, 0.28],
  ];
  let rounds = 0;
  do {
    if (rounds++ > 0) vi.advanceTimersToNextTimer();
    for (const side of sides) {
      const surface = new Vector3(...side).multiplyScalar(10);
      const found = hit(painter, new Ray(surface.clone().multiplyScalar(3), new Vector3(...side).negate()));
      // Flat triangles lie slightly inside the round surface, which the tolerance allows for.
      expect(surface.distanceTo(new Vector3(...found!.point))).toBeLessThan(0.01);
    }
  } while (vi.getTimerCount() > 0);
  expect(rounds).toBeGreaterThan(3);
  expect(dome.geometry.index!.array.join() === order).toBe(true);
});

test('a point of the screen leads to the point of the ground that is drawn there', () => {
  const camera = new PerspectiveCamera(45, 2);
  camera.position.set(30, 25, 35);
  camera.lookAt(0, 0, 0);
  // As beside something that covers a part of the view.
  camera.setViewOffset(2, 1, 0.4, -0.1, 2, 1);
  // Projecting uses the camera's world matrices, which setting position and direction does not
  // renew.
  camera.updateMatrixWorld();
  const area = { left: 300, top: 50, width: 800, height: 400 };
  const { x, y } = new Vector3(7, 0, -4).project(camera);
  // The centre of the area is at 700, 250. Projected y points up and screen y down, hence the
  // minus.
  const point = { clientX: 700 + 400 * x, clientY: 250 - 200 * y };
  expect(rounded(groundPoint(rayThrough(point, area, camera)))).toEqual([7, 0, -4]);
  expect(groundPoint(ray([0, 5, 0], [0, 1, 0]))).toBeNull();
});
