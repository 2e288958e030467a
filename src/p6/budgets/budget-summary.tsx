/*
 * Shows the budget of one owner as an input for the original amount above a table of read-only
 * figures. One summary per render feeds both, so the input and the table cannot disagree.
 */
import { type WbsBudgetSummary, wbsBudgetSummary } from '../../core/cost/budget';
import { FactTable } from '../../panes/dialog/fact-table';
import { Field } from '../../ui/controls/fields';
import { BudgetFigure } from './budget-figure';
import type { BudgetPageProps } from './budget-owner';
import { OriginalBudgetInput } from './original-budget-input';

/**
 * The order here is the order in the table, and each key must be a figure of the summary, which
 * the type checks. The hints say how figures build on each other: 100 original and 20 approved
 * give a current budget of 120, and 5 pending make 125 proposed.
 */
const figures: readonly (readonly [title: string, figure: keyof WbsBudgetSummary, hint?: string])[] = [
  ['Original budget', 'original'],
  ['Approved changes', 'approvedChanges'],
  ['Current budget', 'current', 'original + approved changes'],
  ['Pending changes', 'pendingChanges'],
  ['Proposed budget', 'proposed', 'current + pending'],
  ['Distributed', 'distributed', 'current budgets one level down'],
  ['Undistributed', 'undistributed'],
  ['Funded', 'funded'],
  ['Unfunded', 'unfunded'],
  ['Budgeted cost (activities)', 'plannedCost'],
  ['Total spending plan', 'spendingPlan'],
];

/** The original budget, and all that has become of it. */
export function BudgetSummary({ schedule, owner }: BudgetPageProps) {
  const summary = wbsBudgetSummary(schedule, owner.id);
  const title = `Original budget of ${owner.label}`;
  return (
    <div className="budget-page">
      <Field label={title} className="budget-original">
        <OriginalBudgetInput owner={owner} budget={summary.original} title={title} />
      </Field>
      <FactTable
        facts={figures.map(([name, figure, hint]) => [
          name,
          <BudgetFigure key={name} amount={summary[figure]} />,
          hint,
        ])}
      />
    </div>
  );
}
