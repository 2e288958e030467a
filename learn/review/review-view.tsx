/*
 * Shows the case of a review above its stages, so that the brief stays readable during a run. The
 * button starts `ReviewRun`, which takes the button's place and saves the progress itself; this
 * view only reads from the save whether the review is done.
 */
import { useState } from 'react';
import type { LevelReview } from '../content/records';
import { Blocks } from '../lesson/blocks';
import { Markup } from '../pieces/markup';
import { useSave } from '../state/course';
import { ReviewRun } from './review-run';
import './review.css';

/** The case of a level review, and the stages that are worked from it. */
export function ReviewView({ review }: { review: LevelReview }) {
  const { id, lvl, name, tag, intro, brief, stages } = review;
  // A review without an entry gives undefined, which counts as not done. This can turn true while
  // the run is still on screen, as the last right answer is saved before the result appears.
  const isDone = useSave(({ bosses }) => bosses[id]?.done === true);
  const [isRunning, setIsRunning] = useState(false);
  return (
    <>
      <header className="card">
        <div className="bosshd">
          <div>
            <h1>
              Level {lvl} review — {name[0] + name.slice(1).toLowerCase()}
            </h1>
            <p>
              <Markup text={tag} />
            </p>
          </div>
          <p>
            {stages.length} stages · worked case
            {isDone && (
              <>
                {' · '}
                <b className="completed">COMPLETED</b>
              </>
            )}
          </p>
        </div>
        <p>
          <Markup text={intro} />
        </p>
      </header>
      <article className="card lb">
        <Blocks blocks={brief} />
      </article>
      {isRunning ? (
        <ReviewRun review={review} />
      ) : (
        <button type="button" className="btn" onClick={() => setIsRunning(true)}>
          {isDone ? 'Work through it again' : 'Start the review'}
        </button>
      )}
    </>
  );
}
