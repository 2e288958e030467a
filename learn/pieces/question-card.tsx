import type { ReactNode } from 'react';
import { ArrivingCard } from './arriving-card';
import { ProgressBar } from './progress-bar';

interface QuestionCardProps {
  /** Which of how many questions it is. */
  title: string;
  /** How many have been answered right. */
  score: string;
  /** The share of the questions that lie behind. */
  share: number;
  question: ReactNode;
  children: ReactNode;
}

/** One question of a series, with its answers. */
export function QuestionCard({ title, score, share, question, children }: QuestionCardProps) {
  return (
    <ArrivingCard
      lead={
        <>
          <div className="asked">
            <h2>{title}</h2>
            <span className="muted mono">{score}</span>
          </div>
          <ProgressBar share={share} />
          <p className="question">{question}</p>
        </>
      }
    >
      {children}
    </ArrivingCard>
  );
}
