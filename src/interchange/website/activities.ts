/*
 * Writes the table of activities under their WBS elements and gives each row an id that links from
 * other pages can lead to. The columns and row attributes are set up here, while writeOutline
 * orders the rows and hands their markup to `write` in steps.
 */
import type { Steps } from '../../basics/steps';
import type { Time } from '../../basics/time';
import { formatDate } from '../../core/fields/display';
import { activityStatusLabels } from '../../core/fields/labels';
import { activityKey } from '../../core/merged-projects/members';
import { type Activity, isOpenCritical } from '../../core/schedule/activity';
import { dayHours, hoursAsDays } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { html, type WriteMarkup } from '../html';
import { type PageColumn, writeOutline } from './tables';

export function* writeActivities(schedule: Schedule, write: WriteMarkup): Steps {
  // Makes a column of durations. `hours` picks the figure, and dayHours gives the length of a day
  // for that activity, so 42 hours at 8 a day show as 5.3.
  const days = (head: string, hours: (activity: Activity) => number | null): PageColumn<Activity> => ({
    head,
    className: 'num',
    cell: (activity) => hoursAsDays(hours(activity), dayHours(schedule, activity), 1),
  });
  const columns: PageColumn<Activity>[] = [
    { head: 'Activity ID', cell: ({ code }) => code },
    { head: 'Activity Name', className: 'name', cell: ({ name }) => name },
    days('Orig. Dur (d)', ({ originalDurationHours }) => originalDurationHours),
    days('Rem. Dur (d)', ({ remainingDurationHours }) => remainingDurationHours),
    { head: 'Start', cell: ({ actualStart, start }) => dateText(actualStart, start) },
    { head: 'Finish', cell: ({ actualFinish, finish }) => dateText(actualFinish, finish) },
    days('Total Float (d)', ({ totalFloatHours }) => totalFloatHours),
    { head: '% Complete', className: 'num', cell: ({ percentComplete }) => `${Math.round(percentComplete)}%` },
    { head: 'Status', cell: ({ status }) => activityStatusLabels[status] },
  ];
  const attributes = (activity: Activity) =>
    html` id="${activityAnchor(schedule, activity)}"${isOpenCritical(activity) ? html` class="crit"` : null}`;
  // Has to run to its end before the note is written, or the note would land inside the table.
  yield* writeOutline(schedule, { className: 'activities', columns, attributes }, write);
  write(html`<p class="muted">Red names are open critical activities. A = actual date.</p>`);
}

/** What the row of an activity is found by: its Activity ID, which projects that are open as one may share. */
export function activityAnchor(schedule: Schedule, activity: Activity): string {
  // Stands unencoded in the id, while the registers percent-encode it for their links: "C 50%" is
  // reached by "#C%2050%25". Both must use this function.
  return activityKey(schedule, activity);
}

/**
 * An actual date wins over the planned one and is marked, as in "03-Mar-26 A".
 */
function dateText(actual: Time | null, planned: Time | null): string {
  return actual === null ? formatDate(planned) : `${formatDate(actual)} A`;
}
