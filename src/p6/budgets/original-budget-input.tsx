import { commitField } from '../../commands/commit-schedule';
import { withOriginalBudget } from '../../core/edits/budgets';
import { AmountInput } from '../../panes/amount-input';

interface OriginalBudgetInputProps {
  /** The WBS element, or with null for its id the project. */
  owner: { id: string | null; code: string };
  budget: number | undefined;
  title?: string | undefined;
}

/** The original budget, never below 0. An emptied field is none. */
export function OriginalBudgetInput({ owner: { id, code }, budget, title }: OriginalBudgetInputProps) {
  const change = (typed: number) => {
    const [field, name] = id === null ? ['Project budget', ''] : ['WBS budget', code];
    commitField((project) => withOriginalBudget(project, id, typed || undefined), field, { id: id ?? '', name });
  };
  return <AmountInput title={title} placeholder="0" value={budget ?? 0} onChange={change} />;
}
