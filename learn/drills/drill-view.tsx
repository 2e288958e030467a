import { Timer } from 'lucide-react';
import { useState } from 'react';
import type { DrillSet } from '../content/drills';
import { DrillRun } from './drill-run';
import './drills.css';

/** The start page of a set, on which its runs take place. */
export function DrillView({ drill }: { drill: DrillSet }) {
  const [runs, setRuns] = useState(0);
  const start = () => setRuns(runs + 1);
  return (
    <>
      <header className="card drillhead">
        <div className="bosshd">
          <div>
            <h1>
              <Timer aria-hidden /> {drill.title}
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
