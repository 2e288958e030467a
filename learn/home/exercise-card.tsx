import { classNames } from '../../src/ui/class-names';
import type { LevelNumber } from '../content/records';
import { go } from '../state/course';

interface ExerciseCardProps {
  /** What the tag in the colour of the level says. */
  kind: string;
  route: string;
  exercise: { lvl: LevelNumber; title: string };
  /** What has come of it so far. */
  status: string | undefined;
  isDone?: boolean;
}

/** A card that opens an exercise. */
export function ExerciseCard({ kind, route, exercise: { lvl, title }, status, isDone = true }: ExerciseCardProps) {
  return (
    <button type="button" className="card" onClick={() => go(route)}>
      <span className="rowbtns">
        <span className={`pill l${lvl}`}>{kind}</span>
        {status && <span className={classNames('pill', isDone && 'done')}>{status}</span>}
      </span>
      <b>{title}</b>
    </button>
  );
}
