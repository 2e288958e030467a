import type { ReactNode } from 'react';
import { classNames } from '../../src/ui/class-names';

interface VerdictProps {
  kind: 'ok' | 'no' | 'hint';
  lead: ReactNode;
  children?: ReactNode;
}

/** What the course says to an answer: a bold line, and what follows from it. */
export function Verdict({ kind, lead, children }: VerdictProps) {
  return (
    <div className={classNames('verdict', kind)}>
      <p className="lead">{lead}</p>
      {children}
    </div>
  );
}
