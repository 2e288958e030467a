import { type RefObject, useEffect } from 'react';
import { courseStore, save } from '../state/course';

/** The question counts as reached when it is this close below the window. */
const reachPx = 40;

/** Records a lesson as read once its question has come into view. Leaving the lesson before gives nothing. */
export function useReadCredit(id: string, question: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    if (courseStore.getState().S.read[id]) return;
    const stop = () => {
      clearTimeout(timer);
      removeEventListener('scroll', test);
    };
    const test = () => {
      if (!question.current || question.current.getBoundingClientRect().top >= innerHeight + reachPx) return;
      stop();
      save((S) => ({ ...S, read: { ...S.read, [id]: true } }));
    };
    const timer = setTimeout(test, 400);
    addEventListener('scroll', test, { passive: true });
    return stop;
  }, [id, question]);
}
