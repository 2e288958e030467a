import { isRecord } from '../basics/shapes';
import { readStored, writeStored } from '../platform/local-storage';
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

const trainingStorageKey = 'vantrel.training.v1';

/** Which lesson runs, how far it is, and which have been done. */
export const useTraining = createStore<TrainingState>((set, get) => {
  const setAndSave = (change: Partial<TrainingState>) => {
    set(change);
    saveTrainingProgress(get());
  };
  return {
    ...loadTrainingProgress(),
    catalog: false,
    minimized: false,
    openCatalog: (show = true) => set({ catalog: show }),
    start: (lessonId, step = 0) =>
      setAndSave({ lessonId, step, practice: undefined, catalog: false, minimized: false }),
    go: (step) => setAndSave({ step }),
    setPractice: (practice) => setAndSave({ practice }),
    finish: (lessonId) => setAndSave({ done: { ...get().done, [lessonId]: true } }),
    exit: () => setAndSave({ lessonId: null, step: 0, practice: undefined }),
    setMinimized: (minimized) => set({ minimized }),
    reset: () => setAndSave({ done: {}, lessonId: null, step: 0, practice: undefined }),
  };
});

export const trainingActions: { actions: TrainingShellActions | null } = { actions: null };

export function registerTrainingActions(actions: TrainingShellActions): void {
  trainingActions.actions = actions;
}

function loadTrainingProgress(): TrainingProgress {
  const stored = readStored<Partial<TrainingProgress> | null>(trainingStorageKey, null);
  return {
    done: isRecord(stored?.done) ? stored.done : {},
    lessonId: stored?.lessonId ?? null,
    step: Number.isInteger(stored?.step) ? stored!.step! : 0,
    practice: typeof stored?.practice === 'string' ? stored.practice : undefined,
  };
}

function saveTrainingProgress({ done, lessonId, step, practice }: TrainingProgress): void {
  writeStored(trainingStorageKey, { done, lessonId, step, practice });
}
