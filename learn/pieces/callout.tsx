import type { ReactNode } from 'react';
import { classNames } from '../../src/ui/class-names';
import { Markup } from './markup';

export type CalloutKind = 'ok' | 'warn' | 'tip' | 'def' | 'say';

/** A box with a coloured edge and a title, beside the running text. */
export function Callout({ kind, title, children }: { kind: CalloutKind; title: string; children: ReactNode }) {
  return (
    <div className={classNames('co', kind)}>
      <b className="co-title">
        <Markup text={title} />
      </b>
      {children}
    </div>
  );
}
