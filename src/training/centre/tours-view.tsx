/*
 * Draws the tours in their groups, each with its state and a button, under the totals, and offers
 * the way to the course. What has been done and which lesson is running come from the training
 * store; a row starts a lesson there, or closes the catalogue to go on with the running one. The
 * helpers for counting and for the ids of groups are shared with the navigation of the learning
 * centre, so that its counters and jumps agree with what is listed.
 */
import { Check } from 'lucide-react';
import { counted } from '../../basics/texts';
import { useTraining } from '../../state/training-store';
import { classNames } from '../../ui/class-names';
import { askBeforeLoss } from '../../ui/dialogs/questions';
import { type TrainingLesson, trainingCourseGroups } from '../lesson';
import { trainingLessons } from '../tours/catalogue';

/** The steps that the card adds to those of a lesson: one before and one after them. */
const framingSteps = 2;

/**
 * Compares the exact name and keeps the order of the catalogue. A name that no lesson bears gives
 * an empty list.
 */
export function lessonsOf(group: string): readonly TrainingLesson[] {
  return trainingLessons.filter(({ course }) => course === group);
}

/** How many of some lessons have been done. */
export function countDone(lessons: readonly TrainingLesson[], done: Readonly<Record<string, boolean>>): number {
  // Goes by the lessons given: an id that `done` lacks counts as not done, and an entry for a
  // lesson outside the list adds nothing.
  return lessons.filter(({ id }) => done[id]).length;
}

/** The element that holds a group of lessons, by its place among them. */
export function groupId(place: number): string {
  // The first group has place 0 and the id learn-c0, though its heading says 1.
  return `learn-c${place}`;
}

/** All tours, and the way to the course. */
export function ToursView({ onShowCourse }: { onShowCourse: () => void }) {
  const done = useTraining.useValue((state) => state.done);
  const count = countDone(trainingLessons, done);
  const total = trainingLessons.length;
  const minutes = trainingLessons.reduce((sum, lesson) => sum + lesson.minutes, 0);
  const reset = async () => {
    // The store is asked only after the answer, so the reset works on its state at that moment. A
    // refusal leaves the progress as it is.
    if (await askBeforeLoss('Clear your tour progress?')) useTraining.getState().reset();
  };
  return (
    <>
      <section className="learn-card learn-intro">
        <div>
          <h1>Learn Vantrel on the live application</h1>
          <p>
            Each tour opens the 220 kV GIS sample and walks you through the real screens, one step at a time. {total}{' '}
            tours, about {minutes} minutes in all. For planning theory, from CPM to delay analysis, open the Planning
            &amp; Controls course.
          </p>
        </div>
        <dl>
          <Figure label="Tours" value={`${count}/${total}`} />
          <Figure label="Minutes" value={minutes} />
          <Figure label="Courses" value={trainingCourseGroups.length} />
        </dl>
      </section>
      <button type="button" className="learn-card learn-course" onClick={onShowCourse}>
        <span className="learn-pill">Course</span>
        <b>Planning &amp; Controls</b>
        <span>
          Foundations, building the schedule, measure and control, commercial and forensic. 21 lessons with live tools,
          worked level reviews, a final assessment and a certificate of completion.
        </span>
      </button>
      {trainingCourseGroups.map((group, place) => (
        <section key={group} id={groupId(place)} className="learn-group">
          <h2>
            {place + 1}. {group}
          </h2>
          {lessonsOf(group).map((lesson) => (
            <LessonRow key={lesson.id} lesson={lesson} isDone={done[lesson.id] === true} />
          ))}
        </section>
      ))}
      <section className="learn-card learn-hint">
        <p>The tour card moves out of the way of what it points at; minimise it to see the whole screen.</p>
        {count > 0 && (
          <button type="button" className="learn-button quiet" onClick={() => void reset()}>
            Reset tours
          </button>
        )}
      </section>
    </>
  );
}

function Figure({ label, value }: { label: string; value: string | number }) {
  return (
    <div>
      <dt>{label}</dt>
      <dd>{value}</dd>
    </div>
  );
}

function LessonRow({ lesson, isDone }: { lesson: TrainingLesson; isDone: boolean }) {
  const { id, title, summary, level, minutes } = lesson;
  // A lesson with 10 steps of its own is shown as 12.
  const steps = lesson.steps.length + framingSteps;
  // `step` counts from 0 and is shown from 1: in a lesson of 12 steps, 0 reads 1 and 11 reads 12,
  // and anything beyond stays at 12. Null means that another lesson or none is running, so the row
  // offers Start or Review.
  const runningStep = useTraining.useValue(({ lessonId, step }) =>
    lessonId === id ? Math.min(step + 1, steps) : null,
  );
  // Resume calls only openCatalog; start is for a lesson that is not running.
  const { openCatalog, start } = useTraining.getState();
  return (
    <article className={classNames('learn-lesson', isDone && 'done', runningStep !== null && 'running')}>
      <span className={`learn-pill ${level.toLowerCase()}`}>{level}</span>
      <div>
        <h3>{title}</h3>
        <p>{summary}</p>
      </div>
      <span className="learn-length">
        {minutes} min · {counted(steps, 'step')}
      </span>
      <span className="learn-tick">{isDone && <Check size={18} role="img" aria-label="Completed" />}</span>
      {runningStep !== null ? (
        <button type="button" className="learn-button" onClick={() => openCatalog(false)}>
          Resume (step {runningStep})
        </button>
      ) : (
        <button type="button" className={classNames('learn-button', isDone && 'quiet')} onClick={() => start(id)}>
          {isDone ? 'Review' : 'Start'}
        </button>
      )}
    </article>
  );
}
