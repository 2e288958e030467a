import { dayMs, formatClockTime, utcDayStart } from '../../basics/time';
import { type Span, standardWeek, type WorkCalendar } from './calendar';

const p6DayZero = Date.UTC(1899, 11, 30);

/** A calendar from the nested text in which P6 stores it. Only what is understood is read. */
export function readP6CalendarData(id: string, name: string, text: string, hoursPerDay = 8): WorkCalendar {
  const weekAt = text.indexOf('DaysOfWeek');
  const exceptionsAt = text.indexOf('Exceptions');
  const weekText = weekAt < 0 ? '' : text.slice(weekAt, exceptionsAt < weekAt ? undefined : exceptionsAt);
  const exceptionsText = exceptionsAt < 0 ? '' : text.slice(exceptionsAt);

  const week: Span[][] = Array.from({ length: 7 }, () => []);
  for (const [weekday, spans] of readEntries(weekText, /\(0\|\|([1-7])\(\)\(/g)) week[weekday - 1] = spans;

  const holidays: number[] = [];
  const workdays: { date: number; spans: Span[] }[] = [];
  for (const [dayNumber, spans] of readEntries(exceptionsText, /\(0\|\|\d+\(d\|(\d{1,7})\)\(/g)) {
    const date = p6DayZero + dayNumber * dayMs;
    if (spans.length > 0) workdays.push({ date, spans });
    else holidays.push(date);
  }
  const hasWeek = week.some((spans) => spans.length > 0);
  return { id, name, week: hasWeek ? week : standardWeek(), holidays, workdays, hoursPerDay };
}

/** The text in which P6 stores a calendar. */
export function writeP6CalendarData(calendar: WorkCalendar): string {
  const week = calendar.week.map((spans, index) => `(0||${index + 1}()(${writeSpans(spans)}))`).join('');
  const exceptions = [...calendar.holidays.map((date) => ({ date, spans: [] as Span[] })), ...(calendar.workdays ?? [])]
    .map(({ date, spans }, index) => {
      const dayNumber = Math.round((utcDayStart(date) - p6DayZero) / dayMs);
      return `(0||${index}(d|${dayNumber})(${writeSpans(spans)}))`;
    })
    .join('');
  return `(0||CalendarData()((0||DaysOfWeek()(${week}))(0||Exceptions()(${exceptions}))))`;
}

/** The number that opens each entry, with the spans that stand before the next one. */
function* readEntries(text: string, opening: RegExp): Generator<[number: number, spans: Span[]]> {
  const openings = [...text.matchAll(opening)];
  for (const [index, match] of openings.entries()) {
    const entry = text.slice(match.index + match[0].length, openings[index + 1]?.index);
    yield [Number(match[1]), readSpans(entry)];
  }
}

function readSpans(text: string): Span[] {
  const spans: Span[] = [];
  for (const [, first, hours, minutes, second, otherHours, otherMinutes] of text.matchAll(
    /([sf])\|(\d{1,2}):(\d\d)\|([sf])\|(\d{1,2}):(\d\d)/g,
  )) {
    if (first === second) continue;
    const one = Number(hours) + Number(minutes) / 60;
    const other = Number(otherHours) + Number(otherMinutes) / 60;
    const [from, to] = first === 's' ? [one, other] : [other, one];
    const end = to === 0 ? 24 : to;
    if (end > from && end <= 24) spans.push([from, end]);
  }
  return spans.sort((a, b) => a[0] - b[0]);
}

function writeSpans(spans: readonly Span[]): string {
  return spans
    .map(([from, to], index) => `(0||${index}(s|${formatClockTime(from)}|f|${formatClockTime(to)})())`)
    .join('');
}
