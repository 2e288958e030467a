import { isLayoutCovered } from '../../commands/keys';
import { controlsIn } from '../../ui/focus';
import { placeOfKeys } from './focus-sheet';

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

/** On F6, leads from one part of the window to the next, and back with Shift; tells whether that was the key. */
export function answerPartKey({ key, shiftKey, altKey, ctrlKey, metaKey }: KeyboardEvent): boolean {
  if (key !== 'F6' || altKey || ctrlKey || metaKey || isLayoutCovered()) return false;
  const focused = document.activeElement;
  if (focused?.closest('.msp-backstage, [role="dialog"]')) return false;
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
