import { CircleCheck } from 'lucide-react';
import type { ReactNode } from 'react';
import { classNames } from '../../ui/class-names';
import './pieces.css';

/** A heading with what belongs under it. */
export function Section({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section className="settings-section" aria-label={title}>
      <h3>{title}</h3>
      {children}
    </section>
  );
}

interface CardProps {
  title: string;
  picture: ReactNode;
  isChosen: boolean;
  onChoose: () => void;
  /** The words under the title. */
  children: ReactNode;
}

/** One of a few choices that take a picture and some words each; they stand in an element of the class `cards`. */
export function Card({ title, picture, isChosen, onChoose, children }: CardProps) {
  return (
    <button
      type="button"
      className={classNames('choice-card', isChosen && 'active')}
      aria-pressed={isChosen}
      onClick={onChoose}
    >
      {picture}
      <span className="card-text">
        <b>
          {title}
          {isChosen && <CircleCheck size={16} aria-hidden />}
        </b>
        {children}
      </span>
    </button>
  );
}
