import type { ReactNode } from 'react';
import './p6-dialog.css';

/** The caption on top of a list, which says what it shows. */
export function DisplayListHead({ children }: { children: ReactNode }) {
  return <p className="p6-listhead">▿ Display: {children}</p>;
}
