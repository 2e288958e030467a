import { counted } from '../../basics/texts';
import { twoDigits, weekdayNames } from '../../basics/time';
import type { ReportSchedule } from './report-schedule';

/** As in "UTC+05:45". */
export function formatUtcOffset(minutes: number): string {
  const size = Math.abs(minutes);
  return `UTC${minutes < 0 ? '-' : '+'}${twoDigits(Math.floor(size / 60))}:${twoDigits(size % 60)}`;
}

/** When a report goes out, to how many people and as what: "Mon, Thu 08:00 UTC+04:00 · 3 recipients · PDF + XLSX". */
export function describeSchedule(schedule: ReportSchedule): string {
  const { utcOffsetMinutes, to, cc, formats } = schedule;
  const attachments = formats.map((format) => format.toUpperCase()).join(' + ');
  const when = `${timingOf(schedule)} ${formatUtcOffset(utcOffsetMinutes)}`;
  return `${when} · ${counted(to.length + cc.length, 'recipient')} · ${attachments}`;
}

function timingOf({ frequency, time, weekdays, monthDay }: ReportSchedule): string {
  if (frequency === 'daily') return `Daily ${time}`;
  if (frequency === 'monthly') return `Monthly, day ${monthDay === -1 ? 'last' : monthDay}, ${time}`;
  // Without any it runs on Mondays.
  const days = weekdays.length > 0 ? weekdays : [1];
  return `${days.map((day) => weekdayNames[day]).join(', ')} ${time}`;
}
