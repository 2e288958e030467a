import { makeId } from '../../../basics/ids';
import { plainNumber } from '../../../basics/numbers';
import { withFields, withSettings } from '../../../basics/unchanged';
import { replaceLinksInto } from '../../edits/relationships';
import type { Relationship, RelationshipType } from '../../schedule/activity';
import { linksInto } from '../../schedule/activity-records';
import { byId } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';
import { lagHoursPerDay, repetitionTest } from '../cells/predecessors';
import { formatDurationText, parseDurationText } from '../texts/duration-text';

/** A link into a task, as a form shows it. */
export interface PredecessorRow {
  /** Of the link, also of one that is still to be made. */
  id: string;
  /** Empty while none is chosen. */
  predecessorId: string;
  type: RelationshipType;
  lag: string;
}

export function predecessorRows(schedule: Schedule, taskId: string): PredecessorRow[] {
  const hpd = lagHoursPerDay(schedule, taskId);
  return linksInto(schedule, taskId).map(({ id, predecessorId, type, lagHours, elapsedLag }) => {
    const lag = formatDurationText(Math.abs(lagHours), hpd, { elapsed: elapsedLag });
    return { id, predecessorId, type, lag: lagHours === 0 ? '0d' : lagHours < 0 ? `-${lag}` : lag };
  });
}

export function newPredecessorRow(): PredecessorRow {
  return { id: makeId('rel'), predecessorId: '', type: 'FS', lag: '0d' };
}

/**
 * The project with the rows of a form as the links into a task; what was left as the form opened stays as it is stored,
 * and so do links that were made or removed elsewhere since. Rows without a predecessor make no link. Throws a sentence
 * about the first row that cannot be one.
 */
export function withPredecessorRows(
  schedule: Schedule,
  taskId: string,
  opened: readonly PredecessorRow[],
  rows: readonly PredecessorRow[],
): Schedule {
  checkPredecessors(taskId, opened, rows);
  const hpd = lagHoursPerDay(schedule, taskId);
  const before = byId(opened);
  const linked = linksInto(schedule, taskId);
  const present = byId(linked);
  const chosen = rows.filter(({ id, predecessorId }) => predecessorId !== '' && (present.has(id) || !before.has(id)));
  const links = chosen.map(({ id, predecessorId, type, lag }): Relationship => {
    const link = present.get(id);
    // A text says less than is stored: an hour reads "0.13 days".
    if (link && lag === before.get(id)?.lag) return withFields(link, { predecessorId, type });
    const fields = { predecessorId, type, ...typedLag(lag, hpd) };
    return link ? withSettings(link, { elapsedLag: undefined, ...fields }) : { id, successorId: taskId, ...fields };
  });
  return replaceLinksInto(schedule, taskId, [...links, ...linked.filter(({ id }) => !before.has(id))]);
}

/** Reads a lag without its sign, such as "2d", "1 week" or "90m", as hours; null when it is none. */
function parseLagText(text: string, hpd: number): number | null {
  const parts = /^(\d+(?:\.\d+)?)\s*([a-z]*)$/i.exec(text.trim());
  const word = parts?.[2].toLowerCase() || 'd';
  const unit = lagUnits.find(([start]) => word.startsWith(start));
  const count = parts && plainNumber(parts[1]);
  return count === null || !unit ? null : count * unit[1](hpd);
}

/** The hours of a unit by how its word begins. */
const lagUnits: readonly (readonly [start: string, hours: (hpd: number) => number])[] = [
  ['h', () => 1],
  ['d', (hpd) => hpd],
  ['w', (hpd) => 5 * hpd],
  ['mo', (hpd) => 20 * hpd],
  ['m', () => 1 / 60],
];

function typedLag(text: string, hpd: number): Pick<Relationship, 'lagHours' | 'elapsedLag'> {
  const [, sign, amount] = /^\s*([+-]?)(.*)$/s.exec(text)!;
  const duration = parseDurationText(amount, hpd);
  const elapsedLag = duration?.elapsed === true;
  const hours = elapsedLag ? duration.hours : amount.trim() === '' ? 0 : parseLagText(amount, hpd);
  if (hours === null) throw new Error(`"${text}" is not a lag. Use e.g. 2d or -1w.`);
  return { lagHours: sign === '-' ? 0 - hours : hours, ...(elapsedLag && { elapsedLag }) };
}

function checkPredecessors(taskId: string, opened: readonly PredecessorRow[], rows: readonly PredecessorRow[]): void {
  const isRepeated = repetitionTest(opened);
  for (const { predecessorId } of rows) {
    if (predecessorId === '') continue;
    if (predecessorId === taskId) throw new Error('A task cannot be its own predecessor.');
    if (isRepeated(predecessorId)) throw new Error('A predecessor is listed twice.');
  }
}
