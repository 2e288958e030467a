import { type ReactNode, useId } from 'react';

interface ChoiceLineProps {
  /** The same for all that exclude each other. */
  group: string;
  name: string;
  hint: string;
  checked: boolean;
  onChoose: () => void;
  /** What stands at the end of the line. */
  children?: ReactNode;
}

/** One of several choices that take a few words each. */
export function ChoiceLine({ group, name, hint, checked, onChoose, children }: ChoiceLineProps) {
  const id = useId();
  return (
    <label className="choice-line">
      <input
        type="radio"
        name={group}
        checked={checked}
        onChange={onChoose}
        aria-labelledby={`${id}name`}
        aria-describedby={`${id}hint`}
      />
      <span>
        <b id={`${id}name`}>{name}</b>
        <small id={`${id}hint`} className="muted">
          {hint}
        </small>
      </span>
      {children}
    </label>
  );
}
