/*
 * Draws the course as rows of buttons, one row for each level, with its lessons first and its
 * review last. Progress comes in through `S` and is only read here. A click hands a target such as
 * `lesson:` or `boss:` with an id to `go`.
 */
import { classNames } from '../../src/ui/class-names';
import { lessonsOf } from '../content/lessons';
import { type CourseLevel, LEVELS } from '../content/levels';
import type { CourseLesson } from '../content/records';
import { bossOf } from '../content/reviews';
import { go } from '../state/course';
import type { CourseSave } from '../state/course-save';

/** All lessons and reviews, level by level, with the next lesson of each level marked. */
export function CourseMap({ S }: { S: CourseSave }) {
  return (
    <>
      {LEVELS.map((level) => (
        <Level key={level.n} level={level} S={S} />
      ))}
      <ul className="legend">
        <li className="done">complete</li>
        <li className="next">next up</li>
        <li>not started</li>
      </ul>
    </>
  );
}

function Level({ level: { n, title, blurb }, S }: { level: CourseLevel; S: CourseSave }) {
  const lessons = lessonsOf(n);
  // The first unread lesson, even when later ones are read: with 1 and 3 read, it is 2. When all
  // are read it is undefined, which equals no lesson, so none is marked. Each level looks for its
  // own, so several can be marked at once.
  const next = lessons.find(({ id }) => !S.read[id]);
  return (
    <section className="level" aria-label={`Level ${n}`}>
      <header>
        <span className={`pill l${n}`}>Level {n}</span>
        <h3>{title}</h3>
        <p className="muted sm">{blurb}</p>
      </header>
      <div className="steps">
        {lessons.map((lesson, place) => (
          <LessonStep
            key={lesson.id}
            lesson={lesson}
            number={`${n}.${place + 1}`}
            isRead={S.read[lesson.id]}
            isNext={lesson === next}
          />
        ))}
        <ReviewStep level={n} S={S} />
      </div>
    </section>
  );
}

interface LessonStepProps {
  lesson: CourseLesson;
  number: string;
  /**
   * Undefined when the save has no entry for the lesson, which counts as unread.
   */
  isRead: boolean | undefined;
  isNext: boolean;
}

function LessonStep({ lesson: { id, t }, number, isRead, isNext }: LessonStepProps) {
  // The button shows only a number such as 2.3, made from the level and the place in its list, so
  // the title and the spoken label have to supply the name.
  return (
    <button
      type="button"
      className={classNames('step', isRead && 'done', isNext && 'next pulse')}
      title={t}
      aria-label={`Lesson ${number} — ${t}${isRead ? ', complete' : ''}`}
      onClick={() => go(`lesson:${id}`)}
    >
      {number}
    </button>
  );
}

function ReviewStep({ level, S }: { level: CourseLevel['n']; S: CourseSave }) {
  const { id, name } = bossOf(level);
  // A review without an entry in the save gives undefined here and is drawn as not done.
  const isDone = S.bosses[id]?.done;
  return (
    <button
      type="button"
      className={classNames('step review', isDone && 'done')}
      title={`Level ${level} review — ${name}`}
      onClick={() => go(`boss:${id}`)}
    >
      Level {level} review
      {isDone && (
        <>
          <span aria-hidden> ✓</span>
          <span className="sr">, completed</span>
        </>
      )}
    </button>
  );
}
