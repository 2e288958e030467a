import { kept } from '../../src/platform/kept';
import { removeStored } from '../../src/platform/local-storage';
import { createStore } from '../../src/ui/create-store';
import { blank, type CourseSave, readCourseSave } from './course-save';

/** Where the browser keeps the progress. */
export const KEY = 'vantrel.learn.course.v1';

interface Course {
  S: CourseSave;
  /** How many views have been opened. Each is built anew, also the one that is open already. */
  opened: number;
  /** What a screen reader says next, with a number that tells it from the same words before. */
  said: { text: string; count: number };
}

const progress = kept<CourseSave>(KEY, readProgress, (S) => courseStore.setState({ S }));

export const courseStore = createStore<Course>(() => ({
  S: progress.initial,
  opened: 0,
  said: { text: '', count: 0 },
}));

/** Reads a part of the progress in a view, which is drawn again when that part changes. */
export function useSave<Part>(select: (S: CourseSave) => Part): Part {
  return courseStore.useValue(({ S }) => select(S));
}

/** Opens the course with the stored progress, at the view that was left. */
export function boot(): void {
  const { route } = courseStore.getState().S;
  go(route === '' || route === 'cert' ? 'home' : route);
}

/** Windows share all progress, but each goes on with its own view. */
function readProgress(stored: unknown, own?: CourseSave): CourseSave {
  const save = readCourseSave(stored)?.save ?? blank();
  return own ? { ...save, route: own.route } : save;
}

/**
 * Changes the progress as it is stored now; a change that returns the same record does nothing. Where the browser refuses,
 * the course goes on from memory.
 */
export function save(change: (S: CourseSave) => CourseSave): void {
  progress.change(change);
}

/** Begins anew. */
export function eraseProgress(): void {
  removeStored((key) => key === KEY);
  save(blank);
}

/** Opens the view of a route, such as "lesson:L4". */
export function go(route: string): void {
  save((S) => ({ ...S, route }));
  courseStore.setState(({ opened }) => ({ opened: opened + 1 }));
}

/** Has a screen reader say something. */
export function say(text: string): void {
  courseStore.setState(({ said }) => ({ said: { text, count: said.count + 1 } }));
}
