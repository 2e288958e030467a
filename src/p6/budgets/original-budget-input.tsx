import { commitField } from '../../commands/commit-schedule';
import { withOriginalBudget } from '../../core/edits/budgets';
import { NumberInput } from '../../ui/controls/fields';

interface OriginalBudgetInputProps {
  /** The WBS element, or with null for its id the project. */
  owner: { id: string | null; code: string };
  budget: number | undefined;
  title: string;
}

/** The original budget, never below 0. An emptied field is none. */
export function OriginalBudgetInput({ owner: { id, code }, budget, title }: OriginalBudgetInputProps) {
  const change = (typed: number | undefined) => {
    const [field, name] = id === null ? ['Project budget', ''] : ['WBS budget', code];
    commitField((project) => withOriginalBudget(project, id, typed), field, { id: id ?? '', name });
  };
  return (
    <NumberInput
      title={title}
      min={0}
      placeholder="0"
      value={budget ?? null}
      onChange={change}
      onClear={() => change(undefined)}
    />
  );
}
