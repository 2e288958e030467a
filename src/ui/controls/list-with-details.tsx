import type { ReactNode } from 'react';
import { ListBox, type ListEntry } from './list-box';

interface ListWithDetailsProps {
  /** The heading and the name of the list. */
  title: string;
  entries: readonly ListEntry[];
  current: string | null;
  onCurrent: (id: string) => void;
  /** Stands in the place of the entries while there are none. */
  empty?: string;
  /** What is done to the list itself, below it. */
  tools?: ReactNode;
  /** The details. Give them the id of the entry as their key, so that each entry starts afresh. */
  children: ReactNode;
}

/** Records by name, and the fields of the current one beside them. */
export function ListWithDetails({ title, tools, children, ...list }: ListWithDetailsProps) {
  return (
    <div className="list-details">
      <section>
        <h3>{title}</h3>
        <ListBox label={title} {...list} />
        {tools && <div className="inline">{tools}</div>}
      </section>
      <section>{children}</section>
    </div>
  );
}
