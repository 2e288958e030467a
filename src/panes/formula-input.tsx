import { useId, useState } from 'react';
import { formulaCompletions, formulaFault } from '../core/fields/formula-fields';
import { SettledInput } from '../ui/controls/fields';

interface FormulaInputProps {
  title: string;
  /** As it is stored; empty for values that are entered by hand. */
  formula: string;
  placeholder?: string;
  onChange: (formula: string) => void;
}

/** A formula, taken when the field is left, with what is wrong with it beneath. Columns are suggested while it is typed. */
export function FormulaInput({ title, formula, placeholder = '(entered by hand)', onChange }: FormulaInputProps) {
  const list = useId();
  const [typed, setTyped] = useState<string | null>(null);
  const fault = formula === '' ? null : formulaFault(formula);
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
          formulaCompletions(typed).map((completion) => <option key={completion} value={completion} />)}
      </datalist>
      {fault && <p className="bad">{fault}</p>}
    </>
  );
}
