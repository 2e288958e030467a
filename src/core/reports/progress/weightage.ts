import { roundTo, sum } from '../../../basics/numbers';
import type { Widget } from '../widget';

/* The weights of groups in per cent, as they are entered. Groups have names from outside, such as "constructor". */

type Weightage = Widget['weightage'];

/** Null where none is entered; 0 is a weight. */
export function enteredWeight(weightage: Weightage, group: string): number | null {
  return weightage && Object.hasOwn(weightage, group) ? weightage[group] : null;
}

/** The weights with that of a group changed, or removed by null; undefined when none is left. */
export function withEnteredWeight(weightage: Weightage, group: string, weight: number | null): Weightage {
  if (weight !== null) return { ...weightage, [group]: weight };
  const { [group]: _old, ...others } = weightage ?? {};
  return Object.keys(others).length > 0 ? others : undefined;
}

/** The sum of all weights, without the traces of binary fractions. */
export function totalEntered(weightage: NonNullable<Weightage>): number {
  return roundTo(sum(Object.values(weightage)), 2);
}
