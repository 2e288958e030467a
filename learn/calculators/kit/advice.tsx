import type { ReactNode } from 'react';
import { classNames } from '../../../src/ui/class-names';

interface AdviceProps {
  kind: 'ok' | 'no' | 'hint';
  lead: string;
  children?: ReactNode;
}

/** What the figures of a calculator mean. A screen reader says the bold line whenever it becomes another. */
export function Advice({ kind, lead, children }: AdviceProps) {
  return (
    <div className={classNames('verdict', kind)}>
      <p className="lead" aria-live="polite">
        {lead}
      </p>
      {children && <p>{children}</p>}
    </div>
  );
}

/** A row of key-figure tiles. */
export function Tiles({ children }: { children: ReactNode }) {
  return <div className="out">{children}</div>;
}
