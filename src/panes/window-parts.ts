import { controlsIn } from '../ui/focus';

/** What a window is made of, as selectors. */
interface WindowParts {
  /** In the order in which F6 goes round them; the first is where the work is done. */
  parts: readonly string[];
  /** The bars around that, from which Escape leads back to it. */
  bars?: string;
  /** What takes the keys in the first part, where that is not its first control. */
  placeOfKeys?: () => HTMLElement | null;
  /** Leads back from a bar, where more is to be done than to focus the first part. */
  goBack?: () => void;
}

/**
 * On F6, leads from one part of the window to the next, and back with Shift; on Escape, from the bars around the work back to
 * that. Tells whether it was such a key.
 */
export function answerPartKey(event: KeyboardEvent, { parts, bars, placeOfKeys, goBack }: WindowParts): boolean {
  const { key, shiftKey, altKey, ctrlKey, metaKey, target } = event;
  if (altKey || ctrlKey || metaKey) return false;
  const focused = document.activeElement;
  const shown = [...parts, lessonCard]
    .map((part) => document.querySelector<HTMLElement>(part))
    .filter((part) => part !== null && controlsIn(part).length > 0) as HTMLElement[];
  const enter = (part: HTMLElement | undefined) => {
    const keys = placeOfKeys?.() ?? null;
    if (part) (part.contains(keys) ? keys! : firstControl(part)).focus();
  };
  // What Escape has just closed may have given the focus back to a bar.
  if (key === 'Escape' && bars && target === focused && focused?.closest(bars)) {
    if (goBack) goBack();
    else enter(shown[0]);
    return true;
  }
  if (key !== 'F6' || focused?.closest(`.msp-backstage, [role="dialog"]:not(${lessonCard})`)) return false;
  const place = shown.findIndex((part) => part.contains(focused));
  enter(shown.at(shiftKey ? Math.max(place, 0) - 1 : (place + 1) % shown.length));
  return true;
}

/** It lies over every layout, and the last part leads there. */
const lessonCard = '.lesson-card';

/** A border that can be dragged is no place to begin. */
function firstControl(part: HTMLElement): HTMLElement {
  const controls = controlsIn(part);
  const wayOn = controls.find((control) => control.dataset.autofocus !== undefined);
  return wayOn ?? controls.find((control) => !control.matches('.splitter')) ?? controls[0];
}
