/*
 * Renders the opening page from one saved record: a header with four figures of progress, a card
 * with the course map and a card with the exercises. HomeView reads the record from the store and
 * passes the same object to the map and to the exercises, so the sections of the page agree with
 * each other. It keeps no state of its own and saves nothing.
 */
import { LESSONS } from '../content/lessons';
import { BOSSES } from '../content/reviews';
import { Kpi } from '../pieces/kpi';
import { useSave } from '../state/course';
import { progressOf } from '../state/progress';
import { CourseMap } from './course-map';
import { Practice } from './practice';
import './home.css';

/** Where the course opens: how far the learner is, the map of the lessons, and the exercises. */
export function HomeView() {
  // The selector returns the whole record rather than a part, because both CourseMap and Practice
  // take all of it.
  const S = useSave((save) => save);
  // These two counts come ready from progressOf, while the tile for lessons counts the keys of
  // S.read itself.
  const { answered, reviews } = progressOf(S);
  return (
    <>
      <header className="card welcome">
        <div>
          <h1>Planning & Controls</h1>
          <p className="muted">
            Four levels, {LESSONS.length} lessons, live tools in the lessons: from the scope of a project to a claim.
          </p>
          <p>
            Read in order, or go straight to what you need on site tomorrow. Each level ends with a review. The final
            assessment leads to a certificate of completion.
          </p>
        </div>
        <div className="tiles">
          {/* Lessons that only another release has count here too. */}
          <Kpi k="Lessons" v={`${Object.keys(S.read).length}/${LESSONS.length}`} />
          <Kpi k="Checks answered" v={`${answered}/${LESSONS.length}`} />
          <Kpi k="Level reviews" v={`${reviews}/${BOSSES.length}`} />
          <Kpi k="Final" v={S.master.done ? 'Passed' : '–'} />
        </div>
      </header>
      <section className="card">
        <h2>Course map</h2>
        <p className="muted">
          Each box is a lesson. Green is read; amber is where to go next. The review at the end of each level checks the
          method with a worked case.
        </p>
        <CourseMap S={S} />
      </section>
      <section className="card">
        <h2>Practice</h2>
        <p className="muted">
          Here you apply the lessons: find the defects in an extract of a programme, put a process in order, decide what
          to do when the figures are awkward. The colour of a tag is that of the level to finish first. The exercises
          with calculators are inside the lessons.
        </p>
        <Practice S={S} />
      </section>
    </>
  );
}
