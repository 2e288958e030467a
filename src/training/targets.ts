import type { Activity } from '../core/schedule/activity';
import { dayHours, hoursAsDays } from '../core/schedule/lookups';
import { projectStore } from '../state/project-store';
import { delayMs } from '../ui/timing';
import type { StepContext, StepTarget } from './lesson';

/** Whether an element takes room in the window. Something else may lie over it. */
export function isVisible(element: Element | Range): boolean {
  const { width, height } = element.getBoundingClientRect();
  return width > 0 && height > 0;
}

export function findVisible(selector: string): Element | undefined {
  return findWhere(selector, () => true);
}

/** The first visible match whose text contains a label, or is exactly that. */
export function findVisibleByText(selector: string, label: string, exact = false): Element | undefined {
  return findWhere(selector, (element) => (exact ? textOf(element) === label : textOf(element).includes(label)));
}

export function resolveTarget<Found = Element>(target: StepTarget<Found> | undefined): Element | Found | undefined {
  return typeof target === 'string' ? findVisible(target) : target?.();
}

/** Clicks a target as a user does; tells whether it was there. */
export function clickTarget(target: StepTarget): boolean {
  const element = resolveTarget(target) as HTMLElement | undefined;
  element?.click();
  return element !== undefined;
}

/** Fills a field so that its screen hears of it as of something typed; tells whether the field was there. */
export function setFieldValue(target: StepTarget, value: string): boolean {
  const field = resolveTarget(target);
  if (!field) return false;
  const isSelect = field instanceof HTMLSelectElement;
  const kind = isSelect
    ? HTMLSelectElement
    : field instanceof HTMLTextAreaElement
      ? HTMLTextAreaElement
      : HTMLInputElement;
  // React keeps a setter of its own on the element, and would take the value for one that it has set itself.
  Object.getOwnPropertyDescriptor(kind.prototype, 'value')!.set!.call(field, value);
  field.dispatchEvent(new Event(isSelect ? 'change' : 'input', { bubbles: true }));
  return true;
}

/** The row of an activity in the P6 table, whichever columns that has. */
export function activityRow(code: string): () => Element | undefined {
  return () => {
    const activity = projectStore.getState().schedule?.activities.find((one) => one.code === code);
    return activity && findVisible(`#${CSS.escape(`p6t-row-${activity.id}`)}`);
  };
}

/** A tab of the activity's details in the P6 layout. */
export function lowerTab(label: string): () => Element | undefined {
  return () => findVisibleByText('.p6-tabs button', label, true);
}

/** A button of the bars at both sides of the P6 layout. */
export function railButton(label: string): () => Element | undefined {
  return () => findVisibleByText('.p6-rail button', label, true);
}

export function isLowerTabActive(label: string): boolean {
  return lowerTab(label)()?.classList.contains('active') === true;
}

/** What the bottom pane of the P6 layout shows; empty while it is closed. */
export function lowerPaneView(): string {
  return (findVisible('.p6-lowersel') as HTMLSelectElement | undefined)?.value ?? '';
}

/** Has the P6 table show one activity only, and selects it; tells whether its row was there. */
export async function findAndSelect(code: string): Promise<boolean> {
  setFieldValue('.p6-find', code);
  await delayMs(300);
  return clickTarget(activityRow(code));
}

/** Whether the find box hides no row. */
export function isFindCleared({ s }: StepContext): boolean {
  return s.ganttFilter.text === '';
}

/** Hours of a field of an activity, in days of that activity. */
export function daysOf(
  { s: { schedule } }: StepContext,
  activity: Activity | undefined,
  field: 'originalDurationHours' | 'remainingDurationHours' | 'totalFloatHours',
): string {
  const days = schedule && activity ? hoursAsDays(activity[field], dayHours(schedule, activity), 1) : null;
  return days === null ? '–' : `${days} d`;
}

function findWhere(selector: string, isMeant: (element: Element) => boolean): Element | undefined {
  // What is meant is asked first: a box is dear to measure.
  return [...document.querySelectorAll(selector)].find((element) => isMeant(element) && isVisible(element));
}

function textOf(element: Element): string {
  return (element.textContent ?? '').trim();
}
