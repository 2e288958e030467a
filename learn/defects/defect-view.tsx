/*
 * Lets a learner flag rows, submit them and read the judgement. BoardTable reports the toggled
 * places and DefectView keeps them; submitting scores them, saves the result, announces it and
 * locks the choice. Feedback then scores the same places again for display, and the two scorings
 * agree because the flags can no longer change.
 */
import { useState } from 'react';
import { counted } from '../../src/basics/texts';
import type { DefectBoard } from '../content/defect-boards';
import { Callout } from '../pieces/callout';
import { showOnArrival } from '../pieces/focus';
import { Kpi, Tiles } from '../pieces/kpi';
import { Markup } from '../pieces/markup';
import { Verdict } from '../pieces/verdict';
import { go, save, say } from '../state/course';
import { defectsOn, outcomeOf, recordBoard } from './board-outcome';
import { BoardTable } from './board-table';
import './defects.css';

/** An extract of a programme in which the learner flags the rows that hold a defect. */
export function DefectView({ board }: { board: DefectBoard }) {
  // Places are indexes into board.rows, in the order of flagging. Toggling removes a place that is
  // present and appends one that is not, so none occurs twice; outcomeOf counts entries, and a
  // duplicate would be scored twice.
  const [flagged, setFlagged] = useState<number[]>([]);
  // Stays true until the view is mounted anew: the submit button is disabled, and BoardTable no
  // longer puts its click and key handlers on the rows.
  const [isSubmitted, setSubmitted] = useState(false);

  // Works from the flags of the current render, so the saved result and the announced one come
  // from a single outcome. Submitting without a flag is allowed and gives 0 found and a score of
  // 0.
  const submit = () => {
    const outcome = outcomeOf(board, flagged);
    const { found, falsePositives, score } = outcome;
    save((S) => recordBoard(S, board, outcome));
    setSubmitted(true);
    say(`Found ${found} of ${defectsOn(board)} defects. False positives: ${falsePositives}. Score: ${score}.`);
  };

  return (
    <>
      <header className="card">
        <span className={`pill l${board.lvl}`}>Spot the Defect</span>
        <h1>{board.title}</h1>
        <p>
          <Markup text={board.intro} />
        </p>
        <p className="muted sm">
          There are <b>{defectsOn(board)}</b> defects in this extract. Score = defects found − false positives.
        </p>
      </header>
      <div className="card pick">
        <BoardTable
          board={board}
          flagged={flagged}
          isSubmitted={isSubmitted}
          onToggle={(place) =>
            setFlagged(flagged.includes(place) ? flagged.filter((other) => other !== place) : [...flagged, place])
          }
        />
      </div>
      <div className="card">
        <div className="rowbtns">
          <button type="button" className="btn" disabled={isSubmitted} onClick={submit}>
            Submit {counted(flagged.length, 'selection')}
          </button>
          <button type="button" className="btn gh" onClick={() => go('home')}>
            Back
          </button>
        </div>
        {isSubmitted && <Feedback board={board} flagged={flagged} />}
      </div>
    </>
  );
}

function Feedback({ board, flagged }: { board: DefectBoard; flagged: number[] }) {
  // With three defects on the board, flagging them and one clean row gives found 3 and a good tone
  // for its tile, yet the score is 2 and perfect is false, so the hint appears instead of the
  // praise.
  const { found, falsePositives, score, perfect } = outcomeOf(board, flagged);
  const ofAll = `${found} / ${defectsOn(board)}`;
  // The list below runs over the rows of the board and not over the flags, so missed defects are
  // explained too. Numbers are place + 1, as in the table.
  return (
    <>
      <div ref={showOnArrival} tabIndex={-1}>
        <Tiles>
          <Kpi k="Found" v={ofAll} tone={found === defectsOn(board) ? 'good' : 'warn'} />
          <Kpi k="False positives" v={falsePositives} tone={falsePositives > 0 ? 'bad' : 'good'} />
          <Kpi k="Score" v={score} sub="found − false positives" />
          <Kpi k="Defects" v={ofAll} sub="found" />
        </Tiles>
        {perfect ? (
          <Verdict kind="ok" lead="Perfect — every defect found, nothing invented." />
        ) : (
          <Verdict
            kind="hint"
            lead="Green rows you found. Red rows were clean and you flagged them. Violet rows you missed."
          />
        )}
      </div>
      <Callout kind="def" title="Every seeded defect">
        <ol className="explained">
          {board.rows.map(
            ({ c: [id, name], bad }, place) =>
              bad && (
                <li key={id}>
                  <b>
                    Row {place + 1} — <Markup text={name} />
                  </b>
                  <p>
                    <Markup text={bad} />
                  </p>
                </li>
              ),
          )}
        </ol>
      </Callout>
    </>
  );
}
