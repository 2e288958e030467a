import type { ReactNode } from 'react';
import { classNames } from '../../src/ui/class-names';
import { Markup } from './markup';

interface OptionButtonProps {
  /** The letter or box that stands before the text. */
  mark: string;
  text: string;
  /** How it has been judged. */
  judged?: 'right' | 'wrong' | undefined;
  /** Whether it is selected, where options are selected before they are judged. */
  isPicked?: boolean | undefined;
  disabled?: boolean;
  onClick: () => void;
  /** What stands behind the text. */
  children?: ReactNode;
}

/** One answer to choose. */
export function OptionButton({ mark, text, judged, isPicked, disabled, onClick, children }: OptionButtonProps) {
  return (
    <button
      type="button"
      className={classNames('opt', judged, isPicked && 'picked')}
      aria-pressed={isPicked}
      disabled={disabled}
      // One that was judged while others stay open keeps the focus, from which Tab leads to them.
      aria-disabled={judged && true}
      onClick={onClick}
    >
      <span className="mk">{mark}</span>
      <span>
        <Markup text={text} />
        {judged && <span className="sr"> ({judged} answer)</span>}
      </span>
      {children}
    </button>
  );
}

/** The letter of an option, by its place. */
export function letter(place: number): string {
  return 'ABCDEFGH'[place];
}
