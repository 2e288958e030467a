/*
 * Lists the budget changes of one owner in an editable grid and turns each edit into a commit on
 * the schedule. The rows are filtered anew from the schedule in each render; local state holds
 * only which record is current and which is new and still unnamed. Adding commits first and
 * selects afterwards, cells write through the column builders at the end of the module, and
 * deleting goes by id.
 */
import { Plus } from 'lucide-react';
import { commitRecord, commitSchedule } from '../../commands/commit-schedule';
import { belongsTo } from '../../core/cost/budget';
import { newBudgetChange } from '../../core/edits/budgets';
import { addRecord, removeRecord } from '../../core/edits/change-records';
import type { BudgetChange } from '../../core/schedule/schedule';
import { fieldColumns } from '../../panes/field-columns';
import { labelChoices } from '../../ui/controls/choice-lists';
import { noneYet } from '../../ui/controls/empty-list';
import { Grid } from '../../ui/controls/grid';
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
  // A schedule without any budget changes counts as an empty list. For the whole project the
  // owner's id is null, and belongsTo gets it as it is.
  const changes = (schedule.budgetChanges ?? []).filter((change) => belongsTo(change, owner.id));

  const add = () => {
    // Made before the commit, so that its id is at hand for the selection below.
    const change = newBudgetChange(schedule, owner.id);
    // The new row is selected only when the commit went through; otherwise the selection would
    // name a record that the schedule does not have.
    if (commitSchedule((project) => addRecord(project, 'budgetChanges', change), 'Add budget change')) {
      selectNew(change.id);
    }
  };
  // Built inside the component because the Amount cell of the unnamed row takes the focus, and
  // which row that is changes between renders.
  const columns = [
    date('Date', 'date', 126),
    amount('Amount', 'amount', 120, ({ id }) => ({
      placeholder: '0',
      ref: id === unnamed ? focusToRetype : undefined,
    })),
    text('Reason', 'reason'),
    text('Responsible', 'responsible', 140),
    choice('Status', 'status', statuses, 120),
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

/**
 * BudgetLog uses these although they stand below it, which works because it runs only after the
 * whole module has been evaluated. A change has no name of its own, so its reason stands in for
 * one. The edited fields are spread over the record that the commit hands in, not over the drawn
 * row.
 */
const { amount, choice, date, text } = fieldColumns<BudgetChange>(
  ({ id, reason }, fields) =>
    commitRecord('budgetChanges', { id, name: reason }, (change) => ({ ...change, ...fields }), 'Budget change'),
  'reason',
);
