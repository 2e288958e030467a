import { remembered } from '../../basics/remembered';
import { dayMs } from '../../basics/time';
import { makeTree } from '../../basics/tree';
import { sameJson } from '../../basics/unchanged';
import {
  exceptionDays,
  type Span,
  standardWeek,
  type WorkCalendar,
  withExceptionDays,
} from '../../core/calendar/calendar';
import { readP6CalendarData } from '../../core/calendar/p6-calendar';
import { byId } from '../../core/schedule/lookups';
import type { Schedule, XerRow, XerTables } from '../../core/schedule/schedule';
import { rowsOf } from '../../core/schedule/xer-source';
import { firstText, identified, numberOf } from './rows';

/*
 * A calendar of P6 may have a base: its exceptions hold too, except on days for which the calendar has one of its own. Here
 * each calendar has all of its exceptions itself, and a file gets only those that it does not have from its base.
 */

/** The calendars of the project and those that the whole file shares. */
export function readCalendars(tables: XerTables, projectId: string): WorkCalendar[] {
  const { byId: nodes, parentOf } = treeOf(tables);
  // Many may have the same base.
  const exceptionsIn = remembered((row: XerRow) => exceptionDays(ownCalendar(row)));
  return [...nodes.values()]
    .filter(({ row }) => !row.proj_id || row.proj_id === projectId || row.clndr_type !== 'CA_Project')
    .map((node) => {
      const calendar = ownCalendar(node.row);
      const days = exceptionDays(calendar);
      const own = days.size;
      for (let base = parentOf.get(node.id); base; base = parentOf.get(base.id)) {
        for (const [day, spans] of exceptionsIn(base.row)) if (!days.has(day)) days.set(day, spans);
      }
      return days.size > own ? withExceptionDays(calendar, days) : calendar;
    });
}

/** A calendar as its row tells it, without what it has from its base. */
export function ownCalendar(row: XerRow): WorkCalendar {
  const text = row.clndr_data ?? '';
  const hours = numberOf(row, 'day_hr_cnt');
  const name = firstText(row, 'clndr_name', 'clndr_id');
  const calendar = readP6CalendarData(row.clndr_id, name, text, hours > 0 ? hours : 8);
  return row.base_clndr_id && !text.includes('DaysOfWeek') ? { ...calendar, week: weekWithBase() } : calendar;
}

/** P6 does not take over the week of the base. */
function weekWithBase(): Span[][] {
  return standardWeek().map((spans) => (spans.length > 0 ? [[8, 16]] : []));
}

/** Calendars as a file tells them: a day on which the base has an exception, and they do not, is one of theirs. */
export function withoutInherited(calendars: readonly WorkCalendar[], inFile: Schedule): WorkCalendar[] {
  const { byId: nodes, parentOf } = treeOf(inFile.sourceXer!);
  const known = byId(inFile.calendars);
  return calendars.map((calendar) => {
    const baseId = known.has(calendar.id) && parentOf.get(calendar.id)?.id;
    const base = baseId && (byId(calendars).get(baseId) ?? known.get(baseId));
    if (!base) return calendar;
    const inherited = exceptionDays(base);
    const days = exceptionDays(calendar);
    const told = exceptionDays(ownCalendar(nodes.get(calendar.id)!.row));
    const own = new Map<number, Span[]>();
    for (const day of new Set([...inherited.keys(), ...days.keys()])) {
      const spans = days.get(day) ?? calendar.week[new Date(day * dayMs).getUTCDay()];
      const isTold = days.has(day) && told.has(day);
      if (isTold || !sameJson(spans, inherited.get(day))) own.set(day, spans);
    }
    return withExceptionDays(calendar, own);
  });
}

const treeOf = remembered((tables: XerTables) => {
  const rows = identified(rowsOf(tables, 'CALENDAR'), 'clndr_id');
  const nodes = rows.map((row) => ({ id: row.clndr_id, parentId: row.base_clndr_id ?? null, row }));
  return makeTree(nodes, () => 0);
});
