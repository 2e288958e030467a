import { showInDialog } from '../ui/dialogs/dialog';
import { setStatusText } from './commit-schedule';

/** What is said of a layout, a filter and the like when the browser has refused to keep it. */
export function untilClosed(record: string): string {
  return `The ${record} lasts only until the page is closed: the browser has refused to keep it.`;
}

/** Says so in the open dialog and in the status line, unless the record has been kept; tells whether it was. */
export function sayUnlessKept(isKept: boolean, record: string): boolean {
  if (isKept) return true;
  setStatusText(untilClosed(record));
  showInDialog(untilClosed(record));
  return false;
}
