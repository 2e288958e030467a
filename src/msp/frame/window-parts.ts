import { isLayoutCovered } from '../../commands/keys';
import { controlsIn } from '../../ui/focus';
import { focusSheet } from './focus-sheet';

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
  const next = shown.at((place + (shiftKey ? -1 : 1)) % shown.length);
  if (!next) return true;
  controlsIn(next)[0].focus();
  // A view has its keys in one place, whatever stands above that.
  if (next === shown[0]) focusSheet();
  return true;
}
