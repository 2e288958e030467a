/*
 * Edits the expense categories of a schedule, which are plain names without ids: a category is
 * known by its place in the list, and expenses refer to it by its text. Selection, renaming and
 * deletion therefore go by place, while the use counts and the search for expenses go by name.
 * Renaming passes on the ids of the expenses that are to follow the new name.
 */
import { commitField, commitSchedule } from '../../commands/commit-schedule';
import {
  addExpenseCategory,
  deleteExpenseCategory,
  expensesOfCategory,
  expensesPerCategory,
  renameExpenseCategory,
} from '../../core/edits/expense-categories';
import type { RegisterRow, Schedule } from '../../core/schedule/schedule';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { SideButton, SideGap } from '../../panes/dialog/side-buttons';
import { fieldsNamedBy } from '../../panes/field-columns';
import { closeP6Dialog } from '../../state/p6-ui-store';
import { noneYet } from '../../ui/controls/empty-list';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { focusToRetype } from '../../ui/focus';
import { useCurrentRecord } from '../../ui/use-current-record';
import { FollowedInput } from './followed-input';

const field = fieldsNamedBy<string>();

const noExpenses: readonly RegisterRow[] = [];

/** Maintains the categories that expenses can have, and renames those of the expenses with them. */
export function ExpenseCategoriesDialog({ schedule }: { schedule: Schedule }) {
  const { current, unnamed, select, selectNew } = useCurrentRecord<number>();
  const categories = schedule.expenseCategories ?? [];
  // Keyed by the category's name. The Used column shows 0 for a category still without a name,
  // whatever is counted under the empty text.
  const uses = expensesPerCategory(schedule.registers?.expenses ?? noExpenses);
  // The place can outlast its category: with place 2 current and the list down to two names, 2 < 2
  // fails and Delete is disabled.
  const hasSelected = current !== null && current < categories.length;

  const add = () => {
    // The list here is still the one from before the commit, so its length is the place of the new
    // last entry: after places 0 to 2 comes 3. This holds only while additions go to the end.
    if (commitSchedule(addExpenseCategory, 'Add expense category')) selectNew(categories.length);
  };
  const remove = (place: number) => {
    // The selection is cleared because the next category would move into the freed place and seem
    // selected.
    const isDone = commitSchedule((project) => deleteExpenseCategory(project, place), 'Delete expense category');
    if (isDone) select(null);
  };
  // The place stands in for an id in the description of the field, next to the name from before
  // this change.
  const rename = (place: number, name: string, expenseIds: ReadonlySet<string>) =>
    commitField((project) => renameExpenseCategory(project, place, name, expenseIds), 'Expense category', {
      id: String(place),
      name: categories[place],
    });

  const columns: GridColumn<string>[] = [
    field({ head: 'Expense Category' }, FollowedInput, (name, place) => ({
      ref: place === unnamed ? focusToRetype : undefined,
      value: name,
      // Searches by the name as drawn. FollowedInput asks on focus and keeps the answer until the
      // field is left, so a half-typed name does not pull in the expenses of another category.
      findExpenses: () => expensesOfCategory(schedule, name),
      onChange: (typed, expenseIds) => rename(place, typed, expenseIds),
    })),
    { head: 'Used', width: 80, align: 'right', cell: (name) => (name && uses.get(name)) || 0 },
  ];
  const foot = (
    <>
      <SideButton label="Close" primary onClick={closeP6Dialog} />
      <SideGap />
      <SideButton label="Add" onClick={add} />
      <SideButton label="Delete" disabled={!hasSelected} onClick={() => hasSelected && remove(current)} />
    </>
  );
  return (
    <P6DialogFrame title="Expense Categories" width={520} help="expense-categories" foot={foot}>
      <Grid
        label="Expense Categories"
        columns={columns}
        rows={categories}
        isSelected={(_, place) => place === current}
        onSelect={(_, place) => select(place)}
        isLong
        height={320}
        empty={noneYet('categories', 'Press Add for the first one, such as Materials, Subcontract or Travel.')}
      />
    </P6DialogFrame>
  );
}
