import { isLayoutCovered } from '../../commands/keys';
import { controlsIn } from '../../ui/focus';
import { focusSheet, placeOfKeys } from './focus-sheet';

/** In the order in which F6 goes round them. */
const parts = [
  '.msp-panes > :not(.msp-timeline, .msp-form-pane)',
  '.msp-ribbon',
  '.msp-tabrow',
  '.msp-titlebar',
  '.msp-status',
  '.msp-form-pane',
  '.msp-timeline',
];

/**
 * On F6, leads from one part of the window to the next, and back with Shift; on Escape, from the bars around the view back to
 * that. Tells whether it was such a key.
 */
export function answerPartKey({ key, shiftKey, altKey, ctrlKey, metaKey, target }: KeyboardEvent): boolean {
  if (altKey || ctrlKey || metaKey || isLayoutCovered()) return false;
  const focused = document.activeElement;
  // What Escape has just closed may have given the focus back to a bar.
  const isInBar = target === focused && focused?.closest('.msp-ribbon, .msp-tabrow, .msp-titlebar, .msp-status');
  const isBack = key === 'Escape' && Boolean(isInBar);
  if (isBack) focusSheet();
  if (key !== 'F6' || focused?.closest('.msp-backstage, [role="dialog"]')) return isBack;
  const shown = parts
    .map((part) => document.querySelector<HTMLElement>(part))
    .filter((part) => part !== null && controlsIn(part).length > 0) as HTMLElement[];
  const place = shown.findIndex((part) => part.contains(focused));
  const next = shown.at(shiftKey ? Math.max(place, 0) - 1 : (place + 1) % shown.length);
  // Whatever else stands in a view, its keys are there.
  const keys = placeOfKeys();
  if (next) (next.contains(keys) ? keys! : controlsIn(next)[0]).focus();
  return true;
}
