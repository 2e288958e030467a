/*
 * A button whose label, title and click depend on whether the training store holds a lesson.
 */
import { GraduationCap } from 'lucide-react';
import { useTraining } from '../state/training-store';
import { classNames } from '../ui/class-names';
import './training-button.css';

/** Opens the learning centre, or brings back the card of the running lesson. */
export function TrainingButton({ className = 'tb' }: { className?: string }) {
  const isLearning = useTraining.useValue(({ lessonId }) => lessonId !== null);
  const press = () => {
    // Read at the click, not while rendering, so a change of `minimized` alone does not draw the
    // button again.
    const { minimized, setMinimized, openCatalog } = useTraining.getState();
    // Only a minimized card is brought back; with the card already showing, a click opens the
    // catalogue, as it does without a lesson.
    if (isLearning && minimized) setMinimized(false);
    else openCatalog();
  };
  return (
    <button
      type="button"
      className={classNames(className, 'training-btn', isLearning && 'primary')}
      title={
        isLearning ? 'Training mode is on: open the lesson card' : 'Training mode: guided lessons for new planners'
      }
      onClick={press}
    >
      <GraduationCap size={16} aria-hidden />
      {isLearning ? 'Training' : 'Learn'}
    </button>
  );
}
