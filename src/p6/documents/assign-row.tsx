import { useMemo, useState } from 'react';
import { type Choice, Select } from '../../ui/controls/choices';
import './documents.css';

interface AssignRowProps {
  /** Stands in the list until something is chosen. */
  prompt: string;
  choices: readonly Choice<string>[];
  /** Tells whether it was done. */
  onAssign: (id: string) => boolean;
}

/** Gives a list another entry, chosen from those that it lacks. */
export function AssignRow({ prompt, choices, onAssign }: AssignRowProps) {
  const [chosen, setChosen] = useState('');
  const options = useMemo((): Choice<string>[] => [['', prompt], ...choices], [prompt, choices]);
  const current = options.some(([id]) => id === chosen) ? chosen : '';
  return (
    <form
      className="inline"
      onSubmit={(event) => {
        event.preventDefault();
        event.currentTarget.querySelector('select')!.focus();
        if (onAssign(current)) setChosen('');
      }}
    >
      <Select className="assign-choice" title={prompt} value={current} options={options} onChange={setChosen} />
      <button type="submit" className="tb framed" disabled={current === ''}>
        Assign
      </button>
    </form>
  );
}
