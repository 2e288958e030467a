import { classNames } from '../../src/ui/class-names';
import type { LevelNumber } from '../content/course';
import { DECISIONS } from '../content/decisions';
import { DEFECTS } from '../content/defect-boards';
import { SEQUENCES } from '../content/sequences';
import { go } from '../state/course';
import type { CourseSave } from '../state/course-save';

/** The exercises outside the lessons, each with what has come of it. */
export function Practice({ S }: { S: CourseSave }) {
  return (
    <div className="grid g2">
      {DEFECTS.map((board) => (
        <PracticeCard
          key={board.id}
          kind="Spot the Defect"
          route={`defect:${board.id}`}
          exercise={board}
          status={defectStatus(S.defects[board.id])}
        />
      ))}
      {SEQUENCES.map((sequence) => (
        <PracticeCard
          key={sequence.id}
          kind="Sequence Builder"
          route={`seq:${sequence.id}`}
          exercise={sequence}
          status={sequenceStatus(S.seqs[sequence.id])}
        />
      ))}
      {DECISIONS.map((scenario) => (
        <PracticeCard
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
  return result && (result.perfect ? 'Perfect' : `${result.score} pts`);
}

function sequenceStatus(result: CourseSave['seqs'][string] | undefined): string | undefined {
  return result && (result.perfect ? 'Perfect' : 'Done');
}

interface PracticeCardProps {
  kind: string;
  route: string;
  exercise: { lvl: LevelNumber; title: string };
  status: string | undefined;
}

function PracticeCard({ kind, route, exercise: { lvl, title }, status }: PracticeCardProps) {
  return (
    <button type="button" className="card" onClick={() => go(route)}>
      <span className="rowbtns">
        <span className={classNames('pill', `l${lvl}`)}>{kind}</span>
        {status && <span className="pill done">{status}</span>}
      </span>
      <b>{title}</b>
    </button>
  );
}
