import type { TrainingStep } from '../lesson';

/** What the card knows of the current step. */
export interface StepMarks {
  /** Its task has been found done. */
  isSeen: boolean;
  /** It had been done already when the step was entered. */
  isSeenOnEntry: boolean;
  /** Something that it needs is not there. */
  isMissing: boolean;
  /** Its question has been answered. */
  isAnswered: boolean;
}

interface StepState {
  taskLabel: 'Your turn' | 'Done' | 'Already done';
  canShowMe: boolean;
  canSkip: boolean;
  canGoOn: boolean;
  /** The card goes on by itself. */
  movesOn: boolean;
}

/** What a step offers, by what has been done of it. */
export function stepState(
  { done, showMe, quiz }: Pick<TrainingStep, 'done' | 'showMe' | 'quiz'>,
  { isSeen, isSeenOnEntry, isMissing, isAnswered }: StepMarks,
): StepState {
  return {
    taskLabel: !isSeen ? 'Your turn' : isSeenOnEntry ? 'Already done' : 'Done',
    canShowMe: showMe !== undefined && !isSeen && !isMissing,
    canSkip: done !== undefined && !isSeen,
    canGoOn: quiz ? isAnswered : done === undefined || isSeen || isSeenOnEntry,
    movesOn: done !== undefined && isSeen && !isSeenOnEntry,
  };
}

/** How much of a lesson lies behind, as a share of its bar. */
export function lessonShare(place: number, count: number, isSeen: boolean): number {
  return (place + (isSeen ? 1 : 0)) / (count - 1);
}
