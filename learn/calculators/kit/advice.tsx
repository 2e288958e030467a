import type { ReactNode } from 'react';
import { Verdict } from '../../pieces/verdict';

interface AdviceProps {
  kind: 'ok' | 'no' | 'hint';
  lead: string;
  children: ReactNode;
}

/** What the figures of a calculator mean. A screen reader says the bold line whenever it becomes another. */
export function Advice({ kind, lead, children }: AdviceProps) {
  return (
    <Verdict kind={kind} lead={<span aria-live="polite">{lead}</span>}>
      <p>{children}</p>
    </Verdict>
  );
}
