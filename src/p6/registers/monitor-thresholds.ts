import { counted } from '../../basics/texts';
import { wallClockNow } from '../../basics/time';
import { commitResult, setStatusText } from '../../commands/commit-schedule';
import { applyThresholds } from '../../core/checks/thresholds';

/** Raises issues for the activities outside the thresholds of the open project, and says how many. */
export function monitorThresholds(): void {
  const result = commitResult((schedule) => applyThresholds(schedule, wallClockNow()), 'Monitor thresholds');
  if (!result) return;
  const { checked, created, unreadable } = result;
  // The status line may have no room for all of it.
  const leftOut = unreadable.length > 0 ? `Left out, as it cannot be read: ${unreadable.join('; ')}. ` : '';
  const issues = `${counted(created, 'new issue')} in the Issues window`;
  setStatusText(`${leftOut}Thresholds checked against ${counted(checked, 'activity value')}: ${issues}.`);
}
