/*
 * Shows the drill sets as cards that lead to their own routes. The save is read once for the whole
 * list, and bestOf takes from it the figure that decides both the status text and the done mark of
 * a card.
 */
import { DRILLS } from '../content/drills';
import { ExerciseCard } from '../home/exercise-card';
import { useSave } from '../state/course';
import { bestOf } from './drill-best';

/** The sets of quick questions, each with the best run so far. */
export function DrillListView() {
  const S = useSave((save) => save);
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
        {DRILLS.map((set) => {
          // A set without a record gives 0, which leaves the status out. Done needs as many right
          // answers in one run as the set has questions, so a best of 9 out of 10 shows a status
          // but no done mark.
          const best = bestOf(S, set);
          return (
            <ExerciseCard
              key={set.id}
              kind={`Level ${set.lvl}`}
              route={`drill:${set.id}`}
              exercise={set}
              status={best > 0 ? `best ${best}/10` : undefined}
              isDone={best === set.qs.length}
            />
          );
        })}
      </div>
    </>
  );
}
