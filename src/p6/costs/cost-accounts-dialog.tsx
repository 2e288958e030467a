import { P6DialogFrame } from '../../panes/dialog/p6-dialog';

export function CostAccountsDialog() {
  return <P6DialogFrame title="Cost Accounts">To be built.</P6DialogFrame>;
}
