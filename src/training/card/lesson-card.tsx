/*
 * Shows the running lesson as a card over the application, or as a pill while it is minimised. The
 * store holds the lesson and the number of the step; RunningLesson turns that number into a step,
 * takes its box and marks from useCurrentStep, and lets stepState decide from the marks which
 * buttons are offered. Back, Next, Skip and the timer write a new number to the store, which draws
 * the card again. The last answer, a failed attempt and the lesson's memory live in the component
 * and go with it.
 */
import { ArrowUpLeft, Check, CircleAlert, GraduationCap, List, Minus, MousePointerClick, X } from 'lucide-react';
import { type ReactNode, useEffect, useState } from 'react';
import { useTraining } from '../../state/training-store';
import { classNames } from '../../ui/class-names';
import { IconButton } from '../../ui/controls/icon-button';
import { ToolButton } from '../../ui/controls/tool-button';
import { swallowSecondClick } from '../../ui/second-click';
import { type LessonMemory, type StepContext, type StepNeed, stepContext, type TrainingLesson } from '../lesson';
import { trainingLessons } from '../tours/catalogue';
import { useCurrentStep, useRedrawing } from './current-step';
import { cardSteps } from './framing-steps';
import { useKeptFocus } from './kept-focus';
import './lesson-card.css';
import type { Box } from './placement';
import { Quiz } from './quiz';
import { lessonShare, stepState } from './step-state';
import { fieldInUse, useWatchedTyping } from './typing';
import { usePlacement } from './use-placement';

/** How long a step that has just been done stays in view. */
const praiseMs = 1100;

/** Runs the current lesson over the application, one step at a time. */
export function LessonCard() {
  const lessonId = useTraining.useValue((state) => state.lessonId);
  const isBegun = useTraining.useValue(({ step }) => step >= 0);
  const place = trainingLessons.findIndex(({ id }) => id === lessonId);
  // An id that is not in the catalogue gives -1 and has to be turned away here, since at(-1 + 1)
  // would offer the first lesson as the next one. After the last lesson, at() gives undefined, and
  // the last button then reads “Finish”.
  if (place < 0 || !isBegun) return null;
  return <RunningLesson lesson={trainingLessons[place]} next={trainingLessons.at(place + 1)} />;
}

function RunningLesson({ lesson, next }: { lesson: TrainingLesson; next: TrainingLesson | undefined }) {
  const [steps] = useState(() => cardSteps(lesson, next));
  // One object serves all steps while the lesson is mounted, so a step can find what an earlier
  // one has left in it. Writing to it draws nothing again.
  const [mem] = useState<LessonMemory>({});
  // What is stored may have been written for a longer lesson.
  const place = useTraining.useValue(({ step }) => Math.min(step, steps.length - 1));
  const isMinimized = useTraining.useValue(({ minimized }) => minimized);
  // The answer carries its place, so another step counts as unanswered without any reset. Only the
  // latest answer is kept.
  const [answer, setAnswer] = useState<{ place: number; option: number } | null>(null);
  // No step has the place -1, so it stands for “nothing has failed”.
  const [failedAt, setFailedAt] = useState(-1);
  const step = steps[place];
  const isLast = place === steps.length - 1;
  const { box, missing, ...marks } = useCurrentStep(step, place, mem);
  const state = stepState(step, { ...marks, isMissing: missing !== undefined, isAnswered: answer?.place === place });
  const card = usePlacement(box, isMinimized);
  const focusEvents = useKeptFocus(isMinimized);
  useRedrawing();
  useWatchedTyping();

  // Only a result of exactly false counts as failed; an action that returns nothing has succeeded.
  // The place is that of the drawing in which the button was pressed, so a slow action that fails
  // after the user has gone on does not put its message under the new step.
  const attempt = async (action: (context: StepContext) => unknown) => {
    setFailedAt(-1);
    if ((await action(stepContext(mem))) === false) setFailedAt(place);
  };
  // For the buttons only. The timer below calls the store itself, as no click has led to it.
  const go = (to: number) => {
    useTraining.getState().go(to);
    swallowSecondClick();
  };
  // The lesson counts as finished once its last step is reached, not when the last button is
  // pressed. This also runs while the card is minimised.
  useEffect(() => {
    if (isLast) useTraining.getState().finish(lesson.id);
  }, [isLast, lesson]);
  // Leaves a step that has just been done in view for praiseMs, then goes on, unless the user is
  // still typing: then it looks again after the same time. With the last key pressed 1000 ms after
  // the start, the looks at 1100 and 2200 ms find the field in use (100 and 1200 ms are below its
  // 1500), and the one at 3300 ms goes on.
  useEffect(() => {
    if (!state.movesOn) return;
    const moveOn = () => {
      if (fieldInUse()) timer = setTimeout(moveOn, praiseMs);
      else useTraining.getState().go(place + 1);
    };
    // moveOn puts each new timer into the same variable, so the cleanup stops the latest one.
    // Otherwise a step that the user has left could still move the lesson.
    let timer = setTimeout(moveOn, praiseMs);
    return () => clearTimeout(timer);
  }, [state.movesOn, place]);

  // This has to come after all hooks, whose number must not change between drawings. It also means
  // that steps are still followed, and moved on from, behind the pill.
  if (isMinimized) return <Pill title={lesson.title} place={place} count={steps.length} {...focusEvents} />;
  // Back and Next are aria-disabled instead of disabled, which lets them keep the focus, so their
  // handlers check the condition again. The key on the text has React build it anew for each step,
  // while the live region around it stays, as screen readers need in order to announce the change.
  return (
    <>
      {/* What is ringed may lie under another screen. */}
      {box && !missing && <Spotlight box={box} />}
      <section
        ref={card}
        className="lesson-card"
        role="dialog"
        aria-label={`Training: ${lesson.title}`}
        {...focusEvents}
      >
        <header>
          <GraduationCap size={17} aria-hidden />
          <h2>{lesson.title}</h2>
          <span className="lesson-count">
            {place + 1} / {steps.length}
          </span>
          <IconButton icon={Minus} title="Minimise" onClick={() => useTraining.getState().setMinimized(true)} />
          <IconButton icon={List} title="All lessons" onClick={() => useTraining.getState().openCatalog()} />
          <IconButton icon={X} title="Leave training" onClick={() => useTraining.getState().exit()} />
        </header>
        <progress aria-label="Progress" value={lessonShare(place, steps.length, marks.isSeen)} />
        <div className="lesson-live" aria-live="polite">
          <div key={place} className="lesson-text">
            <h3>{step.title}</h3>
            {step.body(stepContext(mem))}
            {missing && !marks.isSeen ? (
              <Missing need={missing} onBring={() => void attempt(missing.bring)} />
            ) : (
              step.task && <Task label={state.taskLabel} text={step.task} isDone={marks.isSeen} />
            )}
            {failedAt === place && !marks.isSeen && (
              <p className="muted">Nothing has been changed. Try it yourself, or go on without it.</p>
            )}
            {step.quiz && (
              <Quiz
                quiz={step.quiz}
                chosen={answer?.place === place ? answer.option : null}
                onChoose={(option) => setAnswer({ place, option })}
              />
            )}
          </div>
        </div>
        <footer>
          <button
            type="button"
            className="tb framed"
            title="Previous step"
            aria-disabled={place === 0}
            onClick={() => place > 0 && go(place - 1)}
          >
            Back
          </button>
          <span className="spacer" />
          {state.canShowMe && (
            <ToolButton label="Show me" title="Do this step for me" onClick={() => void attempt(step.showMe!)} />
          )}
          {state.canSkip && (
            <button type="button" className="link" title="Skip this task" onClick={() => go(place + 1)}>
              Skip
            </button>
          )}
          {isLast ? (
            <LastButtons next={next} />
          ) : (
            <button
              type="button"
              className="tb primary"
              data-autofocus
              aria-disabled={!state.canGoOn}
              onClick={() => state.canGoOn && go(place + 1)}
            >
              Next
            </button>
          )}
        </footer>
      </section>
    </>
  );
}

