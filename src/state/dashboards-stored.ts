import { makeId } from '../basics/ids';
import { onStoredElsewhere, writeStored } from '../platform/local-storage';

/** Gets another value with each change of the stored dashboards, which the browser tells its other windows. */
const storedKey = 'vantrel.reports.stored.v1';

/** Has the other windows of this browser that show dashboards list them anew. */
export function tellDashboardsStored(): void {
  writeStored(storedKey, makeId('stored'));
}

/** Calls back whenever another window has told so; the result stops that. */
export const onDashboardsStoredElsewhere = (callback: () => void) => onStoredElsewhere(storedKey, callback);
