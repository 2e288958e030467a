import { roundTo } from '../../../src/basics/numbers';
import { logistic, sampled } from '../../pieces/curves';

/** How many periods a project is divided into. */
export const periods = 24;

export interface Shape {
  name: string;
  /** The share of the value that is earned at a share of the duration. */
  earned: (elapsed: number) => number;
  meaning: string;
}

/** The shapes that the cumulative curve of a programme can have, in the order of their buttons. */
export const shapes: Shape[] = [
  {
    name: 'Normal',
    earned: (elapsed) => logistic(elapsed, 0.5, 11),
    meaning:
      'A symmetric S, with the busiest period in the middle of the project. Somebody has planned this, and a site can be staffed for it.',
  },
  {
    name: 'Front-loaded',
    earned: (elapsed) => logistic(elapsed, 0.32, 9),
    meaning:
      'Value has been pulled forward. Large payments for equipment can be an honest reason. Often the reason is cash, and then a mass of work is left for the end with little money to pay for it.',
  },
  {
    name: 'Back-loaded',
    earned: (elapsed) => logistic(elapsed, 0.7, 9),
    meaning:
      'Flat early, steep late. It is the commonest shape of a programme that is already in trouble: what was not done in the first half has been promised for the second.',
  },
  {
    name: 'Linear',
    earned: (elapsed) => elapsed,
    meaning:
      'The total divided by the number of months. Nobody planned it, and no site can be staffed for it: the first month would need as many people as the busiest one.',
  },
];

/** What each period adds to a curve, and when the busiest one is, in whole per cent of the duration. */
export function periodic(earned: Shape['earned']): { added: number[]; peak: number; peakAt: number } {
  // The first period also holds what a curve has earned before it starts.
  const reached = [0, ...sampled(periods, earned).slice(1)];
  const added = reached.slice(1).map((value, period) => value - reached[period]);
  const peak = added.indexOf(Math.max(...added));
  return { added, peak, peakAt: roundTo(((peak + 0.5) / periods) * 100, 0) };
}