function LastButtons({ next }: { next: TrainingLesson | undefined }) {
  const { exit, openCatalog, start } = useTraining.getState();
  const showAll = () => {
    // Here the lesson is left before the catalogue opens, whereas the list button in the card's
    // header opens it without leaving.
    exit();
    openCatalog();
  };
  return (
    <>
      <ToolButton label="All lessons" onClick={showAll} />
      <button type="button" className="tb primary" data-autofocus onClick={() => (next ? start(next.id) : exit())}>
        {next ? 'Next lesson' : 'Finish'}
      </button>
    </>
  );
}

function Task({ label, text, isDone }: { label: string; text: ReactNode; isDone: boolean }) {
  // The label and isDone both follow from isSeen, so the tick does not appear beside “Your turn”.
  const Icon = isDone ? Check : MousePointerClick;
  return (
    <p className={classNames('lesson-task', isDone && 'done')}>
      <Icon size={16} aria-hidden />
      <span>
        <b>{label}</b> {text}
      </span>
    </p>
  );
}

/** Takes the place of the task while that cannot be done. */
function Missing({ need: { missing, button }, onBring }: { need: StepNeed; onBring: () => void }) {
  // The button runs the need's bring through attempt, so a result of false shows the same note as
  // a failed “Show me”.
  return (
    <p className="lesson-task">
      <CircleAlert size={16} aria-hidden />
      <span>{missing}</span>
      <ToolButton label={button} onClick={onBring} />
    </p>
  );
}

/**
 * The pill takes the same focus handlers as the card, which lets the keyboard focus pass between
 * the two. useKeptFocus finds the pill by its class lesson-pill.
 */
interface PillProps extends ReturnType<typeof useKeptFocus> {
  title: string;
  place: number;
  count: number;
}

function Pill({ title, place, count, ...focusEvents }: PillProps) {
  const restore = () => useTraining.getState().setMinimized(false);
  return (
    <button type="button" className="lesson-pill painted" onClick={restore} {...focusEvents}>
      <GraduationCap size={17} aria-hidden />
      <span>{title}</span>
      <span>
        {' · step '}
        {place + 1}/{count}
      </span>
      <ArrowUpLeft size={15} aria-hidden />
    </button>
  );
}

/** Rings what the step speaks of, within the window. */
function Spotlight({ box }: { box: Box }) {
  // Each edge is moved out by this many pixels and then cut at the window, so a ring at the border
  // gets narrower instead of shifting. A box at left 2 with a width of 100 gives 0 to 108, not -4
  // to 108.
  const grown = 6;
  const left = Math.max(0, box.left - grown);
  const top = Math.max(0, box.top - grown);
  const right = Math.min(innerWidth, box.left + box.width + grown);
  const bottom = Math.min(innerHeight, box.top + box.height + grown);
  return <div className="lesson-spotlight painted" style={{ left, top, width: right - left, height: bottom - top }} />;
}
