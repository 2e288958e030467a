/*
 * Runs one attempt from the draw to the result. A question judges its own answer, closes its
 * inputs and hands the verdict up to the attempt, which counts it, announces it, saves the score
 * after the last question and moves on after a pause. Score and place live only in this component,
 * so an attempt left halfway is not resumed.
 */
import { useState } from 'react';
import { wallClockNow } from '../../src/basics/time';
import { MASTER } from '../content/final-bank';
import type { FinalQuestion } from '../content/records';
import { ArrivingCard } from '../pieces/arriving-card';
import { ChoiceAnswer } from '../pieces/choice-answer';
import { Markup } from '../pieces/markup';
import { isWithin, NumberAnswer } from '../pieces/number-answer';
import { QuestionCard } from '../pieces/question-card';
import { useAfter } from '../pieces/use-after';
import { Verdict } from '../pieces/verdict';
import { go, save, say } from '../state/course';
import { drawQuestions, passMark, questionCount, recordFinal } from './final-results';

/** The questions of one attempt, each answered once, and what came of it. */
export function FinalAttempt({ onAgain }: { onAgain: () => void }) {
  // The initialiser draws once for each mount. Drawing in the body would reshuffle the questions
  // at every render, such as when the score changes.
  const [questions] = useState(() => drawQuestions(MASTER));
  const [place, setPlace] = useState(0);
  const [score, setScore] = useState(0);
  const after = useAfter();

  const answer = (isRight: boolean) => {
    // `score` keeps its old value until the next render, so the new total is held here for saving:
    // with 23 right before it, a right last answer records 24, which is a pass.
    const scored = score + Number(isRight);
    setScore(scored);
    say(isRight ? 'Correct.' : 'Incorrect.');
    // The last answer counts also when the learner leaves before the result is shown.
    const now = wallClockNow();
    if (place === questions.length - 1) save((S) => recordFinal(S, scored, now));
    // The longer wait leaves the verdict on a wrong answer in view for longer.
    after(isRight ? 420 : 900, () => setPlace(place + 1));
  };

  // After the last answer, place equals the length. This check has to come first, since there is
  // no question at that place.
  if (place === questions.length) return <Result score={score} onAgain={onAgain} />;
  // The key gives each question a fresh component. Without it, the verdict on one question would
  // carry over and keep the next one closed.
  return <Question key={place} question={questions[place]} place={place} score={score} onAnswer={answer} />;
}

interface QuestionProps {
  question: FinalQuestion;
  place: number;
  score: number;
  onAnswer: (isRight: boolean) => void;
}

function Question({ question, place, score, onAnswer }: QuestionProps) {
  // Null means not answered yet, which differs from false, a wrong answer.
  const [isRight, setIsRight] = useState<boolean | null>(null);
  const isOver = isRight !== null;
  const answer = (isRight: boolean) => {
    setIsRight(isRight);
    onAnswer(isRight);
  };
  // The share counts finished questions, from 0 to 29/30. A number field submitted with null is
  // not judged, so the question stays open.
  return (
    <QuestionCard
      title={`Question ${place + 1} of ${questionCount}`}
      score={`${score} correct`}
      share={place / questionCount}
      question={<Markup text={question.q} />}
    >
      {question.type === 'mcq' ? (
        <ChoiceAnswer opts={question.opts} a={question.a} isOver={isOver} onAnswer={answer} />
      ) : (
        <NumberAnswer
          label="Answer"
          disabled={isOver}
          onSubmit={(number) => number !== null && answer(isWithin(number, question.a, question.tol))}
        />
      )}
      {isOver && <Verdict kind={isRight ? 'ok' : 'no'} lead={isRight ? 'Correct.' : 'Incorrect.'} />}
    </QuestionCard>
  );
}

function Result({ score, onAgain }: { score: number; onAgain: () => void }) {
  // Judges this attempt alone: 24 passes and 23 does not, even if an earlier attempt passed.
  const isPassed = score >= passMark;
  return (
    <ArrivingCard
      tone={isPassed ? 'grn' : 'amb'}
      lead={
        <>
          <h2>{isPassed ? 'Final assessment passed' : 'Not passed this time'}</h2>
          <p>
            You scored <b>{score}</b> of {questionCount}
            {isPassed
              ? '.'
              : `; the pass mark is ${passMark}. Revisit the lessons behind the questions you missed and take it again.`}
          </p>
        </>
      }
    >
      {isPassed ? (
        <button type="button" className="btn" onClick={() => go('cert')}>
          Certificate →
        </button>
      ) : (
        <button type="button" className="btn" onClick={onAgain}>
          Take it again
        </button>
      )}
    </ArrivingCard>
  );
}
