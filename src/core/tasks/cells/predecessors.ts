import { countedBy, groupedBy } from '../../../basics/grouping';
import { makeId } from '../../../basics/ids';
import { roundTo } from '../../../basics/numbers';
import { type Settings, sameItems, withSettings } from '../../../basics/unchanged';
import { replaceLinksInto } from '../../edits/relationships';
import type { Relationship } from '../../schedule/activity';
import { linksInto } from '../../schedule/activity-records';
import { findActivity, ownHoursPerDay } from '../../schedule/lookups';
import type { OutlineRow } from '../../schedule/outline';
import type { Schedule } from '../../schedule/schedule';
import { currentOutlineRows, rowNumberMaps } from '../outline/outline-rows';
import { type PredecessorEntry, parsePredecessorText, predecessorText } from '../texts/predecessor-text';

/**
 * Makes a typed list all the links into a task. Those from tasks without a row stay, as no list can show them. Throws a
 * sentence about the first entry that names no task which can come before this one. Its numbers are those of the rows as the
 * planner sees them, which edits of other cells may have moved by now.
 */
export function applyPredecessorText(schedule: Schedule, taskId: string, text: string, seen = schedule): Schedule {
  const hpd = lagHoursPerDay(schedule, taskId);
  const rows = currentOutlineRows(seen);
  const rowNumbers = rowNumberMaps(rows).activity;
  const incoming = linksInto(schedule, taskId);
  const shown = incoming.filter(({ predecessorId }) => rowNumbers.has(predecessorId));
  /** The present links that no entry stands for yet. */
  const free = groupedBy(shown, ({ predecessorId }) => predecessorId);

  const isRepeated = repetitionTest(shown);
  const entries = parsePredecessorText(text, hpd).map((entry) => {
    const id = predecessorOn(rows[entry.row - 1], entry.row, taskId);
    if (isRepeated(id)) throw new Error(`Task ${entry.row} is listed twice.`);
    return { ...entry, id };
  });

  const take = (id: string, fits: (link: Relationship) => boolean) => {
    const links = free.get(id) ?? [];
    const place = links.findIndex(fits);
    return place < 0 ? undefined : links.splice(place, 1)[0];
  };
  const ofSameType = entries.map(({ id, type }) => take(id, (link) => link.type === type));
  const links = entries.map((entry, place): Relationship => {
    const present = ofSameType[place] ?? take(entry.id, () => true);
    const { id: predecessorId, type } = entry;
    if (present) return withSettings(present, { type, ...lagBeside(present, entry, schedule, hpd) });
    return { id: makeId('rel'), predecessorId, successorId: taskId, type, ...lagOf(entry, schedule) };
  });
  if (sameItems(shown, links) === shown) return schedule;
  const hidden = incoming.filter(({ predecessorId }) => !rowNumbers.has(predecessorId));
  return replaceLinksInto(schedule, taskId, [...hidden, ...links]);
}

/** The hours of a day in the lags of the links into a task: those of its own project, as they are typed in its list. */
export function lagHoursPerDay(schedule: Schedule, taskId: string): number {
  return ownHoursPerDay(schedule, findActivity(schedule.activities, taskId) ?? {});
}

/**
 * A test of the predecessors that are listed for a task, each in turn, for one that stands there too often. Two tasks may
 * be linked at their starts and at their finishes: such a pair stays, but is not made by a list.
 */
export function repetitionTest(present: readonly { predecessorId: string }[]): (predecessorId: string) => boolean {
  const linked = countedBy(present, ({ predecessorId }) => predecessorId);
  const listed = new Map<string, number>();
  return (id) => {
    const times = (listed.get(id) ?? 0) + 1;
    listed.set(id, times);
    return times > Math.max(1, linked.get(id) ?? 0);
  };
}

function predecessorOn(row: OutlineRow | undefined, number: number, taskId: string): string {
  if (!row) throw new Error(`There is no task ${number}.`);
  if (row.kind === 'wbs') throw new Error(`Row ${number} is a summary task. Link the tasks under it instead.`);
  if (row.id === taskId) throw new Error('A task cannot be its own predecessor.');
  return row.id;
}

type LinkEntry = PredecessorEntry & { id: string };

type Lag = Pick<Relationship, 'lagHours' | 'elapsedLag'>;

function lagOf({ id, lagHours, elapsedLag, lagPercent }: LinkEntry, { activities }: Schedule): Lag {
  if (lagPercent === undefined) return elapsedLag ? { lagHours, elapsedLag } : { lagHours };
  return { lagHours: roundTo(((findActivity(activities, id)?.originalDurationHours ?? 0) * lagPercent) / 100, 2) };
}

/** The same, where the entry may only repeat what is shown of a lag: an hour stays one, though it reads "0.13 days". */
function lagBeside(link: Relationship, entry: LinkEntry, schedule: Schedule, hpd: number): Settings<Lag> {
  const [shown] = parsePredecessorText(predecessorText(link, entry.row, hpd), hpd);
  const isRepeated = entry.lagPercent === undefined && entry.lagHours === shown.lagHours;
  const isAlike = isRepeated && entry.elapsedLag === shown.elapsedLag;
  return isAlike ? {} : { elapsedLag: undefined, ...lagOf(entry, schedule) };
}
