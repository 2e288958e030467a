/*
 * Lays out titles and values as a table of two columns, with a hint as the tooltip of its row.
 */
import type { ReactNode } from 'react';

interface FactTableProps {
  caption?: string;
  /**
   * The title is also the key of its row, so it has to be unique within a table.
   */
  facts: readonly (readonly [title: string, value: ReactNode, hint?: string | undefined])[];
}

/** A few facts in a dialog, one to a line. */
export function FactTable({ caption, facts }: FactTableProps) {
  return (
    <table className="p6-grid">
      {caption !== undefined && <caption>{caption}</caption>}
      <tbody>
        {facts.map(([title, value, hint]) => (
          <tr key={title} title={hint}>
            <th scope="row">{title}</th>
            <td>{value}</td>
          </tr>
        ))}
      </tbody>
    </table>
  );
}
