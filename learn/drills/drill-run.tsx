import { useState } from 'react';
import { classNames } from '../../src/ui/class-names';
import type { DrillSet } from '../content/drills';
import { showOnArrival } from '../pieces/focus';
import { Kpi } from '../pieces/kpi';
import { Markup, plainText } from '../pieces/markup';
import { letter, OptionButton } from '../pieces/option-button';
import { ProgressBar } from '../pieces/progress-bar';
import { useAfter } from '../pieces/use-after';
import { Verdict } from '../pieces/verdict';
import { go, save, say } from '../state/course';
import { shuffled } from '../state/shuffled';
import { recordRun } from './drill-best';

interface DrillRunProps {
  drill: DrillSet;
  onAgain: () => void;
}

/** One pass through all questions of a set, in an order of its own. */
export function DrillRun({ drill, onAgain }: DrillRunProps) {
  const [questions] = useState(() => shuffled(drill.qs));
  const [place, setPlace] = useState(0);
  const [right, setRight] = useState(0);

  if (place === questions.length) return <DrillEnd right={right} of={questions.length} onAgain={onAgain} />;
  return (
    <DrillQuestion
      key={place}
      question={questions[place]}
      place={place}
      of={questions.length}
      right={right}
      onDone={(isRight) => {
        const total = right + (isRight ? 1 : 0);
        setRight(total);
        setPlace(place + 1);
        if (place + 1 === questions.length) save((S) => recordRun(S, drill, total));
      }}
    />
  );
}

interface DrillQuestionProps {
  question: DrillSet['qs'][number];
  place: number;
  of: number;
  right: number;
  onDone: (isRight: boolean) => void;
}

function DrillQuestion({ question: { q, o, a }, place, of, right, onDone }: DrillQuestionProps) {
  const [picked, setPicked] = useState<number | null>(null);
  const after = useAfter();
  const isWrong = picked !== null && picked !== a;

  const pick = (option: number) => {
    setPicked(option);
    if (option === a) {
      say('Right.');
      after(280, () => onDone(true));
    } else {
      say(`Incorrect. The right answer is ${letter(a)}.`);
    }
  };

  return (
    <section
      className="card drillcase"
      ref={showOnArrival}
      tabIndex={-1}
      aria-label={`Question ${place + 1} of ${of}: ${plainText(q)}`}
    >
      <div className="rowbtns">
        <b>
          {place + 1} of {of}
        </b>
        <span className="gap" />
        <span className="timer">{right} right</span>
      </div>
      <ProgressBar share={place / of} />
      <p className="drillquestion">
        <Markup text={q} />
      </p>
      {o.map((text, option) => (
        <OptionButton
          key={text}
          mark={letter(option)}
          text={text}
          judged={judgement(option, picked, a)}
          disabled={picked !== null}
          onClick={() => pick(option)}
        />
      ))}
      {isWrong && (
        <>
          <Verdict kind="no" lead="Incorrect.">
            The right answer is highlighted.
          </Verdict>
          <button type="button" className="btn" ref={showOnArrival} onClick={() => onDone(false)}>
            Next
          </button>
        </>
      )}
    </section>
  );
}

function judgement(option: number, picked: number | null, a: number): 'right' | 'wrong' | undefined {
  if (picked === null) return undefined;
  if (option === a) return 'right';
  return option === picked ? 'wrong' : undefined;
}

function DrillEnd({ right, of, onAgain }: { right: number; of: number; onAgain: () => void }) {
  const isPerfect = right === of;
  const heading = isPerfect ? 'All ten right' : 'Set finished';
  return (
    <section
      className={classNames('card', 'drillend', isPerfect && 'perfect')}
      ref={showOnArrival}
      tabIndex={-1}
      aria-label={`${heading}: ${right} of ${of} correct`}
    >
      <h2>{heading}</h2>
      <div className="out">
        <Kpi k="Correct" v={`${right} / ${of}`} tone={isPerfect ? 'good' : 'warn'} />
      </div>
      <div className="rowbtns">
        <button type="button" className="btn" onClick={onAgain}>
          Run it again
        </button>
        <button type="button" className="btn gh" onClick={() => go('drills')}>
          Back to drills
        </button>
      </div>
    </section>
  );
}
