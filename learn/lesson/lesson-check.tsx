/*
 * Runs the question at the end of a lesson from the first try to the explanation. OpenCheck takes
 * an answer or a reveal, saves it through check-attempts and then calls onSettled. LessonCheck
 * thereupon reads the attempt back from the store, keeps it in local state and swaps to
 * AnsweredCheck. The saving has to come before the settling, as the result is taken from the saved
 * record.
 */
import { useState } from 'react';
import type { CourseLesson } from '../content/records';
import { Callout } from '../pieces/callout';
import { ChoiceAnswer } from '../pieces/choice-answer';
import { scrollOnArrival, showOnArrival } from '../pieces/focus';
import { Markup } from '../pieces/markup';
import { isWithin, NumberAnswer } from '../pieces/number-answer';
import { letter } from '../pieces/option-button';
import { useAfter } from '../pieces/use-after';
import { Verdict } from '../pieces/verdict';
import { courseStore, save, say, useSave } from '../state/course';
import type { CheckAttempt } from '../state/course-save';
import { attemptAt, isAnswered, recordAnswer, recordReveal } from './check-attempts';

/** The question at the end of a lesson, or what came of it. */
export function LessonCheck({ lesson }: { lesson: CourseLesson }) {
  const attempt = useSave((S) => attemptAt(S, lesson));
  // Needed for a check missed twice: isAnswered is false for it, so without this state the
  // question would stay open instead of giving way to the explanation. It lasts until the
  // component is built anew.
  const [settled, setSettled] = useState<CheckAttempt | null>(null);
  const settle = () => {
    // Read from the store, since the attempt of the enclosing render dates from before the answer
    // was saved.
    const attempt = attemptAt(courseStore.getState().S, lesson);
    setSettled(attempt);
    say(outcomeOf(attempt).lead);
  };
  if (settled) {
    return (
      <div ref={showOnArrival} tabIndex={-1}>
        <AnsweredCheck lesson={lesson} attempt={settled} />
      </div>
    );
  }
  // A check settled at an earlier visit is shown without the wrapper, so that opening the lesson
  // does not trigger showOnArrival.
  if (isAnswered(attempt)) return <AnsweredCheck lesson={lesson} attempt={attempt} />;
  return <OpenCheck lesson={lesson} onSettled={settle} />;
}

function OpenCheck({ lesson, onSettled }: { lesson: CourseLesson; onSettled: () => void }) {
  const { check } = lesson;
  const [feedback, setFeedback] = useState<Outcome & { text?: string }>();
  const after = useAfter();

  // The branch goes by the saved number of tries. On a later visit after two misses, another miss
  // is the third try, so it brings no hint and settles the check.
  const answer = (isRight: boolean) => {
    save((S) => recordAnswer(S, lesson, isRight));
    if (isRight) {
      onSettled();
    } else if (attemptAt(courseStore.getState().S, lesson).tries === 1) {
      setFeedback({ kind: 'hint', lead: 'Not right — try once more.', text: check.hint });
      say('Incorrect. A hint has been shown.');
    } else {
      setFeedback({ kind: 'no', lead: 'Still not right.', text: check.why });
      after(50, onSettled);
    }
  };
  // Set by a final miss alone; it blocks further input until onSettled has run.
  const isOver = feedback?.kind === 'no';

  return (
    <>
      <p className="question">
        <Markup text={check.q} />
      </p>
      {check.type === 'mcq' ? (
        <ChoiceAnswer opts={check.opts} a={check.a} isOver={isOver} onAnswer={answer} />
      ) : (
        <NumberAnswer
          label="Your numeric answer"
          unit={check.unit}
          disabled={isOver}
          onSubmit={(number) => {
            // An entry that is no number is not saved and costs no try.
            if (number === null) {
              setFeedback({ kind: 'hint', lead: 'Enter a number.' });
              say('Enter a number.');
            } else {
              answer(isWithin(number, check.a, check.tol));
            }
          }}
        />
      )}
      {feedback && (
        <div key={feedback.lead} ref={scrollOnArrival}>
          <Verdict kind={feedback.kind} lead={feedback.lead}>
            {feedback.text && <Markup text={feedback.text} />}
          </Verdict>
        </div>
      )}
      <button
        type="button"
        className="btn gh sm"
        disabled={isOver}
        onClick={() => {
          save((S) => recordReveal(S, lesson));
          onSettled();
        }}
      >
        Show the answer
      </button>
    </>
  );
}

function AnsweredCheck({ lesson: { check }, attempt }: { lesson: CourseLesson; attempt: CheckAttempt }) {
  const answer =
    check.type === 'mcq'
      ? `${letter(check.a)} — ${check.opts[check.a]}`
      : `${check.a}${check.unit ? ` ${check.unit}` : ''}`;
  return (
    <>
      <p className="question">
        <Markup text={check.q} />
      </p>
      <Verdict {...outcomeOf(attempt)}>
        {attempt.revealed && "Work through the reasoning below, then try the next lesson's check yourself."}
      </Verdict>
      <Callout kind="def" title="Why">
        <p>
          <b>Answer:</b> <Markup text={answer} />
        </p>
        <p>
          <Markup text={check.why} />
        </p>
      </Callout>
    </>
  );
}

interface Outcome {
  kind: 'ok' | 'no' | 'hint';
  lead: string;
}

/**
 * The reveal is tested first because a revealed attempt has ok false and would otherwise read as a
 * wrong answer. With tries 3 and ok true the lead is "Correct on attempt 3."
 */
function outcomeOf({ tries, ok, revealed }: CheckAttempt): Outcome {
  if (revealed) return { kind: 'hint', lead: 'Answer shown.' };
  if (!ok) return { kind: 'no', lead: 'Not answered correctly.' };
  return { kind: 'ok', lead: tries === 1 ? 'Correct — first attempt.' : `Correct on attempt ${tries}.` };
}
