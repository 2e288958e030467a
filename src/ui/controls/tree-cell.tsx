import type { ReactNode } from 'react';

interface TreeCellProps {
  /** How many others the row lies below, one in the other. */
  depth: number;
  children: ReactNode;
}

/** The first cell of a row in a grid whose rows are a tree. */
export function TreeCell({ depth, children }: TreeCellProps) {
  return (
    <div className="tree-cell" style={{ paddingLeft: 6 + indentation(depth) }}>
      {children}
    </div>
  );
}

/** The room that a depth takes of the first column, in pixels. */
export function indentation(depth: number): number {
  return 14 * depth;
}
