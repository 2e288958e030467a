/*
 * Leads the learner through one review and saves what was achieved. `ReviewRun` holds the place
 * and the count of stages right at the first try; `Stage` holds what concerns one stage only. An
 * answer reaches `Stage` already judged: a right one is saved at once through `onRight`, but the
 * run moves on only when the button calls `onDone`. Past the last stage, `Completion` shows the
 * result and the way onward.
 */
import { useState } from 'react';
import { LESSONS } from '../content/lessons';
import type { LevelReview, ReviewStage } from '../content/records';
import { ArrivingCard } from '../pieces/arriving-card';
import { focusOnArrival, scrollOnArrival } from '../pieces/focus';
import { Kpi, Tiles } from '../pieces/kpi';
import { Markup, plainText } from '../pieces/markup';
import { useAfter } from '../pieces/use-after';
import { Verdict } from '../pieces/verdict';
import { go, save, say, useSave } from '../state/course';
import { allBossesDone } from '../state/progress';
import type { Judgement } from './judging';
import { recordReview, recordStage } from './review-results';
import { isLockedByAnswer, StageAnswers } from './stage-answers';

/** The stages of a review one after another, each until it is answered right. Only a completed run is recorded. */
export function ReviewRun({ review }: { review: LevelReview }) {
  const { id, stages } = review;
  // `Date.now` is handed over uncalled, so React calls it on the first render and keeps that
  // moment for the whole run.
  const [startedAt] = useState(Date.now);
  const [place, setPlace] = useState(0);
  const [firstTime, setFirstTime] = useState(0);

  const recordRight = () => {
    save((S) => recordStage(S, id, place));
    // Whole seconds, rounded down: 90,700 milliseconds give 90.
    const seconds = Math.floor((Date.now() - startedAt) / 1000);
    // Also for a learner who leaves before the result is shown.
    if (place === stages.length - 1) save((S) => recordReview(S, id, seconds));
  };
  const goOn = (isFirstTime: boolean) => {
    if (isFirstTime) setFirstTime(firstTime + 1);
    // After the last stage this equals `stages.length`, which names no stage and brings up
    // `Completion`.
    setPlace(place + 1);
  };

  if (place === stages.length) return <Completion review={review} firstTime={firstTime} />;
  // The key gives each place a new `Stage`. Without it, the right judgement of one stage would
  // still stand when the next appears.
  return <Stage key={place} review={review} place={place} onRight={recordRight} onDone={goOn} />;
}

interface StageProps {
  review: LevelReview;
  place: number;
  onRight: () => void;
  onDone: (isFirstTime: boolean) => void;
}

function Stage({ review: { stages }, place, onRight, onDone }: StageProps) {
  const stage = stages[place];
  const isLast = place === stages.length - 1;
  const [judgement, setJudgement] = useState<Judgement | null>(null);
  const [hasMissed, setHasMissed] = useState(false);
  // How often the stage has begun anew. As the key of the card it makes React rebuild the controls
  // with empty answers, while the state here, outside the card, lives on.
  const [drawn, setDrawn] = useState(0);
  const after = useAfter();

  const answer = (judged: Judgement) => {
    setJudgement(judged);
    // Has to come before the test for a right answer, since a text that is not empty is truthy as
    // well. An incomplete answer does not count as a miss.
    if (typeof judged === 'string') {
      say(judged);
    } else if (judged) {
      say(`Correct. ${plainText(stage.why)}`);
      onRight();
    } else {
      say('Incorrect. Work it again.');
      // Survives every redraw, so a stage that was missed once no longer counts as right first
      // time.
      setHasMissed(true);
      // The marks stay in sight for 1.6 seconds before new controls replace the locked ones. For
      // the other kinds the learner can try again in the same controls.
      if (isLockedByAnswer(stage)) after(1600, drawAfresh);
    }
  };
  const drawAfresh = () => {
    // The new controls would be locked from the start if the old judgement still stood.
    setJudgement(null);
    setDrawn((times) => times + 1);
  };

  return (
    <ArrivingCard
      key={drawn}
      isRedrawn={drawn > 0}
      lead={
        <>
          <h2>
            Stage {place + 1} of {stages.length}
          </h2>
          <StageBar place={place} count={stages.length} />
          <p className="question">
            <Markup text={stage.q} />
          </p>
        </>
      }
    >
      <StageAnswers stage={stage} judgement={judgement} onAnswer={answer} />
      {judgement !== null && (
        <div key={String(judgement)} ref={scrollOnArrival}>
          <Feedback stage={stage} judgement={judgement} />
          {judgement === true && (
            <button type="button" className="btn" ref={focusOnArrival} onClick={() => onDone(!hasMissed)}>
              {isLast ? 'Finish' : 'Next stage →'}
            </button>
          )}
        </div>
      )}
    </ArrivingCard>
  );
}

/**
 * The explanation in `why` appears only with a right answer; a wrong one is told just how to go
 * on.
 */
function Feedback({ stage, judgement }: { stage: ReviewStage; judgement: Judgement }) {
  if (typeof judgement === 'string') return <Verdict kind="hint" lead={judgement} />;
  if (judgement) {
    return (
      <Verdict kind="ok" lead="Correct.">
        <Markup text={stage.why} />
      </Verdict>
    );
  }
  return (
    <Verdict kind="no" lead="Not right yet.">
      {isLockedByAnswer(stage)
        ? 'The stage resets in a moment — work it again from the brief above.'
        : 'Check the brief above and work it again.'}
    </Verdict>
  );
}

/**
 * At place 2 of 6, two segments are done, one is current and three are plain. The heading already
 * gives the same numbers to a screen reader.
 */
function StageBar({ place, count }: { place: number; count: number }) {
  return (
    <div className="stage" aria-hidden>
      {Array.from({ length: count }, (_, segment) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: segments never move
        <i key={segment} className={segment < place ? 'ok' : segment === place ? 'on' : undefined} />
      ))}
    </div>
  );
}

function Completion({ review: { lvl, stages }, firstTime }: { review: LevelReview; firstTime: number }) {
  const areAllDone = useSave(allBossesDone);
  // The first lesson one level up, or undefined after the highest level. Then the button leads to
  // the final assessment if all reviews are done, and otherwise home.
  const next = LESSONS.find((lesson) => lesson.lvl === lvl + 1);
  return (
    <ArrivingCard tone="grn" lead={<h2>Level {lvl} review completed</h2>}>
      <Tiles>
        <Kpi k="Stages" v={`${stages.length} / ${stages.length}`} tone="good" />
        <Kpi k="Right first time" v={`${firstTime} / ${stages.length}`} />
      </Tiles>
      {next && <p>Continue with Level {next.lvl}.</p>}
      {!next && areAllDone && <p>All four level reviews are done. The final assessment is next.</p>}
      <button
        type="button"
        className="btn"
        onClick={() => go(next ? `lesson:${next.id}` : areAllDone ? 'master' : 'home')}
      >
        Continue
      </button>
    </ArrivingCard>
  );
}
