/*
 * Checks what the batches would draw by reading their buffers, without a renderer. Objects go in
 * with their looks, building is run to its end, and the draw ranges of the visible sweeps are
 * counted by pass. From there the cases cover the choice of passes, the merged geometry, and how a
 * large model is built in slices and partly kept when its elements change.
 */
import {
  Box3,
  BoxGeometry,
  type BufferGeometry,
  CylinderGeometry,
  Mesh,
  MeshLambertMaterial,
  type Object3D,
  PlaneGeometry,
  type ShaderMaterial,
  SphereGeometry,
  Texture,
  Triangle,
  Vector3,
} from 'three';
import { describe, expect, it } from 'vitest';
import type { Look } from '../look';
import { Batches } from './batches';
import { Materials } from './materials';
import { passes } from './passes';
import { Sun } from './sun';
import type { Sweep } from './sweep';

/**
 * With no colour of its own, this look leaves a material its colour and opacity.
 */
const plain: Look = { visible: true, color: null, opacity: 1, clip: null, offset: [0, 0, 0], yaw: 0 };
const paint = (color: string, opacity = 1) => new MeshLambertMaterial({ color, opacity, transparent: opacity < 1 });

function meshAt(x: number, geometry: BufferGeometry = new BoxGeometry(), material: Mesh['material'] = paint('#f00')) {
  const mesh = new Mesh(geometry, material);
  mesh.position.x = x;
  return mesh;
}

/** An object that is named several times is split into as many parts. */
function show(objects: readonly Object3D[], look: Partial<Look> = {}, batches = new Batches()): Batches {
  batches.setElements(objects.map((object) => ({ object, box: new Box3().setFromObject(object) })));
  // Nothing new is built yet, so these looks wait in the batches until their elements get a slot.
  for (const place of objects.keys()) batches.setLook(place, { ...plain, ...look });
  return batches;
}

/**
 * Sweeps stay in their group once made, so those with nothing left to draw are filtered out by
 * visibility.
 */
function sweepsOf(batches: Batches, eye = new Vector3(100, 0, 0)): Sweep[] {
  batches.buildFor(Infinity);
  batches.prepare(eye, false, new Materials(new Sun().uniforms));
  return batches.group.children.flatMap(({ children }) => children as Sweep[]).filter(({ visible }) => visible);
}

/**
 * Render orders are negative and count up to zero, so adding the number of passes gives the index.
 */
const nameOf = (sweep: Sweep) => passes[sweep.renderOrder + passes.length].name;

/** How many triangles or lines each pass draws. */
function drawn(batches: Batches): Record<string, number> {
  const counts: Record<string, number> = {};
  for (const sweep of sweepsOf(batches)) {
    // A triangle takes three indices and a line two. If several sweeps share a pass, the count of
    // the last one stands.
    counts[nameOf(sweep)] = sweep.geometry.drawRange.count / (sweep instanceof Mesh ? 3 : 2);
  }
  return counts;
}

/**
 * Corners are counted from the batch's origin, the centre of its first object, and do not include
 * a look's offset.
 */
function trianglesOf({ geometry: { index, attributes, drawRange } }: Sweep): Triangle[] {
  return Array.from({ length: drawRange.count / 3 }, (_, number) => {
    const [a, b, c] = index!.array.subarray(number * 3);
    return new Triangle().setFromAttributeAndIndices(attributes.position, a, b, c);
  });
}

describe('the passes', () => {
  const glass = () => meshAt(0, new BoxGeometry(), paint('#00f', 0.4));
  const pipe = () => meshAt(0, new CylinderGeometry(1, 1, 4, 16));
  const half: Partial<Look> = { clip: { y: [0, 0.5] } };

  // The comparison is exact, so a pass that is not named must draw nothing. The pipe has 32
  // triangles around its side and 16 at each end, 64 in all. It fills only about 12.2 of the 16
  // units of its box, so it is no block and needs caps when cut, while the box can shrink with its
  // corners.
  it.each<[string, Object3D, Partial<Look>, Record<string, number>]>([
    ['a box has twelve edges and no diagonals', meshAt(0), {}, { SOLID: 12, EDGES: 12 }],
    ['a pipe has edges only at its ends', pipe(), {}, { SOLID: 64, EDGES: 32 }],
    ['a sheet has two sides', meshAt(0, new PlaneGeometry()), {}, { SOLID: 4, EDGES: 4 }],
    ['what is hidden costs nothing', meshAt(0), { visible: false }, {}],
    ['work under way', meshAt(0), { color: '#2e9d4f', opacity: 0.75 }, { VEILED: 12, EDGES: 12 }],
    ['half opacity hides nothing', meshAt(0), { opacity: 0.5 }, { SHEER: 12, EDGES: 12 }],
    ['a ghost', meshAt(0), { opacity: 0.15 }, { HINT: 12, GHOST: 12, GHOST_EDGES: 12 }],
    ['glass', glass(), {}, { SHEER: 12, EDGES: 12 }],
    ['painted glass is opaque', glass(), { color: '#ff7a00' }, { SOLID: 12, EDGES: 12 }],
    ['a growing box stays closed', meshAt(0), half, { SOLID: 12, EDGES: 12 }],
    ['a growing pipe is capped', pipe(), half, { SOLID: 64, CAPS: 64, EDGES: 32 }],
  ])('%s', (_, object, look, expected) => {
    expect(drawn(show([object], look))).toEqual(expected);
  });

  it('follow a change of look', () => {
    const batches = show([meshAt(0), pipe()]);
    // Both objects share a batch: 12 and 64 triangles, 12 and 32 edges.
    expect(drawn(batches)).toEqual({ SOLID: 76, EDGES: 44 });
    batches.setLook(0, { ...plain, visible: false });
    batches.setLook(1, { ...plain, opacity: 0.75, ...half });
    expect(drawn(batches)).toEqual({ VEILED: 64, CAPS: 64, EDGES: 32 });
    for (const { material } of sweepsOf(batches)) expect((material as ShaderMaterial).defines.CUT).toBe(true);
  });

  it('draw what is see-through from far to near, wherever the camera goes', () => {
    const batches = show([meshAt(0), meshAt(10)], { opacity: 0.75 });
    // The boxes stand at 0 and 10 from the origin, so a tenth of a corner's x rounds to the number
    // of the box. The second call moves only the eye, which has to be enough to sort again.
    const firstFrom = (x: number) => Math.round(trianglesOf(sweepsOf(batches, new Vector3(x, 0, 0))[0])[0].a.x / 10);
    expect([firstFrom(100), firstFrom(-100)]).toEqual([0, 1]);
  });
});

