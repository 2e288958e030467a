import type { Relationship, RelationshipType } from '../../schedule/activity';
import { formatDurationText, parseDurationText } from './duration-text';

export interface PredecessorEntry {
  /** The task ID that was typed. */
  row: number;
  type: RelationshipType;
  lagHours: number;
  elapsedLag?: boolean;
  /** A share of the predecessor's duration. */
  lagPercent?: number;
}

/** A link as it is typed, from the row at its other end: "3", "3FS+2 days". */
export function predecessorText({ type, lagHours, elapsedLag }: Relationship, row: number, hpd: number): string {
  const days = formatDurationText(Math.abs(lagHours), hpd, { elapsed: elapsedLag });
  const lag = lagHours ? (lagHours > 0 ? '+' : '-') + days : '';
  return type === 'FS' && lag === '' ? String(row) : row + type + lag;
}

/** Reads "3,5SS+2d"; throws a sentence about the first entry that is not understood. */
export function parsePredecessorText(text: string, hpd: number): PredecessorEntry[] {
  const entries = text.split(/[,;]/).map((entry) => entry.trim());
  return entries.filter((entry) => entry !== '').map((entry) => parseEntry(entry, hpd));
}

function parseEntry(entry: string, hpd: number): PredecessorEntry {
  const parts = /^(\d+)\s*(FS|SS|FF|SF)?(.*)$/is.exec(entry);
  if (!parts) throw new Error(`"${entry}" is not a valid predecessor. Use a task ID, e.g. 3, 3SS or 3FS+2d.`);
  const [, row, type = 'FS', rest] = parts;
  const link = { row: Number(row), type: type.toUpperCase() as RelationshipType, lagHours: 0 };
  const lag = rest.replace(/\s/g, '').toLowerCase();
  if (lag === '') return link;

  const lagParts = /^([+-])(\d+(?:\.\d+)?)(%|[a-z]*)$/.exec(lag);
  if (!lagParts) throw new Error(`"${entry}": the lag must look like +2d, -1w or +50%.`);
  const [, sign, number, unit] = lagParts;
  const direction = sign === '-' ? -1 : 1;
  if (unit === '%') return { ...link, lagPercent: direction * Number(number) };
  const duration = parseDurationText(number + unit, hpd);
  if (!duration) throw new Error(`"${entry}": the lag unit is not recognised.`);
  return { ...link, lagHours: direction * duration.hours, ...(duration.elapsed && { elapsedLag: true }) };
}
