import type { SequenceExercise } from '../content/sequences';

export function SequenceView({ exercise }: { exercise: SequenceExercise }) {
  return <div className="card">{exercise.id}</div>;
}
