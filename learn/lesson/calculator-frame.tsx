import { useCallback, useRef } from 'react';
import { classNames } from '../../src/ui/class-names';
import { ErrorBoundary } from '../../src/ui/error-boundary';
import { WIDGETS } from '../calculators/widgets';
import type { CalculatorId } from '../content/course';
import { save, useSave } from '../state/course';
import { afterReport } from './exercise-passes';

/** A live calculator with its title and, under it, its exercise. */
export function CalculatorFrame({ id }: { id: CalculatorId }) {
  const { t, tag, chal, mount } = WIDGETS[id];
  const isDone = useSave(({ widgets }) => widgets[id] === true);
  const mountedAt = useRef(0);

  const report = useCallback(
    (state: object) => {
      mountedAt.current ||= performance.now();
      const secondsOpen = (performance.now() - mountedAt.current) / 1000;
      save((S) => afterReport(S, id, state, chal.test(state), secondsOpen));
    },
    [id, chal],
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
