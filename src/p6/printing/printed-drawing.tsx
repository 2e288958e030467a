import { type ReactNode, useState } from 'react';
import { createPortal } from 'react-dom';
import { useWindowEvent } from '../../state/window-events';
import { loadPageSetup } from './page-setup';
import { roomOnSheet } from './sheet';
import type { SheetRoom } from './sheet-plan';

const frameClass = 'p6-sheet-drawing';

/** The place on a page for the diagram that is shown instead of the activity table. */
export function DrawingFrame() {
  return <div className={frameClass} />;
}

/** Whether there is such a place on the page, and nothing has taken it. */
export function isFrameEmpty(): boolean {
  return document.querySelector(`.${frameClass}:empty`) !== null;
}

/** For a diagram: while it is printed, this draws on the page what it makes for the room there; else nothing. */
export function OnPaper({ draw }: { draw: (room: SheetRoom) => ReactNode }) {
  const [isPrinting, setPrinting] = useState(false);
  useWindowEvent('vantrel:print', setPrinting);
  const frame = isPrinting ? document.querySelector(`.${frameClass}`) : null;
  return frame && createPortal(draw(roomOnSheet(loadPageSetup())), frame);
}
