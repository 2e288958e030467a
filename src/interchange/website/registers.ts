import { textOf } from '../../basics/keyed-texts';
import { documentPage, publicLocation } from '../../core/edits/documents';
import { byId } from '../../core/schedule/lookups';
import { registerKinds } from '../../core/schedule/registers';
import type { RegisterRow, Schedule } from '../../core/schedule/schedule';
import { html, type Markup } from '../html';
import { activityAnchor } from './activities';
import { type PageColumn, table } from './tables';

/** What is of no use to the readers of the site. */
const leftOut = ['Tracking Layout', 'Reviewer', 'Private Location'];

/** They would else break at their hyphens. */
const wholeTitles = ['Reference No.', 'Revision Date', 'Date Identified'];
/** On a narrow page, they would else be columns of single words. */
const longTitles = ['Title', 'Public Location', 'Issue Name', 'Notes', 'Risk Name', 'Response'];

/** A register of the project, whose rows lead to their activities where the site has a page of these. */
export function register(schedule: Schedule, kind: 'documents' | 'issues' | 'risks', hasActivities: boolean): Markup {
  const rows = schedule.registers?.[kind] ?? [];
  if (rows.length === 0) return html`<p class="muted">None recorded.</p>`;
  const activities = byId(schedule.activities);
  const titles = registerKinds[kind].columns.filter((title) => !leftOut.includes(title));
  const columns = titles.map(
    (title): PageColumn<RegisterRow> => ({
      head: title,
      className: wholeTitles.includes(title) ? 'whole' : longTitles.includes(title) ? 'long' : undefined,
      cell: (row) => (title === 'Public Location' ? location(row) : textOf(row.values, title)),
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

/** The page that a link leads to is not told where the reader came from. */
function location(document: RegisterRow): Markup | string {
  const text = publicLocation(document).trim();
  return documentPage(document) ? html`<a href="${text}" target="_blank" rel="noopener noreferrer">${text}</a>` : text;
}
