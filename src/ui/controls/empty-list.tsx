import type { ReactNode } from 'react';

/** What every empty list says: that there is none yet, and how to fill it. */
export function noneYet(things: string, how: string): string {
  return `No ${things} yet. ${how}`;
}

interface EmptyListProps {
  /** What would stand there, in the plural. */
  of: string;
  className?: string;
  /** How to fill it. */
  children: ReactNode;
}

/** Says so in the place of the entries, where that is no grid. */
export function EmptyList({ of, className = 'muted', children }: EmptyListProps) {
  return (
    <p className={className}>
      {noneYet(of, '')}
      {children}
    </p>
  );
}
