/*
 * Checks that cuts given in fractions of a model's box become planes that keep the right points,
 * and that a selection's box turns back into such fractions. Each table row is laid over `noCuts`,
 * and points along x are filtered by the resulting planes.
 */
import { Box3, Vector3 } from 'three';
import { expect, test } from 'vitest';
import type { Point3 } from '../../core/model/records';
import { type Cuts, clippingPlanes, fractionsOf, noCuts } from './cuts';
import { rounded } from './scene.fixture';

const box = (min: Point3, max: Point3) => new Box3(new Vector3(...min), new Vector3(...max));
const modelBox = box([100, 0, 0], [200, 10, 10]);
/**
 * Keeps x from 100 + 0.2 * 100 = 120 upwards.
 */
const plane = { id: 'p', axis: 'x', pos: 0.2, flip: true, on: true } as const;

test.each<[string, Partial<Cuts>, number[]]>([
  ['a cut keeps what is below it', { cut: { axis: 'x', pos: 0.5, flip: false } }, [110, 140]],
  ['a cut beyond the model stops at its end', { cut: { axis: 'x', pos: 9, flip: false } }, [110, 140, 160, 190]],
  ['a face in the plane is kept', { cut: { axis: 'x', pos: 0.4, flip: false } }, [110, 140]],
  ['a flipped plane keeps what is above it', { planes: [plane] }, [140, 160, 190, 210]],
  ['cut and planes add up', { cut: { axis: 'x', pos: 0.5, flip: false }, planes: [plane] }, [140]],
  ['a box keeps its inside, either way round', { box: { on: true, min: [0.7, 0, 1], max: [0.3, 1, 0] } }, [140, 160]],
  [
    'what is off cuts nothing',
    { planes: [{ ...plane, on: false }], box: { on: false, min: [0, 0, 0], max: [0, 0, 0] } },
    [110, 140, 160, 190, 210],
  ],
])('%s', (_, cuts, kept) => {
  const planes = clippingPlanes({ ...noCuts, ...cuts }, modelBox);
  // Strictly above 0, so the point at 140 passes a cut at 0.4 only because planes are shifted
  // outwards by a hair, here about 0.001.
  const isKept = (x: number) => planes.every((each) => each.distanceToPoint(new Vector3(x, 5, 5)) > 0);
  expect([110, 140, 160, 190, 210].filter(isKept)).toEqual(kept);
  expect(clippingPlanes({ ...noCuts, ...cuts }, new Box3())).toEqual([]);
});

test('the fractions of a selection have a margin within the model, also where that is flat', () => {
  // In x, 20 / 100 less the margin gives 0.19; the flat z counts as 0, and its margin is clamped
  // at the lower end.
  const fractions = fractionsOf(box([120, 0, 0], [200, 5, 0]), box([100, 0, 0], [200, 10, 0]));
  expect([rounded(fractions?.min), rounded(fractions?.max)]).toEqual([
    [0.19, 0, 0],
    [1, 0.51, 0.01],
  ]);
  expect(fractionsOf(new Box3(), modelBox)).toBeNull();
});
