import { lazy, Suspense, useLayoutEffect } from 'react';
import { useTraining } from '../state/training-store';
import { ErrorBoundary } from '../ui/error-boundary';
import { CentreLayer } from './centre/centre-layer';

const LessonCard = lazy(async () => ({ default: (await import('./card/lesson-card')).LessonCard }));
const LearningCentre = lazy(async () => ({ default: (await import('./centre/learning-centre')).LearningCentre }));

/** The running lesson and the learning centre, over whatever else the main window shows. */
export function TrainingOverlay() {
  const lessonId = useTraining.useValue((state) => state.lessonId);
  const isCentreOpen = useTraining.useValue(({ catalog }) => catalog);
  const isLearning = lessonId !== null;
  useLayoutEffect(() => {
    document.documentElement.classList.toggle('training-on', isLearning);
  }, [isLearning]);
  return (
    <div className="training-overlay" data-over-all>
      <ErrorBoundary>
        <Suspense>{isLearning && <LessonCard key={lessonId} />}</Suspense>
        {isCentreOpen && (
          <CentreLayer>
            <Suspense>
              <LearningCentre />
            </Suspense>
          </CentreLayer>
        )}
      </ErrorBoundary>
    </div>
  );
}
