import type { LevelReview } from '../content/course';

export function ReviewView({ review }: { review: LevelReview }) {
  return <div className="card">{review.id}</div>;
}
