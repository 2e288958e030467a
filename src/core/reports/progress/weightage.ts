import { roundTo, sum } from '../../../basics/numbers';
import { wholeProject } from '../../schedule/part-of-project';
import type { Schedule } from '../../schedule/schedule';
import type { Widget } from '../widget';
import { type Grouping, weightedGroups } from './weights';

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

interface TypedWeights {
  /** By group, whatever filters leave of the project; null where the groups weigh what their activities do. */
  weights: ReadonlyMap<string, number> | null;
  /** Groups with a weight but without work in the project: those of another one, say. They count for nothing. */
  strangers: readonly string[];
}

/** What the typed weights mean for the groups of a project. */
export function typedWeights(
  schedule: Schedule,
  { dimension, basis, weightage }: Grouping & { weightage?: Weightage },
): TypedWeights {
  const typed = Object.entries(weightage ?? {});
  if (typed.length === 0) return { weights: null, strangers: [] };
  const groups = weightedGroups(wholeProject(schedule), { dimension, basis });
  const weights = new Map(typed.filter(([group]) => groups.has(group)));
  return {
    weights: sum(weights.values()) > 0 ? weights : null,
    strangers: typed.map(([group]) => group).filter((group) => !groups.has(group)),
  };
}