describe('merging', () => {
  // The first two cases turn the winding of the triangles around, once by the matrix and once in
  // the geometry. In the third, 32-bit floats near 7.4 million are 0.5 apart, so a box of 0.01
  // keeps its size only if it is counted from a near origin.
  it.each([
    ['a mirrored matrix', () => meshAt(0), new Vector3(-2, 1, 1)],
    ['a skin that is inside out', () => meshAt(0, new BoxGeometry().scale(-1, 1, 1)), new Vector3(1, 1, 1)],
    ['site coordinates', () => meshAt(7_411_000.123), new Vector3(0.01, 0.01, 0.01)],
  ])('keeps faces outwards and in size with %s', (_, make, scale) => {
    const mesh = make();
    mesh.scale.copy(scale);
    const [solid] = sweepsOf(show([mesh]));
    for (const face of trianglesOf(solid)) {
      expect(face.getNormal(new Vector3()).dot(face.a)).toBeGreaterThan(0);
      expect(Math.abs(face.a.x)).toBeCloseTo(Math.abs(scale.x) / 2, 6);
    }
    const { facing, position } = solid.geometry.attributes;
    // Winding alone does not prove the stored normals, so the first corner's facing must point to
    // its own side too.
    expect(facing.getX(0) * position.getX(0)).toBeGreaterThan(0);
  });

  it('keeps each material of a mesh, with its picture apart', () => {
    const [red, blue, pictured] = [paint('#f00'), paint('#00f'), paint('#fff')];
    pictured.map = new Texture({ width: 1, height: 1 });
    const sweeps = sweepsOf(show([meshAt(0, new BoxGeometry(), [red, red, blue, blue, blue, pictured])]));
    const [bare, mapped] = sweeps.filter((sweep) => nameOf(sweep) === 'SOLID').map(({ geometry }) => geometry);
    const { ownColor } = bare.attributes;
    // Five faces without a picture have 6 corners each, which makes 30: the first is red, the last
    // blue.
    expect([ownColor.count, ownColor.getX(0), ownColor.getX(29), ownColor.getZ(29)]).toEqual([30, 1, 0, 1]);
    expect(mapped.attributes.uv.count).toBe(6);
  });
});

describe('a large model', () => {
  // A ball has 151 times 151, or 22,801, vertices. Two fit below the limit of 65,535 and three do
  // not, so four balls make two batches.
  const ball = new SphereGeometry(1, 150, 150);
  const balls = (count: number) => Array.from({ length: count }, (_, index) => meshAt(index * 3, ball));

  it('is built in slices, and takes the looks that came meanwhile', () => {
    const batches = show(balls(4));
    // With no time to spend, one step is still taken, which leaves the build unfinished.
    batches.buildFor(0);
    expect(batches.isBuilding).toBe(true);
    batches.setLook(3, { ...plain, opacity: 0.4 });
    expect(sweepsOf(batches).map(nameOf)).toEqual(['SOLID', 'SOLID', 'SHEER']);
  });

  it('rebuilds only the batch of an element that is split, and frees what it replaces', () => {
    const objects = balls(4);
    const batches = show(objects);
    const before = sweepsOf(batches);
    const freed: number[] = [];
    for (const [index, { geometry }] of before.entries()) geometry.addEventListener('dispose', () => freed.push(index));

    // The first ball now has three places, so its batch of single parts is freed and the second
    // ball is merged anew. The other batch is kept, and place 4 is its first ball.
    show([objects[0], objects[0], ...objects], {}, batches);
    batches.setLook(4, { ...plain, visible: false });
    const after = sweepsOf(batches);
    expect(freed).toEqual([0]);
    expect(after[0]).toBe(before[1]);
    // One ball is left in the kept batch, one is alone, and the split one counts once, since its
    // parts are instances.
    expect(after.map(({ geometry }) => geometry.drawRange.count)).toEqual(Array(3).fill(ball.index!.count));

    show([], {}, batches);
    expect([freed, batches.group.children]).toEqual([[0, 1], []]);
  });

  it('goes without edges while its parts are too many', () => {
    const [box, other] = [meshAt(0), meshAt(5, ball)];
    const batches = show([box, other]);
    expect(drawn(batches).EDGES).toBe(12);
    // Twenty balls of 44,700 triangles make 894,000, above the limit of 500,000. Counted once
    // each, the objects stay below it, so edges are still merged but not drawn, and the kept batch
    // of the box can show them again afterwards.
    expect(drawn(show([box, ...Array(20).fill(other)], {}, batches)).EDGES).toBeUndefined();
    expect(drawn(show([box, other], {}, batches)).EDGES).toBe(12);
  });
});
