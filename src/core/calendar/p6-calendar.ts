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
  const { DaysOfWeek, Exceptions } = partsOf(calendar);
  return `(0||CalendarData()((0||DaysOfWeek()(${DaysOfWeek}))(0||Exceptions()(${Exceptions}))))`;
}

/**
 * The text of a calendar with its week and its exceptions as they are now. A part that says the same already stays. Where
 * the text alone does not tell the week, the caller brings the calendar that was read from it.
 */
export function updateP6CalendarData(
  text: string,
  calendar: WorkCalendar,
  asRead = readP6CalendarData('', '', text),
): string {
  const [before, now] = [partsOf(asRead), partsOf(calendar)];
  let updated = text;
  for (const part of ['DaysOfWeek', 'Exceptions'] as const) {
    if (now[part] === before[part]) continue;
    const place = findPart(updated, part);
    if (!place) return writeP6CalendarData(calendar);
    updated = updated.slice(0, place.from) + now[part] + updated.slice(place.to);
  }
  return updated;
}

function partsOf({ week, holidays, workdays = [] }: WorkCalendar) {
  const dayNumber = (date: number) => Math.round((utcDayStart(date) - p6DayZero) / dayMs);
  const exceptions = new Map<number, readonly Span[]>(holidays.map((date) => [dayNumber(date), []]));
  for (const { date, spans } of workdays) exceptions.set(dayNumber(date), spans);
  return {
    DaysOfWeek: week.map((spans, index) => `(0||${index + 1}()(${writeSpans(spans)}))`).join(''),
    Exceptions: [...exceptions]
      .sort(([a], [b]) => a - b)
      .map(([day, spans], index) => `(0||${index}(d|${day})(${writeSpans(spans)}))`)
      .join(''),
  };
}

/** Where the entries of a part stand, between its brackets. */
function findPart(text: string, name: string): { from: number; to: number } | null {
  const opening = text.indexOf(`${name}()(`);
  if (opening < 0) return null;
  const from = opening + name.length + 3;
  let depth = 1;
  for (let to = from; to < text.length; to++) {
    if (text[to] === '(') depth++;
    else if (text[to] === ')' && --depth === 0) return { from, to };
  }
  return null;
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
