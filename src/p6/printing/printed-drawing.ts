import { type ReactNode, useEffect, useEffectEvent } from 'react';
import type { SheetRoom } from '../../panes/printing/sheet-plan';

/** Divides a diagram among pages with so much room. */
type DrawPages = (room: SheetRoom) => readonly ReactNode[];

/** For a diagram that is shown instead of the activity table: this is printed in its place. */
export function usePrintedPages(draw: DrawPages): void {
  const latest = useEffectEvent(draw);
  useEffect(() => {
    drawPages = (room) => latest(room);
    return () => {
      drawPages = null;
    };
  }, []);
}

let drawPages: DrawPages | null = null;

export function hasDiagramToPrint(): boolean {
  return drawPages !== null;
}

/** The pages of that diagram; none while there is nothing to draw. */
export function pagesOfDiagram(room: SheetRoom): readonly ReactNode[] {
  return drawPages?.(room) ?? [];
}
