import { isRecord } from '../basics/shapes';
import { kept } from '../platform/kept';
import { createStore } from '../ui/create-store';

/** What is kept of the lessons in the browser. */
interface TrainingProgress {
  /** The lessons that have been finished, by their ids. */
  done: Readonly<Record<string, boolean>>;
  /** The running lesson. */
  lessonId: string | null;
  /** The place of its current step among all that its card shows. */
  step: number;
  /** The id of the activity that the running lesson has had added for practice. */
  practice?: string | undefined;
}

interface TrainingState extends TrainingProgress {
  /** The learning centre is open. */
  catalog: boolean;
  /** The lesson card is shown as a small button. */
  minimized: boolean;
  openCatalog: (show?: boolean) => void;
  /** Begins a lesson in place of the one that runs. */
  start: (lessonId: string, step?: number) => void;
  go: (step: number) => void;
  setPractice: (activityId: string) => void;
  /** Marks a lesson as done; it goes on running. */
  finish: (lessonId: string) => void;
  /** Ends the running lesson. */
  exit: () => void;
  setMinimized: (minimized: boolean) => void;
  /** Forgets what has been done, and ends the running lesson. */
  reset: () => void;
}

/** What the shell lends to the lessons. */
interface TrainingShellActions {
  loadSample: () => void;
  schedule: () => void;
}

const noLesson = { lessonId: null, step: 0, practice: undefined };

/** Which lesson runs, how far it is, and which have been done. */
export const useTraining = createStore<TrainingState>((set) => {
  const progress = kept('vantrel.training.v1', readProgress, set);
  const change = (fields: Partial<TrainingProgress>) => void progress.change((before) => ({ ...before, ...fields }));
  return {
    ...progress.initial,
    catalog: false,
    minimized: false,
    openCatalog: (show = true) => set({ catalog: show }),
    start: (lessonId, step = 0) => {
      set({ catalog: false, minimized: false });
      change({ ...noLesson, lessonId, step });
    },
    go: (step) => change({ step }),
    setPractice: (practice) => change({ practice }),
    finish: (lessonId) => void progress.change((before) => ({ ...before, done: { ...before.done, [lessonId]: true } })),
    exit: () => change(noLesson),
    setMinimized: (minimized) => set({ minimized }),
    reset: () => change({ ...noLesson, done: {} }),
  };
});

export const trainingActions: { actions: TrainingShellActions | null } = { actions: null };

export function registerTrainingActions(actions: TrainingShellActions): void {
  trainingActions.actions = actions;
}

/** Windows share what has been done, but each goes on with the lesson that runs in it. */
function readProgress(value: unknown, own?: TrainingProgress): TrainingProgress {
  const stored = value as Partial<TrainingProgress> | null;
  const done = isRecord(stored?.done) ? stored.done : {};
  if (own) return { ...own, done };
  return {
    done,
    lessonId: stored?.lessonId ?? null,
    step: Number.isInteger(stored?.step) ? stored!.step! : 0,
    practice: typeof stored?.practice === 'string' ? stored.practice : undefined,
  };
}
