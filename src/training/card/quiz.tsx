import { classNames } from '../../ui/class-names';
import type { StepQuiz } from '../lesson';

interface QuizProps {
  quiz: StepQuiz;
  /** The place of the chosen option; null until there is one. */
  chosen: number | null;
  onChoose: (option: number) => void;
}

/** A question of a lesson. The first answer counts, and is explained. */
export function Quiz({ quiz: { q, options, answer, explain }, chosen, onChoose }: QuizProps) {
  const isAnswered = chosen !== null;
  const judgement = (option: number) => {
    if (!isAnswered) return null;
    return option === answer ? 'right' : option === chosen ? 'wrong' : null;
  };
  return (
    <div className="lesson-quiz">
      <p>
        <b>{q}</b>
      </p>
      {options.map((text, option) => (
        <button
          key={text}
          type="button"
          className={classNames(judgement(option))}
          disabled={isAnswered && !judgement(option)}
          // The chosen one keeps the focus.
          aria-disabled={isAnswered}
          aria-pressed={option === chosen}
          onClick={() => isAnswered || onChoose(option)}
        >
          {text}
        </button>
      ))}
      {isAnswered && (
        <p>
          <b>{chosen === answer ? 'Correct. ' : 'Not quite. '}</b>
          {explain}
        </p>
      )}
    </div>
  );
}
