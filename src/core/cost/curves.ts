/*
 * Turns a resource curve into a function from the elapsed share of a duration to the spent share
 * of a quantity, both between 0 and 1. An id is looked up among the standard curves first and then
 * among the project's own. The curve found is summed into running totals, which its function
 * interpolates. A missing id or an unknown curve ends in the even spread.
 */
import { clamp } from '../../basics/numbers';
import { remembered } from '../../basics/remembered';
import { byId } from '../schedule/lookups';
import type { ResourceCurve } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';

/** The share of a quantity that is spent by a share of the duration. */
export type Distribution = (share: number) => number;

const evenly = Array<number>(21).fill(5);

/** The curve of assignments that name none. */
export const linearCurveId = 'std-linear';

/** The curves that every project offers before its own. */
export const standardCurves: readonly ResourceCurve[] = [
  { id: linearCurveId, name: 'Linear', values: evenly },
  {
    id: 'std-bell',
    name: 'Bell Shaped',
    values: [0, 0.5, 1.5, 3, 5, 7, 9, 10.5, 11.5, 12, 12, 12, 11.5, 10.5, 9, 7, 5, 3, 1.5, 0.5, 0],
  },
  {
    id: 'std-front',
    name: 'Front Loaded',
    values: [10, 10, 9.5, 9, 8.5, 8, 7.5, 7, 6.5, 6, 5.5, 5, 4.5, 4, 3.5, 3, 2.5, 2, 1.5, 1, 0.5],
  },
  {
    id: 'std-back',
    name: 'Back Loaded',
    values: [0.5, 1, 1.5, 2, 2.5, 3, 3.5, 4, 4.5, 5, 5.5, 6, 6.5, 7, 7.5, 8, 8.5, 9, 9.5, 10, 10],
  },
  {
    id: 'std-early',
    name: 'Early Peak',
    values: [0, 3, 7, 11, 14, 14, 12, 10, 8, 6.5, 5, 4, 3, 2.5, 2, 1.5, 1, 0.7, 0.4, 0.2, 0],
  },
  {
    id: 'std-late',
    name: 'Late Peak',
    values: [0, 0.2, 0.4, 0.7, 1, 1.5, 2, 2.5, 3, 4, 5, 6.5, 8, 10, 12, 14, 14, 11, 7, 3, 0],
  },
  {
    id: 'std-double',
    name: 'Double Peak',
    values: [0, 3, 7, 10, 11, 10, 7, 4, 2.5, 2, 2, 2, 2.5, 4, 7, 10, 11, 10, 7, 3, 0],
  },
  {
    id: 'std-three',
    name: 'Three Step',
    values: [3, 3, 3, 3, 3, 3, 3, 5, 5, 5, 5, 5, 5, 5, 7, 7, 7, 7, 7, 7, 7],
  },
];

export function allCurves({ curves = [] }: Pick<Schedule, 'curves'>): readonly ResourceCurve[] {
  return [...standardCurves, ...curves];
}

export const linear: Distribution = (share) => clamp(share, 0, 1);

/**
 * The 21 values are intensities at points 5% of the duration apart, so they bound 20 segments,
 * each weighing the mean of its two ends. In the bell curve the first two weigh 0.25 and 1 of 132,
 * so a tenth of the duration spends 1.25 / 132, about 0.95%.
 */
const distributionOf = remembered(({ values }: ResourceCurve): Distribution => {
  // Any other number of values would not fit the 20 segments, so such a curve spends evenly.
  const intensities = values.length === 21 ? values : evenly;
  // A negative mean counts as 0, so that the spent share never falls.
  const weights = intensities.slice(1).map((value, k) => Math.max(0, (intensities[k] + value) / 2));
  const total = weights.reduce((a, b) => a + b, 0) || 1;
  const spentBy = [0];
  for (const weight of weights) spentBy.push(spentBy[spentBy.length - 1] + weight / total);
  return (share) => {
    const place = 20 * clamp(share, 0, 1);
    // A share of 1 gives place 20, where no segment begins. Held to 19, it reads the end of the
    // last segment instead of going past the totals.
    const segment = Math.min(19, Math.floor(place));
    return spentBy[segment] + (spentBy[segment + 1] - spentBy[segment]) * (place - segment);
  };
});

/** How a curve spends a quantity; without a curve, evenly. */
export function curveDistribution(curve: ResourceCurve | null | undefined): Distribution {
  return curve ? distributionOf(curve) : linear;
}

const standardById = byId(standardCurves);

/** How the curve with an id spends a quantity; without such a curve, evenly. */
export function distributionById({ curves }: Pick<Schedule, 'curves'>, id: string | null | undefined): Distribution {
  if (!id || id === linearCurveId) return linear;
  // A standard curve wins over a project's curve with the same id.
  return curveDistribution(standardById.get(id) ?? (curves && byId(curves).get(id)));
}
