import { P6DialogFrame } from '../../panes/dialog/p6-dialog';

export function ExpenseCategoriesDialog() {
  return <P6DialogFrame title="Expense Categories">To be built.</P6DialogFrame>;
}
