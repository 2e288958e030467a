/*
 * Takes the learner through a shuffled set one question at a time and then shows the result.
 * DrillRun holds the order, the place and the count, while DrillQuestion knows only how its own
 * question was answered. An answer goes up through onAnswer at once, but onDone moves on later: by
 * itself after a right answer, by the Next button after a wrong one. The run is recorded with its
 * last answer, before DrillEnd appears.
 */
import { useState } from 'react';
import type { DrillSet } from '../content/drills';
import { ArrivingCard } from '../pieces/arriving-card';
import { ChoiceAnswer } from '../pieces/choice-answer';
import { showOnArrival } from '../pieces/focus';
import { Kpi, Tiles } from '../pieces/kpi';
import { Markup } from '../pieces/markup';
import { letter } from '../pieces/option-button';
import { QuestionCard } from '../pieces/question-card';
import { shuffled } from '../pieces/shuffled';
import { useAfter } from '../pieces/use-after';
import { Verdict } from '../pieces/verdict';
import { go, save, say } from '../state/course';
import { recordRun } from './drill-best';

interface DrillRunProps {
  drill: DrillSet;
  onAgain: () => void;
}

/** One pass through all questions of a set, in an order of its own. */
export function DrillRun({ drill, onAgain }: DrillRunProps) {
  // The initialiser runs when the component mounts and not on later renders; a shuffle on every
  // render would swap the question under the current place.
  const [questions] = useState(() => shuffled(drill.qs));
  // Runs from 0 up to the number of questions. That last value is no index but the sign that the
  // run is over.
  const [place, setPlace] = useState(0);
  const [right, setRight] = useState(0);

  const answer = (isRight: boolean) => {
    // setRight changes right only for the next render, so the new count is worked out here. With 9
    // right and a right tenth answer, 10 is recorded; reading right would record 9.
    const total = right + Number(isRight);
    setRight(total);
    // The last answer counts also when the learner leaves before the result is shown.
    if (place === questions.length - 1) save((S) => recordRun(S, drill, total));
  };

  if (place === questions.length) return <DrillEnd right={right} of={questions.length} onAgain={onAgain} />;
  // The key makes a new component for each place, so the next question starts unanswered instead
  // of inheriting isRight from the one before.
  return (
    <DrillQuestion
      key={place}
      question={questions[place]}
      place={place}
      of={questions.length}
      right={right}
      onAnswer={answer}
      onDone={() => setPlace(place + 1)}
    />
  );
}

interface DrillQuestionProps {
  question: DrillSet['qs'][number];
  place: number;
  of: number;
  right: number;
  onAnswer: (isRight: boolean) => void;
  onDone: () => void;
}

function DrillQuestion({ question: { q, o, a }, place, of, right, onAnswer, onDone }: DrillQuestionProps) {
  // Null means not answered yet. It must stay distinct from false, since only false brings up the
  // verdict and the Next button.
  const [isRight, setIsRight] = useState<boolean | null>(null);
  const after = useAfter();

  // A right answer stays in view for 280 ms before the run moves on. After a wrong one no timer
  // starts, so the learner has time to study the highlighted option.
  const answer = (isRight: boolean) => {
    setIsRight(isRight);
    onAnswer(isRight);
    if (isRight) after(280, onDone);
    say(isRight ? 'Correct.' : `Incorrect. The right answer is ${letter(a)}.`);
  };

  return (
    <QuestionCard
      title={`${place + 1} of ${of}`}
      score={`${right} right`}
      share={place / of}
      question={
        <b>
          <Markup text={q} />
        </b>
      }
    >
      <ChoiceAnswer opts={o} a={a} isOver={isRight !== null} onAnswer={answer} />
      {isRight === false && (
        <>
          <Verdict kind="no" lead="Incorrect.">
            The right answer is highlighted.
          </Verdict>
          <button type="button" className="btn" ref={showOnArrival} onClick={onDone}>
            Next
          </button>
        </>
      )}
    </QuestionCard>
  );
}

function DrillEnd({ right, of, onAgain }: { right: number; of: number; onAgain: () => void }) {
  const isPerfect = right === of;
  return (
    <ArrivingCard tone={isPerfect ? 'grn' : undefined} lead={<h2>{isPerfect ? 'All ten right' : 'Set finished'}</h2>}>
      <Tiles>
        <Kpi k="Correct" v={`${right} / ${of}`} tone={isPerfect ? 'good' : 'warn'} />
      </Tiles>
      <div className="rowbtns">
        <button type="button" className="btn" onClick={onAgain}>
          Run it again
        </button>
        <button type="button" className="btn gh" onClick={() => go('drills')}>
          Back to drills
        </button>
      </div>
    </ArrivingCard>
  );
}
