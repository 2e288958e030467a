import { Plus } from 'lucide-react';
import { commitRecord, commitSchedule } from '../../commands/commit-schedule';
import { belongsTo } from '../../core/cost/budget';
import { newBudgetChange } from '../../core/edits/budgets';
import { addRecord, removeRecord } from '../../core/edits/change-records';
import type { BudgetChange } from '../../core/schedule/schedule';
import { AmountInput } from '../../panes/amount-input';
import { labelChoices } from '../../ui/controls/choice-lists';
import { Select } from '../../ui/controls/choices';
import { noneYet } from '../../ui/controls/empty-list';
import { DateInput, TextInput } from '../../ui/controls/fields';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { ToolButton } from '../../ui/controls/tool-button';
import { focusToRetype } from '../../ui/focus';
import { useCurrentRecord } from '../../ui/use-current-record';
import type { BudgetPageProps } from './budget-owner';

const statuses = labelChoices<BudgetChange['status']>({
  pending: 'Pending',
  approved: 'Approved',
  'not-approved': 'Not approved',
});

/** The changes to the budget of one owner, each with who decides on it and how. */
export function BudgetLog({ schedule, owner }: BudgetPageProps) {
  const { current, unnamed, select, selectNew } = useCurrentRecord();
  const changes = (schedule.budgetChanges ?? []).filter((change) => belongsTo(change, owner.id));

  const add = () => {
    const change = newBudgetChange(schedule, owner.id);
    if (commitSchedule((project) => addRecord(project, 'budgetChanges', change), 'Add budget change')) {
      selectNew(change.id);
    }
  };
  const columns: GridColumn<BudgetChange>[] = [
    {
      head: 'Date',
      width: 126,
      cell: (change) => (
        <DateInput title="Date" value={change.date} onChange={(date) => date !== null && edit(change, { date })} />
      ),
    },
    {
      head: 'Amount',
      width: 120,
      align: 'right',
      cell: (change) => (
        <AmountInput
          ref={change.id === unnamed ? focusToRetype : undefined}
          title="Amount"
          placeholder="0"
          value={change.amount}
          onChange={(amount) => edit(change, { amount })}
        />
      ),
    },
    {
      head: 'Reason',
      cell: (change) => (
        <TextInput
          title={change.reason}
          aria-label="Reason"
          value={change.reason}
          onChange={(reason) => edit(change, { reason })}
        />
      ),
    },
    {
      head: 'Responsible',
      width: 140,
      cell: (change) => (
        <TextInput
          title="Responsible"
          value={change.responsible}
          onChange={(responsible) => edit(change, { responsible })}
        />
      ),
    },
    {
      head: 'Status',
      width: 120,
      cell: (change) => (
        <Select
          title="Status"
          value={change.status}
          options={statuses}
          onChange={(status) => edit(change, { status })}
        />
      ),
    },
  ];
  return (
    <div className="budget-page">
      <div className="inline">
        <ToolButton icon={Plus} label="Add change" onClick={add} />
      </div>
      <Grid
        label="Budget Log"
        columns={columns}
        rows={changes}
        keyOf={({ id }) => id}
        isSelected={({ id }) => id === current}
        onSelect={({ id }) => select(id)}
        onRemove={({ id }) =>
          commitSchedule((project) => removeRecord(project, 'budgetChanges', id), 'Delete budget change')
        }
        removeLabel="Delete"
        isLong
        empty={noneYet(
          `budget changes for ${owner.label}`,
          'Approved changes add to the current budget; pending ones only to the proposed budget.',
        )}
      />
    </div>
  );
}

function edit({ id, reason }: BudgetChange, fields: Partial<BudgetChange>): void {
  commitRecord('budgetChanges', { id, name: reason }, (change) => ({ ...change, ...fields }), 'Budget change');
}
