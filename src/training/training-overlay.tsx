import { Suspense, useLayoutEffect } from 'react';
import { GuardedPart } from '../panes/guarded-part';
import { useTraining } from '../state/training-store';
import { latePart } from '../ui/late-part';

const LessonCard = latePart(async () => (await import('./card/lesson-card')).LessonCard);
const LearningCentre = latePart(async () => (await import('./centre/learning-centre')).LearningCentre);

/** The running lesson and the learning centre, over whatever else the main window shows. */
export function TrainingOverlay() {
  const lessonId = useTraining.useValue((state) => state.lessonId);
  const isCentreOpen = useTraining.useValue(({ catalog }) => catalog);
  const { exit, openCatalog } = useTraining.getState();
  const isLearning = lessonId !== null;
  useLayoutEffect(() => {
    document.documentElement.classList.toggle('training-on', isLearning);
  }, [isLearning]);
  useLayoutEffect(() => (isCentreOpen ? holdKeys() : undefined), [isCentreOpen]);
  return (
    <div className="training-overlay" data-over-all>
      {isLearning && (
        <GuardedPart key={lessonId} onClose={exit}>
          <Suspense>
            <LessonCard />
          </Suspense>
        </GuardedPart>
      )}
      {isCentreOpen && (
        <GuardedPart onClose={() => openCatalog(false)}>
          <Suspense>
            <LearningCentre />
          </Suspense>
        </GuardedPart>
      )}
    </div>
  );
}

/**
 * Keeps all keys from what lies under the learning centre, where they would change a project unseen, even while the centre
 * is still being loaded. Escape closes it. What the browser itself does with keys, such as typing, goes on.
 * Those of the P6 layout are heard earlier, and ask `isLayoutCovered`.
 */
function holdKeys(): () => void {
  const listening = new AbortController();
  const hold = (event: KeyboardEvent) => {
    event.stopPropagation();
    const hasQuestion = document.querySelector('dialog:modal') !== null;
    if (event.key === 'Escape' && !hasQuestion) useTraining.getState().openCatalog(false);
  };
  window.addEventListener('keydown', hold, { capture: true, signal: listening.signal });
  return () => listening.abort();
}
