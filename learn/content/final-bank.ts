import type { ChoiceQuestion, NumberQuestion } from './course';
import { buildingQuestions } from './final/building';
import { claimsQuestions } from './final/claims';
import { controllingQuestions } from './final/controlling';
import { foundationsQuestions } from './final/foundations';

/** The questions of the final assessment, in the order of the levels. Each attempt draws 30 of them. */
export const MASTER: (ChoiceQuestion | NumberQuestion)[] = [
  ...foundationsQuestions,
  ...buildingQuestions,
  ...controllingQuestions,
  ...claimsQuestions,
];
