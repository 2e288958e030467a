import type { Time } from '../../../basics/time';
import { sameJson } from '../../../basics/unchanged';
import type { Span } from '../../calendar/calendar';
import type { WorkingTime, WorkingTimeException } from './exceptions';

/** What makes a day what it is: the usual hours, none, others than usual, or an exception with or without work. */
export type WorkingDayKind = 'work' | 'off' | 'edited' | 'exception-work' | 'exception-off';

interface WorkingDay {
  kind: WorkingDayKind;
  spans: readonly Span[];
  /** The exception that decides. */
  exception?: WorkingTimeException;
}

/** How work goes on a day. The last exception with work decides, as in all arithmetic, then one without, then the week. */
export function classifyWorkingDay({ exceptions, week }: WorkingTime, day: Time): WorkingDay {
  const own = exceptions.filter(({ from, to }) => from <= day && day <= to);
  const worked = own.findLast(({ working }) => working);
  if (worked) return { kind: 'exception-work', spans: worked.spans, exception: worked };
  if (own.length > 0) return { kind: 'exception-off', spans: [], exception: own[0] };
  const spans = week[new Date(day).getUTCDay()];
  if (spans.length === 0) return { kind: 'off', spans };
  const usual = week.find((other) => other.length > 0);
  return { kind: sameJson(spans, usual) ? 'work' : 'edited', spans };
}
