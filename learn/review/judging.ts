import type { ReviewStage } from '../content/records';
import { isWithin } from '../pieces/number-answer';

/** Whether an answer is right; a text says what is missing before it can be judged. */
export type Judgement = boolean | string;

export type StageOf<Type extends ReviewStage['type']> = Extract<ReviewStage, { type: Type }>;

export function judgeNumber({ a, tol }: StageOf<'calc'>, answer: number | null): Judgement {
  return answer === null ? 'Enter a number.' : isWithin(answer, a, tol);
}

/** An empty box beside filled ones is a wrong answer. */
export function judgeNumbers({ parts, tol }: StageOf<'calcs'>, answers: (number | null)[]): Judgement {
  if (answers.every((answer) => answer === null)) return 'Fill in every box.';
  return parts.every(({ a }, place) => {
    const answer = answers[place];
    return answer !== null && isWithin(answer, a, tol);
  });
}

/** Takes the place of the chosen option in each part. */
export function judgeChoices({ parts }: StageOf<'mcqs'>, chosen: (number | null)[]): Judgement {
  if (chosen.includes(null)) return 'Answer every part.';
  return parts.every(({ a }, place) => chosen[place] === a);
}

export function judgeSelection({ pick, a }: StageOf<'multi'>, selected: number[]): Judgement {
  if (selected.length !== pick) return `Select exactly ${pick}.`;
  return a.every((place) => selected.includes(place));
}

/** The selection after a click on an option. Once enough are selected, only one of them can be clicked, to free a place. */
export function toggled({ pick }: StageOf<'multi'>, selected: number[], place: number): number[] {
  if (selected.includes(place)) return selected.filter((other) => other !== place);
  return selected.length < pick ? [...selected, place] : selected;
}
