/*
 * Shows a sequence exercise: its heading and introduction, the builder, and a way back to the
 * skill tree. The builder knows nothing of the stored progress; it only reports whether the order
 * was perfect. That report is recorded here under the id of the exercise, through save, which
 * applies the change to the progress as it is stored then.
 */
import type { SequenceExercise } from '../content/sequences';
import { Markup } from '../pieces/markup';
import { go, save } from '../state/course';
import { SequenceBuilder } from './sequence-builder';
import { recordSequence } from './sequence-results';

/** The steps of a process, to be put in order. */
export function SequenceView({ exercise: { id, lvl, title, intro, items } }: { exercise: SequenceExercise }) {
  return (
    <>
      <header className="card">
        <span className={`pill l${lvl}`}>Sequence Builder</span>
        <h1>
          <Markup text={title} />
        </h1>
        <p>
          <Markup text={intro} />
        </p>
        <p className="muted xs">Drag to reorder, or focus an item and use the arrow keys.</p>
      </header>
      <div className="card">
        <SequenceBuilder items={items} onSubmit={(isPerfect) => save((S) => recordSequence(S, id, isPerfect))} />
      </div>
      <div className="card">
        <button type="button" className="btn gh" onClick={() => go('home')}>
          Back to the skill tree
        </button>
      </div>
    </>
  );
}
