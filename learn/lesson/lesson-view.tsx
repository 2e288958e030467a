/*
 * Lays out a lesson: its heading with the place in the level, its body, its question and the links
 * to its neighbours. The section with the question is also what useReadCredit watches, so the
 * lesson is saved as read when that section nears the window. LessonView counts within the level,
 * whereas LessonLinks counts across the whole course.
 */
import { useRef, useState } from 'react';
import { LESSONS, lessonsOf } from '../content/lessons';
import type { CourseLesson } from '../content/records';
import { bossOf } from '../content/reviews';
import { courseStore, go } from '../state/course';
import { Blocks } from './blocks';
import { LessonCheck } from './lesson-check';
import { useReadCredit } from './read-credit';
import './lesson.css';

/** One lesson with its question, and the ways on from there. */
export function LessonView({ lesson }: { lesson: CourseLesson }) {
  const { id, lvl, t, sub, body } = lesson;
  const level = lessonsOf(lvl);
  // indexOf compares objects, so the lesson must be the very record from the content list; a copy
  // would give -1.
  const place = level.indexOf(lesson);
  // Taken once on opening, so the tag does not appear in mid-visit when the credit is saved.
  const [wasRead] = useState(() => courseStore.getState().S.read[id]);
  const question = useRef<HTMLElement>(null);
  // In a window 800 px high, the credit comes once the top of the section is at less than 840 px.
  useReadCredit(id, question);
  return (
    <>
      <header className="card">
        <div className="rowbtns">
          <span className={`pill l${lvl}`}>
            Level {lvl} · {place + 1} of {level.length}
          </span>
          {wasRead && <span className="pill done">✓ read</span>}
        </div>
        <h1>{t}</h1>
        <p className="muted">{sub}</p>
      </header>
      <article className="card lb">
        <Blocks blocks={body} />
      </article>
      <section className="qbox" ref={question} aria-label="Check yourself">
        <header>
          <b>Check yourself</b>
          <span>one question on this lesson</span>
        </header>
        <div className="qbody">
          <LessonCheck lesson={lesson} />
        </div>
      </section>
      <LessonLinks lesson={lesson} isLast={place === level.length - 1} />
    </>
  );
}

function LessonLinks({ lesson, isLast }: { lesson: CourseLesson; isLast: boolean }) {
  const place = LESSONS.indexOf(lesson);
  // At the first lesson the index is -1 and at the last one it lies past the end; both give
  // undefined and leave out the button.
  const previous = LESSONS[place - 1];
  const next = LESSONS[place + 1];
  return (
    <nav className="card rowbtns" aria-label="Other lessons">
      {previous && (
        <button type="button" className="btn sec" onClick={() => go(`lesson:${previous.id}`)}>
          ← Previous
        </button>
      )}
      <button type="button" className="btn gh" onClick={() => go('home')}>
        Course map
      </button>
      <span className="gap" />
      {next && (
        <button type="button" className="btn" onClick={() => go(`lesson:${next.id}`)}>
          Next lesson →
        </button>
      )}
      {isLast && (
        <button type="button" className="btn sec" onClick={() => go(`boss:${bossOf(lesson.lvl).id}`)}>
          Level {lesson.lvl} review →
        </button>
      )}
    </nav>
  );
}
