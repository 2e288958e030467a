import { eachInSteps, type Steps, stages } from '../../basics/steps';
import { sameJson } from '../../basics/unchanged';
import { isFromMsProject } from '../../core/schedule/lookups';
import type { EarlierExport, Schedule, SharedRows, XerRow, XerTables } from '../../core/schedule/schedule';
import { rowsOf, type SentTables, xerSourceOf } from '../../core/schedule/xer-source';
import { readXerScheduleInSteps } from '../xer/read-schedule';

/**
 * The open project in the states in which P6 can know it, the newest first: as it was exported since the last update, and as
 * it came from there. Reading them takes the longest of an update.
 */
export function* issuesInP6InSteps(open: Schedule, imported: Schedule): Steps<Schedule[]> {
  if (isFromMsProject(imported)) return [];
  const { projectId, sourceXer = null } = open;
  const known = [...exportsOf(open), sourceXer].map((tables) => xerSourceOf({ sourceXer: tables, projectId }));
  const reading = stages(known.map((tables) => (tables ? 1 : 0)));
  const issues: Schedule[] = [];
  for (const [place, tables] of known.entries())
    if (tables) issues.push(yield* reading[place](readXerScheduleInSteps({ ...tables, TASKPRED: [] }, { projectId })));
  return issues;
}

/** The tables of all exports that are kept, the newest first. */
function exportsOf({ sentXer, sentBefore }: SentTables): XerTables[] {
  if (!sentXer) return [];
  const exports = [sentXer];
  for (let earlier = sentBefore; earlier; earlier = earlier.before) exports.push(madeWhole(earlier, exports.at(-1)!));
  return exports;
}

function madeWhole({ tables }: EarlierExport, next: XerTables): XerTables {
  const whole = Object.entries(tables).map(([name, rows]) => [
    name,
    rows.flatMap((row) => (isShared(row) ? rowsOf(next, name).slice(row.from, row.from + row.count) : row)),
  ]);
  return Object.fromEntries(whole);
}

const isShared = (row: XerRow | SharedRows): row is SharedRows => typeof row.count === 'number';

/**
 * What a project keeps of its exports after another one: the first and the last two, as an update reads each. The first tells
 * what has been entered since any of them. It is the very same if nothing has changed since the last.
 */
export function* withNextExport(sent: SentTables, sentXer: XerTables): Steps<SentTables> {
  const { sentXer: last, sentBefore } = sent;
  if (!last) return { sentXer };
  const tables = yield* earlierTables(last, sentXer);
  const isSame = (name: string) => {
    const [rows = [], { length }] = [tables[name], rowsOf(sentXer, name)];
    return length === 0 ? rows.length === 0 : rows.length === 1 && rows[0].count === length;
  };
  if (Object.keys({ ...tables, ...sentXer }).every(isSame)) return sent;
  if (!sentBefore) return { sentXer, sentBefore: { tables } };
  const first: EarlierExport = { tables: yield* earlierTables(exportsOf(sent).at(-1)!, last) };
  if (sentBefore.before) first.isApart = true;
  return { sentXer, sentBefore: { tables, before: first } };
}

function* earlierTables(tables: XerTables, next: XerTables): Steps<EarlierExport['tables']> {
  const earlier: EarlierExport['tables'] = {};
  const comparing = stages(Object.values(tables).map(({ length }) => length));
  for (const [place, [name, rows]] of Object.entries(tables).entries())
    earlier[name] = yield* comparing[place](earlierRows(rows, rowsOf(next, name)));
  return earlier;
}

/** The rows of a table: those that stand in the next export as they are, by their places there, and all others. */
function* earlierRows(rows: readonly XerRow[], next: readonly XerRow[]): Steps<(XerRow | SharedRows)[]> {
  const [listing, comparing] = stages([1, 2]);
  const idFields = Object.keys(rows[0] ?? {}).filter((field) => field.endsWith('_id'));
  const idsOf = (row: XerRow) => idFields.map((field) => row[field]).join();
  const places = new Map<string, number>();
  yield* listing(eachInSteps(next, (row, place) => places.set(idsOf(row), place)));
  const earlier: (XerRow | SharedRows)[] = [];
  yield* comparing(
    eachInSteps(rows, (row) => {
      const from = places.get(idsOf(row));
      const last = earlier.at(-1);
      if (from === undefined || !sameJson(row, next[from])) earlier.push(row);
      else if (last && isShared(last) && last.from + last.count === from) last.count++;
      else earlier.push({ from, count: 1 });
    }),
  );
  return earlier;
}
