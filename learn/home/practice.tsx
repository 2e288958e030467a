/*
 * Lists the defect boards, the sequences and the decisions as cards in one grid, in that order.
 * Each card gets a route made of a kind and the id of the exercise, and a status looked up in the
 * saved record by the same id.
 */
import { DECISIONS } from '../content/decisions';
import { DEFECTS } from '../content/defect-boards';
import { SEQUENCES } from '../content/sequences';
import type { CourseSave } from '../state/course-save';
import { ExerciseCard } from './exercise-card';

/** The exercises outside the lessons, each with what has come of it. */
export function Practice({ S }: { S: CourseSave }) {
  // The kinds defect, seq and decision must match the keys of the table in page/routes.tsx, or the
  // card opens the home view.
  return (
    <div className="grid g2">
      {DEFECTS.map((board) => (
        <ExerciseCard
          key={board.id}
          kind="Spot the Defect"
          route={`defect:${board.id}`}
          exercise={board}
          status={defectStatus(S.defects[board.id])}
        />
      ))}
      {SEQUENCES.map((sequence) => (
        <ExerciseCard
          key={sequence.id}
          kind="Sequence Builder"
          route={`seq:${sequence.id}`}
          exercise={sequence}
          status={sequenceStatus(S.seqs[sequence.id])}
        />
      ))}
      {DECISIONS.map((scenario) => (
        <ExerciseCard
          key={scenario.id}
          kind="Decision Scenario"
          route={`decision:${scenario.id}`}
          exercise={scenario}
          status={S.decisions[scenario.id] === undefined ? undefined : 'Answered'}
        />
      ))}
    </div>
  );
}

function defectStatus(result: CourseSave['defects'][string] | undefined): string | undefined {
  // Without a result this stays undefined and the card shows no second tag; a score of 0 still
  // gives "0 pts".
  return result && (result.perfect ? 'Perfect' : `${result.score} pts`);
}

function sequenceStatus(result: CourseSave['seqs'][string] | undefined): string | undefined {
  return result && (result.perfect ? 'Perfect' : 'Done');
}
