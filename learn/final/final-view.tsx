/*
 * Shows the terms of the assessment and the learner's standing, and below them either a start
 * button or the running attempt. The standing is read from the save, where a pass and the best
 * score outlast a worse retake.
 */
import { useState } from 'react';
import { useSave } from '../state/course';
import { allBossesDone } from '../state/progress';
import { FinalAttempt } from './final-attempt';
import { passMark, questionCount } from './final-results';

/** The final assessment, which opens the certificate. */
export function FinalView() {
  const { done, best } = useSave(({ master }) => master);
  // Decides only whether the tip is shown; the assessment can be started without the reviews.
  const isPrepared = useSave(allBossesDone);
  // Zero means none started since the view opened. The number is also the key of the attempt, so
  // each increase discards the old one and mounts another with new questions and a score of zero.
  const [attempt, setAttempt] = useState(0);
  const begin = () => setAttempt(attempt + 1);
  return (
    <>
      <header className="card">
        <div className="bosshd">
          <div>
            <h1>Final assessment</h1>
            <p>
              {questionCount} questions drawn from all four levels · pass mark {passMark} of {questionCount}
            </p>
          </div>
        </div>
        <p>
          Questions are drawn at random from the full bank and mixed across every level. After each answer you see
          whether it was right. Score {passMark} or more to pass and receive the certificate of completion.
        </p>
        {!isPrepared && <p className="muted sm">Tip: the four level reviews are good preparation.</p>}
        {done && (
          <p className="sm">
            <b className="tick">PASSED</b> — best score {best} / {questionCount}. Your certificate is in the sidebar.
          </p>
        )}
      </header>
      {attempt > 0 ? (
        <FinalAttempt key={attempt} onAgain={begin} />
      ) : (
        <button type="button" className="btn" onClick={begin}>
          {done ? 'Take it again' : 'Start the final assessment'}
        </button>
      )}
    </>
  );
}
