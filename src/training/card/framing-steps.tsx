/*
 * Frames a lesson with an opening step, which brings the app into the state that the lesson needs,
 * and a closing one, which sums it up. The opening step builds its task, its check and its help
 * from the same two needs, a layout and the sample project, either of which may be absent. Both
 * steps list the same goals.
 */
import { CircleCheckBig } from 'lucide-react';
import { showLayout } from '../../panes/layout-switch';
import { isSampleOpen, layoutModeLabels, type TrainingLesson, type TrainingStep } from '../lesson';
import { openSample } from '../tours/needs';
import { layoutSwitch } from '../tours/screen';

/** The steps of a lesson as its card shows them, between the one that prepares it and the one that closes it. */
export function cardSteps(lesson: TrainingLesson, next: TrainingLesson | undefined): readonly TrainingStep[] {
  return [getReadyStep(lesson), ...lesson.steps, lessonCompleteStep(lesson, next)];
}

function getReadyStep({ summary, learn, needs }: TrainingLesson): TrainingStep {
  const { mode, sample } = needs;
  const tasks = [
    sample && 'Open the 220 kV GIS sample project',
    mode && `switch to the ${layoutModeLabels[mode]} layout`,
  ].filter(Boolean);
  // With both needs, the two tasks are joined by "and". With neither, the step has no task, and
  // the layout switch is its target only when no sample is needed.
  return {
    title: 'Get ready',
    ...(tasks.length > 0 && { task: tasks.join(' and ') }),
    ...(mode && !sample && { target: layoutSwitch }),
    // A need that is absent counts as met, so a lesson without needs is ready on entry.
    done: ({ s, cfg }) => (!sample || isSampleOpen(s)) && (!mode || (cfg.mode === mode && s.view === 'workspace')),
    showMe: ({ s }) => {
      // The layout comes first, so it is switched whatever comes of opening the sample.
      if (mode) showLayout(mode);
      return !sample || isSampleOpen(s) || openSample();
    },
    body: () => (
      <>
        <p>{summary}</p>
        <p>In this lesson you will:</p>
        <Goals learn={learn} />
        <p className="muted">
          Press <b>Show me</b> to get set up, or do it yourself. With no project open, the sample is the button in the
          middle of the screen.
        </p>
      </>
    ),
  };
}

/**
 * It has no `done`, so it is never seen as a finished task.
 */
function lessonCompleteStep({ title, learn }: TrainingLesson, next: TrainingLesson | undefined): TrainingStep {
  return {
    title: 'Lesson complete',
    body: () => (
      <>
        <p className="lesson-praise">
          <CircleCheckBig size={20} aria-hidden />
          <span>
            Well done: <b>{title}</b>
          </span>
        </p>
        <p>You practised:</p>
        <Goals learn={learn} />
        {next ? (
          <p>
            Next up: <b>{next.title}</b> ({next.minutes} min).
          </p>
        ) : (
          <p>That was the last lesson. The glossary in the training catalogue keeps every term for reference.</p>
        )}
      </>
    ),
  };
}

/**
 * The texts serve as keys, so no two goals of a lesson may be the same.
 */
function Goals({ learn }: Pick<TrainingLesson, 'learn'>) {
  return (
    <ul>
      {learn.map((goal) => (
        <li key={goal}>{goal}</li>
      ))}
    </ul>
  );
}
