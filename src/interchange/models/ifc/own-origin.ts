import type { Point3 } from '../../../core/model/records';
import type { ProductObject } from './objects';

/**
 * The point of a model, in metres, that is the origin of the scene unless another is kept. A model that stands on the
 * ground near its own origin keeps its coordinates. One in site coordinates is brought near, where 32 bits are exact
 * enough, and one at its height above the sea is set on the ground.
 */
export function ownOrigin(products: readonly ProductObject[], metresPerUnit: number): Point3 {
  const stride = Math.ceil(products.length / sampleSize);
  const parts = products.filter((_, place) => place % stride === 0).flatMap(({ parts }) => parts);
  // Shares instead of extremes: many models have a marker at the survey point, far from all else.
  const at = (share: number, measure: (part: Part) => number) =>
    new Float64Array(parts.map(measure)).sort()[Math.floor(share * parts.length)] * metresPerUnit;
  const x = at(0.5, ({ anchor }) => anchor[0]);
  const z = at(0.5, ({ anchor }) => anchor[2]);
  const foot = at(0.02, ({ anchor, geometry }) => anchor[1] + geometry.boundingBox!.min.y);
  const top = at(0.98, ({ anchor, geometry }) => anchor[1] + geometry.boundingBox!.max.y);
  const y = foot <= highestFoot && top >= 0 ? 0 : foot;
  return Math.hypot(x, z) <= nearOrigin ? [0, y, 0] : [rounded(x), y, rounded(z)];
}

type Part = ProductObject['parts'][number];

/** So many products tell where a model stands. */
const sampleSize = 5000;

const nearOrigin = 500;

/** A model whose lowest parts are higher than this would hover. Cellars and piles may reach below the ground. */
const highestFoot = 1;

/** To whole hundreds of metres, which small changes of the model leave the same. */
const rounded = (metres: number) => Math.round(metres / 100) * 100;
