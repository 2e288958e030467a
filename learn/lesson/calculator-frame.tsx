/*
 * Mounts the calculator that belongs to an id and passes its reports on to the saved progress. The
 * calculator calls report with its state, the exercise's own test judges that state, and
 * afterReport works out the next record. The footer then follows the saved widgets entry.
 */
import { useCallback, useState } from 'react';
import { classNames } from '../../src/ui/class-names';
import { ErrorBoundary } from '../../src/ui/error-boundary';
import { WIDGETS } from '../calculators/widgets';
import type { CalculatorId } from '../content/records';
import { save, useSave } from '../state/course';
import { afterReport } from './exercise-passes';

/** A live calculator with its title and, under it, its exercise. */
export function CalculatorFrame({ id }: { id: CalculatorId }) {
  const { t, tag, chal, mount } = WIDGETS[id];
  const isDone = useSave(({ widgets }) => widgets[id] === true);
  // Held in state so that later renders keep the first value; a fresh reading at each render would
  // restart the clock.
  const [mountedAt] = useState(() => performance.now());

  const report = useCallback(
    (state: object) => {
      // Mounted at 5,000 ms and reported at 94,000 ms gives 89 seconds, which afterReport still
      // counts as fast for es.
      const secondsOpen = (performance.now() - mountedAt) / 1000;
      save((S) => afterReport(S, id, state, chal.test(state), secondsOpen));
    },
    [id, chal, mountedAt],
  );

  return (
    <section className="wg" aria-label={t}>
      <header className="hd">
        <b>{t}</b>
        <span>{tag}</span>
      </header>
      <div className="bd">
        <ErrorBoundary
          failure={() => <p className="muted sm">This tool could not start. The lesson content above is unaffected.</p>}
        >
          {mount({ report })}
        </ErrorBoundary>
      </div>
      <footer className={classNames('chalbar', isDone && 'done')}>
        <span className="tg" aria-live="polite">
          {isDone ? '✓ Exercise done' : 'Exercise'}
        </span>
        <span className="ct">{chal.text}</span>
      </footer>
    </section>
  );
}
