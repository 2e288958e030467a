import { useState } from 'react';
import { NumberInput } from '../../src/ui/controls/fields';

interface NumberAnswerProps {
  label: string;
  unit?: string | undefined;
  disabled?: boolean;
  /** Gets null when the box holds no number. */
  onSubmit: (answer: number | null) => void;
}

/** A box for a number that was worked out. */
export function NumberAnswer({ label, unit, disabled = false, onSubmit }: NumberAnswerProps) {
  const [answer, setAnswer] = useState<number | null>(null);
  return (
    <form
      className="rowbtns numin"
      onSubmit={(event) => {
        event.preventDefault();
        onSubmit(answer);
      }}
    >
      <NumberInput
        title={label}
        placeholder="answer"
        step="any"
        value={answer}
        onChange={setAnswer}
        onClear={() => setAnswer(null)}
        disabled={disabled}
      />
      {unit && <span className="muted mono">{unit}</span>}
      <button type="submit" className="btn" disabled={disabled}>
        Submit
      </button>
    </form>
  );
}

/** Whether a worked-out answer is right. What a computer loses in fractions must not refuse one at the very limit. */
export function isWithin(answer: number, right: number, tolerance = 0.01): boolean {
  return Math.abs(answer - right) <= tolerance + 1e-9;
}
