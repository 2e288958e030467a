/*
 * Shows an owner's spending plan by month as a chart and a grid, and lets it be typed or filled
 * from the schedule's cost. Both views draw the same rows, which are worked out from the schedule
 * in each render; a typed amount is committed for its month, and the sums follow with the next
 * render.
 */
import { commitField, commitSchedule } from '../../commands/commit-schedule';
import { scheduleIfConfirmed } from '../../commands/questions';
import { belongsTo, fillSpendingPlan, type SpendingPlanRow, spendingPlanRows } from '../../core/cost/budget';
import { withPlannedMonth } from '../../core/edits/budgets';
import { AmountInput } from '../../panes/amount-input';
import { fieldsNamedBy } from '../../panes/field-columns';
import { EmptyList } from '../../ui/controls/empty-list';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { ToolButton } from '../../ui/controls/tool-button';
import { BudgetFigure } from './budget-figure';
import type { BudgetPageProps } from './budget-owner';
import { SpendingPlanChart } from './spending-plan-chart';

/** What one owner means to spend in each month, held against what the schedule will cost. */
export function SpendingPlan({ schedule, owner }: BudgetPageProps) {
  // May be empty. The chart is drawn only when there are rows, since it reads the first and the
  // last of them unchecked.
  const rows = spendingPlanRows(schedule, owner.id);
  const fill = async () => {
    // The question is asked only if this owner already has entries that would be replaced; the
    // plans of other owners do not count.
    const isPlanned = schedule.spendingPlan?.some((entry) => belongsTo(entry, owner.id));
    const question = 'Replace the spending plan with the planned cost per month?';
    if (isPlanned && !(await scheduleIfConfirmed(question))) return;
    commitSchedule((project) => fillSpendingPlan(project, owner.id), 'Spending plan from schedule');
  };
  // Makes an editable column. The figure is the key for reading the amount from the row and for
  // writing it back, so the two cannot drift apart.
  const planned = (head: string, width: number, figure: 'spending' | 'benefit') =>
    field({ head, width, align: 'right' }, AmountInput, ({ month, [figure]: amount }) => ({
      placeholder: '0',
      value: amount,
      // The id joins owner, month and figure, which tells each cell from every other: spending and
      // benefit of the same month differ in it.
      onChange: (typed) =>
        commitField((project) => withPlannedMonth(project, owner.id, month, { [figure]: typed }), 'Spending plan', {
          id: `${owner.id} ${month} ${figure}`,
          name: month,
        }),
    }));
  const columns: GridColumn<SpendingPlanRow>[] = [
    { head: 'Month', cell: ({ month }) => month },
    planned('Spending plan', 102, 'spending'),
    planned('Benefit plan', 92, 'benefit'),
    {
      ...figureColumn('At-completion cost', 114, ({ planned }) => planned),
      title: 'Actual + remaining cost of the activities in the month',
    },
    figureColumn('Cum. spending', 106, ({ cumSpending }) => cumSpending),
    figureColumn('Cum. at completion', 108, ({ cumPlanned }) => cumPlanned),
    figureColumn('Variance', 116, ({ variance }) => variance),
  ];
  return (
    <div className="budget-page spending-plan tall-heads">
      <div className="budget-fill">
        <ToolButton label="Fill from schedule cost" onClick={() => void fill()} />
        <small className="muted">
          Type a month's spending to change it. Variance = cumulative spending plan − cumulative at-completion cost.
        </small>
      </div>
      {rows.length === 0 ? (
        <EmptyList of={`months with costs for ${owner.label}`}>
          Assign resources to activities that have dates.
        </EmptyList>
      ) : (
        <>
          <SpendingPlanChart rows={rows} />
          <Grid label="Spending Plan" columns={columns} rows={rows} keyOf={({ month }) => month} isLong />
        </>
      )}
    </div>
  );
}

/**
 * A row has no id of its own; its month names it, here and as the key in the grid.
 */
const field = fieldsNamedBy(({ month }: SpendingPlanRow) => month);

function figureColumn(
  head: string,
  width: number,
  amountOf: (row: SpendingPlanRow) => number,
): GridColumn<SpendingPlanRow> {
  // Going through BudgetFigure marks shortfalls. In the Variance column, 100 planned to be spent
  // against 130 of cost is −30 and is marked, while −0.4 is not, as the mark begins at −0.5.
  return { head, width, align: 'right', cell: (row) => <BudgetFigure amount={amountOf(row)} /> };
}
