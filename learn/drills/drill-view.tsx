/*
 * Shows the head of a drill set with a start button, and once it is pressed a DrillRun in its
 * place. The number of starts steers both: zero shows the button, and a higher number serves as
 * the key of the current run.
 */
import { useState } from 'react';
import type { DrillSet } from '../content/drills';
import { DrillRun } from './drill-run';
import './drills.css';

/** The start page of a set, on which its runs take place. */
export function DrillView({ drill }: { drill: DrillSet }) {
  const [runs, setRuns] = useState(0);
  // Serves the first start and the repeats. When the key goes from 1 to 2, React discards the old
  // run with its place and count, and the new one shuffles the questions afresh.
  const start = () => setRuns(runs + 1);
  return (
    <>
      <header className="card drillhead">
        <div className="bosshd">
          <div>
            <h1>
              <Stopwatch /> {drill.title}
            </h1>
            <p>10 questions · quick recall</p>
          </div>
        </div>
      </header>
      {runs === 0 ? (
        <button type="button" className="btn amb" onClick={start}>
          Start the drill
        </button>
      ) : (
        <DrillRun key={runs} drill={drill} onAgain={start} />
      )}
    </>
  );
}

/** Drawn, since few fonts have the sign. */
function Stopwatch() {
  return (
    <svg viewBox="0 0 24 24" aria-hidden="true">
      <circle cx="12" cy="14" r="8" />
      <path d="M12 14l3-3M10 2h4" />
    </svg>
  );
}
