import { useId, useState } from 'react';
import { formulaCompletions, formulaFault } from '../core/fields/formula-fields';
import type { Schedule, UdfDefinition } from '../core/schedule/schedule';
import { SettledInput } from '../ui/controls/fields';

interface FormulaInputProps {
  title: string;
  /** The user field, as it is stored. Without a formula, its values are entered by hand. */
  field: UdfDefinition;
  /** The project with all its user fields. */
  schedule: Schedule;
  placeholder?: string;
  onChange: (formula: string) => void;
}

/** A formula, taken when the field is left, with what is wrong with it beneath. Columns are suggested while it is typed. */
export function FormulaInput({
  title,
  field,
  schedule,
  placeholder = '(entered by hand)',
  onChange,
}: FormulaInputProps) {
  const { formula = '' } = field;
  const list = useId();
  const [typed, setTyped] = useState<string | null>(null);
  const fault = formula === '' ? null : formulaFault(field, schedule);
  return (
    <>
      <SettledInput
        title={title}
        placeholder={placeholder}
        list={list}
        aria-invalid={fault !== null}
        value={formula}
        onChange={onChange}
        onFocus={() => setTyped(formula)}
        onInput={({ currentTarget }) => setTyped(currentTarget.value)}
      />
      <datalist id={list}>
        {typed !== null &&
          formulaCompletions(typed, schedule).map((completion) => <option key={completion} value={completion} />)}
      </datalist>
      {fault && <p className="bad">{fault}</p>}
    </>
  );
}
