/*
 * Paints small scenes of blocks through the painter and checks the looks that reach the easel, and
 * the boxes and outlines that go with them. A test sets objects, states, motions, selection,
 * focus, explode or travels, then compares looks or boxes; some count strokes or the result of a
 * frame instead, to hold that unchanged looks are not painted again. Travels are set before their
 * motions, because the painter takes from them the point about which an element turns.
 */
import { Box3, type Mesh, type MeshLambertMaterial, Texture, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { dayMs } from '../../basics/time';
import { pathOffsetsAt, travelsOf } from '../../core/model/playback/paths';
import type { ElementMotion, ElementState, EquipmentPath, Point3 } from '../../core/model/records';
import { splitEvenly } from '../../core/model/segments';
import { exampleProject } from '../../core/schedule/example-project.fixture';
import { demoObjects } from './demo-objects';
import { plainLook } from './paint';
import { placedBox } from './placement';
import { block, ghost, hidden, paintedScene, rounded, underWay } from './scene.fixture';

const twentyDays = exampleProject({ A: { start: 0, finish: 20 * dayMs } });

/** What it moves turns to face the way. */
const pathOf = (elementIds: string[], ...points: Point3[]): EquipmentPath => ({
  id: '',
  name: '',
  activityId: 'id-A',
  elementIds,
  points,
  orient: true,
});

/**
 * A block without a size is 2 long, wide and high about its centre. So the wall stands on the slab
 * from y 1 to 3, and the crane spans x 19 to 21.
 */
const site = () => paintedScene({ slab: block([0, 0, 0]), wall: block([0, 2, 0]), crane: block([20, 0, 0]) });
/**
 * The clip counts in fractions of the element or part, not in metres: 0.5 is half grown.
 */
const growing = (hi: number): ElementState => ({ ...underWay, clip: { axis: 'y', lo: 0, hi } });

// A selected element takes only its segment as clip, and an unsplit one has none, so the
// half-grown wall appears whole. The id without an entry is passed over. States stay stored under
// the selection, which is why they return without another frame.
test('a selected element is shown whole, solid and orange, and takes its state back afterwards', () => {
  const { painter, look, show } = site();
  show({ slab: hidden, wall: growing(0.5) });
  painter.setSelection(new Set(['slab', 'wall', 'gone']));
  for (const id of ['slab', 'wall']) expect(look(id)).toEqual({ ...plainLook, color: '#ff7a00' });
  painter.setSelection(new Set());
  expect(look('slab').visible).toBe(false);
  expect(look('wall')).toEqual({ ...plainLook, color: '#2e9d4f', opacity: 0.75, clip: { y: [0, 0.5] } });
});

test('a part grows within its own slice, and is hidden while nothing of it has grown', () => {
  const { painter, objects, look, show } = site();
  const [lower, upper] = splitEvenly('wall', 'y', 2);
  painter.setObjects(objects, [lower, upper]);
  // Parts stand where their element stood, which keeps the order of the model.
  expect([...painter.entries.keys()]).toEqual(['slab', lower.id, upper.id, 'crane']);
  show({ [lower.id]: growing(0), [upper.id]: growing(0.5) });
  expect(look(lower.id).visible).toBe(false);
  expect(look(upper.id)).toMatchObject({ visible: true, clip: { y: [0.5, 0.75] } });
  painter.setSelection(new Set([lower.id, upper.id]));
  expect(look(lower.id)).toMatchObject({ visible: true, clip: { y: [0, 0.5] } });
  expect(look(upper.id)).toMatchObject({ visible: true, clip: { y: [0.5, 1] } });
  // The box of a part is its slice alone: the upper half of a wall from y 1 to 3 begins at 2.
  expect(painter.boxOf(new Set([upper.id])).min.y).toBe(2);
});

// The first frame paints all three. The second brings new state objects, so each is looked at
// again, but 0.2501 makes no other paint key than 0.25. In the third the wall falls back to the
// default state and the crane turns a little, which makes two.
test('a frame repaints only what looks different', () => {
  const { show, look } = site();
  expect(show({ slab: underWay, wall: ghost }, { crane: [[1, 0, 0], 0] })).toBe(3);
  expect(show({ slab: { ...underWay, transparency: 0.2501 }, wall: ghost }, { crane: [[1, 0, 0], 0] })).toBe(0);
  expect(show({ slab: underWay }, { crane: [[1, 0, 0], 0.1] })).toBe(2);
  expect(look('wall')).toEqual(plainLook);
});

// With `changed` given and the same map of states as before, only the named elements and those in
// the old or new motions are looked at.
test('of a map that is updated in place, the named elements and those that move or stop moving are painted', () => {
  const { painter, objects, look } = site();
  const states = new Map<string, ElementState>([['wall', ghost]]);
  const motions = new Map<string, ElementMotion>();
  // Without this the first frame would paint all three elements instead of the wall alone.
  painter.settle();
  expect(painter.applyFrame(states, motions, [])).toBe(1);

  states.set('slab', hidden).set('wall', hidden);
  motions.set('crane', { offset: [5, 0, 0], yaw: 0 });
  // The wall is hidden in the map too, but nobody named it, so it is still visible below.
  expect(painter.applyFrame(states, motions, ['slab'])).toBe(2);
  expect([look('slab').visible, look('wall').visible, look('crane').offset]).toEqual([false, true, [5, 0, 0]]);

  // The painter keeps its own copy of the motions. If it held this map, clearing it would also
  // lose the id of the crane, which would then stay displaced.
  motions.clear();
  painter.applyFrame(states, motions, []);
  expect(look('crane')).toEqual(plainLook);

  painter.setObjects(objects);
  // New objects bear on every element, so the empty list of changed ones is overruled.
  expect(painter.applyFrame(states, motions, [])).toBe(3);
});

// The split passes the same objects again, yet states, motions and selection begin anew. The looks
// come in the order of the entries: two slab parts, wall, crane.
test('neither paint nor motion outlasts a split', () => {
  const { painter, easel, objects, look, show } = site();
  show({ wall: ghost }, { crane: [[20, 0, 0], 1] });
  painter.setSelection(new Set(['slab']));
  painter.setObjects(objects, splitEvenly('slab', 'x', 2));
  painter.settle();
  expect(easel.looks).toEqual([
    { ...plainLook, clip: { x: [0, 0.5] } },
    { ...plainLook, clip: { x: [0.5, 1] } },
    plainLook,
    plainLook,
  ]);
  show({}, { crane: [[20, 0, 0], 0] });
  // The resting box begins at 19 and the offset adds 20. Had the earlier motion stayed in the box,
  // the sum would be larger.
  expect(easel.elements[3].box.min.x + look('crane').offset[0]).toBe(39);
});

// Cab and bed reach from x 59 to 67, hence the middle at 63; the path begins outside them, at 70.
// The cab, 3 to the east, comes to z 10 − 3 = 7, and the bed, 1 to the west, to z 11.
test('a truck of several elements, one of them split, turns as one about its own middle', () => {
  const { painter, objects, look } = paintedScene({
    cab: block([66, 0, 0]),
    bed: block([62, 0, 0], [6, 2, 2]),
    trailer: block([90, 0, 0]),
  });
  const [front, back] = splitEvenly('bed', 'x', 2);
  painter.setObjects(objects, [front, back]);
  const truck = pathOf(['cab', front.id, back.id, 'trailer'], [70, 0, 0], [70, 0, 10], [80, 0, 10]);
  // An element goes by the last of its paths, so the trailer is no part of this truck.
  const travels = travelsOf(twentyDays, [truck, pathOf(['trailer'], [0, 0, 0], [0, 0, 9])]);
  painter.setTravels(travels);
  const motion: ElementMotion = { offset: [0, 0, 10], yaw: Math.PI / 2 };
  painter.applyFrame(new Map(), new Map(travels[0].elementIds.map((id) => [id, motion])));
  // Its middle is at 63, and a quarter turn takes what was east of it to the north.
  expect(rounded(look('cab').offset)).toEqual([-3, 0, 7]);
  // Both halves have the same offset because each turns with the box of the whole bed, not with
  // that of its slice.
  for (const { id } of [front, back]) expect(rounded(look(id).offset)).toEqual([1, 0, 11]);
  // The trailer at rest gives x 91. The turned bed gives z 14: its centre at 11 and half its
  // length of 6.
  expect(rounded([...painter.reach().max])).toEqual([91, 1, 14]);
});

// The path is 40 long and takes 20 days, so 2 a day. The middle of both boxes is at x 9; turning
// about that would swing the undercarriage off the path at the corner. About the undercarriage,
// the jib swings from 9 beside it to 9 behind: on day 15 it is at z 20 − 9 = 11.
test('a crane whose path begins at its undercarriage keeps that on the path round a corner', () => {
  const { painter } = paintedScene({
    undercarriage: block([0, 1, 0], [4, 2, 4]),
    jib: block([9, 15, 0], [24, 1, 1]),
  });
  const paths = [pathOf(['undercarriage', 'jib'], [0, 0, 0], [0, 0, 20], [20, 0, 20])];
  painter.setTravels(travelsOf(twentyDays, paths));
  const placesAt = (day: number) => {
    painter.applyFrame(new Map(), pathOffsetsAt(twentyDays, paths, day * dayMs));
    return ['undercarriage', 'jib'].map((id) => {
      const [x, , z] = placedBox(painter.entries.get(id)!, new Box3()).getCenter(new Vector3());
      return rounded([x, z])!.join(' ');
    });
  };
  expect([0, 5, 15, 20].map(placesAt)).toEqual([
    ['0 0', '9 0'],
    ['0 10', '9 10'],
    ['10 20', '10 11'],
    ['20 20', '20 11'],
  ]);
});

// Passing the same map of objects again is what marks a split, so geometry, material and texture
// must survive it. Another map replaces the model and releases them.
test('a model is released when another takes its place, and not when it is split', () => {
  const { painter, objects } = site();
  const { geometry, material } = objects.get('slab')!.children[0] as Mesh<Mesh['geometry'], MeshLambertMaterial>;
  material.map = new Texture();
  const released: string[] = [];
  geometry.addEventListener('dispose', () => released.push('geometry'));
  material.addEventListener('dispose', () => released.push('material'));
  material.map.addEventListener('dispose', () => released.push('texture'));
  painter.setObjects(objects, splitEvenly('slab', 'x', 2));
  expect(released).toEqual([]);
  painter.setObjects(new Map([['slab', block([9, 0, 0])]]));
  // Sorted, since the order of release does not matter here.
  expect(released.sort()).toEqual(['geometry', 'material', 'texture']);
  expect(painter.modelBox.min.x).toBe(8);
});

// The others are ghosted over their own state: the hidden crane stays hidden and keeps its
// transparency of 0.9, which is fainter than the ghosting of the wall.
test('a focus ghosts the others, and recolours its own if asked', () => {
  const { painter, easel, look, show } = site();
  show({ slab: underWay, crane: { ...hidden, transparency: 0.9 } });
  const ids = new Set(['slab']);
  painter.setFocus(ids, true);
  expect(look('slab')).toMatchObject({ color: '#e10600', opacity: 1 });
  expect(look('wall')).toMatchObject({ color: '#9aa5b1', opacity: expect.closeTo(0.16) });
  expect(look('crane')).toMatchObject({ visible: false, opacity: expect.closeTo(0.1) });
  // The same set object with the same flag is no new focus. Sets are compared by identity, not by
  // content.
  expect(painter.setFocus(ids, true)).toBe(false);
  painter.setFocus(ids, false);
  expect(look('slab')).toMatchObject({ color: '#2e9d4f', opacity: 0.75 });
  easel.strokes = 0;
  // With the flag unchanged only the ids in one of the two sets are painted, here slab and wall.
  // The crane is ghosted before and after.
  painter.setFocus(new Set(['wall']), false);
  expect([look('slab').color, look('wall')]).toEqual(['#9aa5b1', plainLook]);
  expect(easel.strokes).toBe(2);
  painter.setFocus(new Set(), false);
  expect(look('slab').color).toBe('#2e9d4f');
});

// The amount of 7 is clamped to 1, and the second call keeps the groups of the first. Storey 2
// rises by 2 × 3.96 = 7.92, and a motion is added on top.
test('storeys rise one above the other, parts with their element, painted once however often the amount changes', () => {
  const { painter, easel, objects, look, show } = site();
  painter.setObjects(objects, splitEvenly('wall', 'x', 2));
  show({}, { 'wall#x2of2': [[1, 1, 0], 0] });
  easel.strokes = 0;
  painter.setExplode(0.3, 'storeys', new Map([['wall', 2]]));
  painter.setExplode(7, 'storeys');
  // The model is 22 long and 4 high, so a storey rises by 0.18 × 22.
  expect(rounded(look('wall#x1of2').offset)).toEqual([0, 7.92, 0]);
  expect(rounded(look('wall#x2of2').offset)).toEqual([1, 8.92, 0]);
  expect(easel.strokes).toBe(2);
  // The box of the model leaves motions out: the wall top at 3 plus 7.92. The reach counts them,
  // so it is 1 higher.
  expect(painter.boxOf().max.y).toBeCloseTo(10.92);
  expect(painter.reach().max.y).toBeCloseTo(11.92);
});

// The middle of the model is at x 0. At half the amount, west and east move out by 0.45 of their
// distance of 9, which is 4.05.
test('a radial explode moves elements away from the middle, and the one in the middle straight up', () => {
  const { painter, look } = paintedScene({ west: block([-9, 0, 0]), core: block([0, 0, 0]), east: block([9, 4, 0]) });
  painter.setExplode(0.5, 'radial');
  expect(['west', 'core', 'east'].map((id) => rounded(look(id).offset))).toEqual([
    [-4.05, 0.3, 0],
    [0, 2.5, 0],
    [4.05, 1.5, 0],
  ]);
});

test('the boxes of a sample stand where they are meant to', () => {
  const { painter } = paintedScene({});
  const element = { id: 'a', expressId: 1, ifcType: 'IfcWall', name: 'Wall', properties: {} };
  painter.setObjects(demoObjects([{ element, center: [5, 1, 0], size: [4, 2, 1], color: '#cccccc' }]));
  expect([...painter.modelBox.min, ...painter.modelBox.max]).toEqual([3, 0, -0.5, 7, 2, 0.5]);
});

// Strays are dropped only where the whole model is asked for. Asked for by id, the marker gives
// its own box, and the reach must hold it because it is drawn.
test('a marker far from the building is in reach and can be framed, but is no part of the whole', () => {
  const walls = Object.fromEntries([0, 2, 4, 6].map((x) => [`wall ${x}`, block([x, 0, 0])]));
  const { painter } = paintedScene({ ...walls, marker: block([9000, 0, 0]) });
  const boxes = [painter.modelBox, painter.boxOf(), painter.boxOf(new Set(['marker'])), painter.reach()];
  expect(boxes.map(({ max }) => max.x)).toEqual([7, 7, 9001, 9001]);
});

test.each([0, 1])(
  'all that travels is a part of the whole model on any day, exploded by %s, but a misplaced thing is not',
  (amount) => {
    const walls = Object.fromEntries([0, 2, 4, 6].map((x) => [`wall ${x}`, block([x, 0, 0])]));
    const crane = { crane: block([10, 0, 0], [8, 2, 2]), hook: block([18, 4, 0]) };
    const { painter } = paintedScene({ ...walls, ...crane, lost: block([9000, 0, 0]) });
    painter.setExplode(amount, 'radial');
    const ids = Object.keys(crane);
    // Three travels: the crane with its hook, a stray, and an id without an entry. The last two
    // must add nothing to the outline.
    const paths = [ids, ['lost'], ['gone']].map((moved) =>
      pathOf(moved, [7, 0, 0], [7, 0, 9], [20, 0, 15], [20, 4, 15]),
    );
    painter.setTravels(travelsOf(twentyDays, paths));
    // Taken before any frame is applied, so it rests on the stops of the paths and not on where
    // things are now.
    const whole = new Box3().setFromPoints([...painter.outlineOf().corners]);
    expect(whole.max.x).toBeLessThan(60);
    for (let day = 0; day <= 20; day++) {
      painter.applyFrame(new Map(), pathOffsetsAt(twentyDays, paths.slice(0, 1), day * dayMs));
      for (const entry of painter.entriesOf(ids)) {
        // The small margin takes up rounding where a box touches the outline.
        expect(whole.clone().expandByScalar(0.001).containsBox(placedBox(entry, new Box3()))).toBe(true);
      }
    }
  },
);
