import { classNames } from '../../src/ui/class-names';
import { DRILLS, type DrillSet } from '../content/drills';
import { go, useSave } from '../state/course';
import { bestOf } from './drill-best';
import './drills.css';

/** The sets of quick questions, each with the best run so far. */
export function DrillListView() {
  return (
    <>
      <header className="card">
        <h1>Quick recall</h1>
        <p>
          Ten short questions per set on formulas and terminology, the way they come up in a meeting or an interview.
          After each answer you see the right one.
        </p>
      </header>
      <div className="grid g2">
        {DRILLS.map((set) => (
          <DrillCard key={set.id} set={set} />
        ))}
      </div>
    </>
  );
}

function DrillCard({ set }: { set: DrillSet }) {
  const best = useSave((S) => bestOf(S, set));
  return (
    <button type="button" className="card" onClick={() => go(`drill:${set.id}`)}>
      <span className="rowbtns">
        <span className={classNames('pill', `l${set.lvl}`)}>Level {set.lvl}</span>
        {best > 0 && <span className={classNames('pill', best === set.qs.length && 'done')}>best {best}/10</span>}
      </span>
      <b>{set.title}</b>
    </button>
  );
}
