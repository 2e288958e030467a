import { buildingQuestions } from './final/building';
import { claimsQuestions } from './final/claims';
import { controllingQuestions } from './final/controlling';
import { foundationsQuestions } from './final/foundations';
import type { FinalQuestion } from './records';

/** The questions of the final assessment, in the order of the levels. Each attempt draws 30 of them. */
export const MASTER: FinalQuestion[] = [
  ...foundationsQuestions,
  ...buildingQuestions,
  ...controllingQuestions,
  ...claimsQuestions,
];
