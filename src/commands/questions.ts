import type { Schedule } from '../core/schedule/schedule';
import { projectStore } from '../state/project-store';
import { askBeforeLoss, askForText, askToConfirm, showMessage } from '../ui/dialogs/questions';

/* Questions about the open project. While one waits for its answer, another project may be opened. */

/**
 * Asks before an edit, and gives the project as it is after a yes: it may have been scheduled meanwhile. Null after a
 * no, and when another project has been opened, in which the same ids mean other activities.
 */
export async function scheduleIfConfirmed(question: string): Promise<Schedule | null> {
  return (await isConfirmed(question)) ? projectStore.getState().schedule : null;
}

/** The same for what can be edited without a project. */
export async function isConfirmed(question: string, ask = askToConfirm): Promise<boolean> {
  const askedIn = projectStore.getState().opened;
  return (await ask(question)) && projectStore.getState().opened === askedIn;
}

/** The same for what no undo brings back. */
export function isLossConfirmed(question: string): Promise<boolean> {
  return isConfirmed(question, askBeforeLoss);
}

/** Asks for the name of something new in the open project. Null without one, and when another project has been opened. */
export async function askForName(question: string, proposal?: string): Promise<string | null> {
  const askedIn = projectStore.getState().opened;
  const name = (await askForText(question, proposal))?.trim();
  return name && projectStore.getState().opened === askedIn ? name : null;
}

interface MergeQuestion<Item> {
  question: string;
  proposal: string;
  /** The records that can be answered, in the project as it is after the answer. */
  candidates: (schedule: Schedule) => readonly Item[];
  /** What planners type for a record. */
  nameOf: (item: Item) => string;
  /** What is said when no record has the typed name. */
  unknown: (name: string) => string;
}

/**
 * Asks which record takes over what refers to one that is about to go. Null when the planner wants none; undefined when
 * nothing shall happen: after a cancel, an unknown name, or when another project has been opened meanwhile.
 */
export async function askForMergeTarget<Item>(asked: MergeQuestion<Item>): Promise<Item | null | undefined> {
  const askedIn = projectStore.getState().opened;
  const answer = (await askForText(asked.question, asked.proposal))?.trim();
  const { schedule, opened } = projectStore.getState();
  if (answer === undefined || !schedule || opened !== askedIn) return undefined;
  if (answer === '') return null;
  const target = asked.candidates(schedule).find((item) => asked.nameOf(item).trim() === answer);
  if (target === undefined) await showMessage(asked.unknown(answer));
  return target;
}
