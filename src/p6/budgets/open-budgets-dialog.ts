import { p6UiStore } from '../../state/p6-ui-store';

/** The WBS element whose budget the dialog shows first; null for the whole project. */
export let budgetsWbsId: string | null = null;

/** Opens the Budgets dialog. It stands apart from that, as menus name it before the dialog is loaded. */
export function openBudgetsDialog(wbsId: string | null): void {
  budgetsWbsId = wbsId;
  p6UiStore.getState().open('budgets');
}
