import { formatShortDate, type Time } from '../../basics/time';
import type { ActivityStatus } from '../schedule/activity';
import type { Schedule } from '../schedule/schedule';

/** "05-Mar-24"; a dash for a missing date. */
export function formatDay(time: Time | null | undefined): string {
  return time == null || Number.isNaN(new Date(time).getTime()) ? '–' : formatShortDate(time);
}

/** A text of a dashboard with what it says of the project in place of "{project}" and the like. */
export function fillPlaceholders(text: string, schedule: Schedule | null): string {
  const { dataDate = null, baselineInfo } = schedule ?? {};
  // As functions, since "$&" in a name means itself.
  return text
    .replaceAll('{datadate}', () => formatDay(dataDate))
    .replaceAll('{project}', () => (schedule ? `${schedule.projectCode} – ${schedule.projectName}` : ''))
    .replaceAll('{baseline}', () => baselineInfo?.name || 'project baseline')
    .replaceAll('{baselinedate}', () => formatDay(baselineInfo?.dataDate ?? dataDate));
}

export const statusTexts: Readonly<Record<ActivityStatus, string>> = {
  complete: 'Complete',
  'in-progress': 'In progress',
  'not-started': 'Not started',
};
