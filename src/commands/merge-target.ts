import type { Schedule } from '../core/schedule/schedule';
import { projectStore } from '../state/project-store';
import { askForText, showMessage } from '../ui/dialogs/questions';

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
