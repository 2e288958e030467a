import { useState } from 'react';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { p6UiStore } from '../../state/p6-ui-store';

/** The WBS element whose budget the dialog shows first; null for the whole project. */
let budgetsWbsId: string | null = null;

export function openBudgetsDialog(wbsId: string | null): void {
  budgetsWbsId = wbsId;
  p6UiStore.getState().open('budgets');
}

export function BudgetsDialog() {
  const [owner] = useState(budgetsWbsId);
  return (
    <P6DialogFrame title="Budgets" wide>
      To be built for {owner}.
    </P6DialogFrame>
  );
}
