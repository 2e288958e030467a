import { P6DialogFrame } from '../../panes/dialog/p6-dialog';

export function FinancialPeriodCalendarDialog() {
  return <P6DialogFrame title="Financial Period Calendar">To be built.</P6DialogFrame>;
}
