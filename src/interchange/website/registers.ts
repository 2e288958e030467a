import { textOf } from '../../basics/keyed-texts';
import { webPageAt } from '../../basics/web-address';
import { byId } from '../../core/schedule/lookups';
import type { RegisterRow, Schedule } from '../../core/schedule/schedule';
import { activityAnchor } from './activities';
import { html, type Markup } from './html';
import { type PageColumn, table } from './tables';

const columnTitles = {
  documents: [
    'Title',
    'Reference No.',
    'Version',
    'Category',
    'Status',
    'Deliverable',
    'Author',
    'Revision Date',
    'Public Location',
  ],
  issues: ['Issue Name', 'Priority', 'Status', 'Responsible', 'Date Identified', 'Notes'],
  risks: [
    'Risk ID',
    'Risk Name',
    'Category',
    'Probability',
    'Impact (Schedule)',
    'Impact (Cost)',
    'Response',
    'Owner',
    'Status',
  ],
};

/** A register of the project, whose rows lead to their activities where the site has a page of these. */
export function register(schedule: Schedule, kind: keyof typeof columnTitles, hasActivities: boolean): Markup {
  const rows = schedule.registers?.[kind] ?? [];
  if (rows.length === 0) return html`<p class="muted">None recorded.</p>`;
  const activities = byId(schedule.activities);
  const columns = columnTitles[kind].map(
    (title): PageColumn<RegisterRow> => ({
      head: title,
      cell: ({ values }) => (title === 'Public Location' ? location(values) : textOf(values, title)),
    }),
  );
  const activityLink = ({ activityId }: RegisterRow) => {
    const activity = activities.get(activityId ?? '');
    if (!activity || !hasActivities) return activity?.code;
    const anchor = encodeURIComponent(activityAnchor(schedule, activity));
    return html`<a href="activities.html#${anchor}">${activity.code}</a>`;
  };
  return table([...columns, { head: 'Activity', cell: activityLink }], rows);
}

/** Only addresses of the web become links. The page that they lead to is not told where the reader came from. */
function location(values: RegisterRow['values']): Markup | string {
  const text = textOf(values, 'Public Location') || textOf(values, 'Location / URL');
  const address = text.trim();
  return webPageAt(address)
    ? html`<a href="${address}" target="_blank" rel="noopener noreferrer">${address}</a>`
    : text;
}
