import type { ReactNode } from 'react';
import { Markup } from './markup';

/** A table that scrolls sideways where it is too wide. */
export function DataTable({ head, label, children }: { head: string[]; label?: string; children: ReactNode }) {
  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: only so can the keyboard scroll it
    <section className="tblwrap" tabIndex={0} aria-label={label ?? 'Table'}>
      <table className="dt">
        <thead>
          <tr>
            {head.map((cell, column) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: columns never move
              <th key={column} scope="col">
                <Markup text={cell} />
              </th>
            ))}
          </tr>
        </thead>
        <tbody>{children}</tbody>
      </table>
    </section>
  );
}
