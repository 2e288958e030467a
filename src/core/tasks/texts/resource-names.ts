import { plainNumber } from '../../../basics/numbers';
import { remembered } from '../../../basics/remembered';
import type { Resource } from '../../schedule/resources';
import { wholeUnits } from '../../schedule/work-units';

interface ResourceNameEntry {
  name: string;
  /** 1 is 100 %. */
  units: number;
}

type Named = Pick<Resource, 'code' | 'name'>;

/** Reads "50%" or "50" as half; null for what is no number. */
export function parseUnits(text: string): number | null {
  const percent = plainNumber(text.replace('%', ''));
  return percent === null ? null : percent / 100;
}

/** A resource on a task as it is typed: "Crane", "Mason[50%]". */
export function resourceNameText(name: string, units: number): string {
  const percent = wholeUnits(units);
  return percent === 100 ? name : `${name}[${percent}%]`;
}

/** Reads "Mason[50%], Crane". A name that holds a comma, as "Engineer, Senior", is known by the project's resources. */
export function parseResourceNames(text: string, resources: readonly Named[]): ResourceNameEntry[] {
  const { names, mostSeparators } = unusualNames(resources);
  const ends = Array.from(text.matchAll(/[,;]|$/g), ({ index }) => index);
  const entries: ResourceNameEntry[] = [];
  for (let first = 0; first < ends.length; first++) {
    const start = first === 0 ? 0 : ends[first - 1] + 1;
    let last = Math.min(first + mostSeparators, ends.length - 1);
    let entry = parseEntry(text.slice(start, ends[last]), names);
    while (last > first && !names.has(entry.name.toLowerCase())) {
      last--;
      entry = parseEntry(text.slice(start, ends[last]), names);
    }
    if (entry.name !== '') entries.push(entry);
    first = last;
  }
  return entries;
}

function parseEntry(piece: string, names: ReadonlySet<string>): ResourceNameEntry {
  const name = piece.trim();
  const parts = names.has(name.toLowerCase()) ? null : /^(.*)\[\s*(\d+(?:\.\d+)?)\s*(?:%\s*)?\]$/s.exec(name);
  return parts ? { name: parts[1].trim(), units: Number(parts[2]) / 100 } : { name, units: 1 };
}

/** The names and codes that a list cannot be split or read without, in lower case. */
const unusualNames = remembered((resources: readonly Named[]) => {
  const names = new Set<string>();
  let mostSeparators = 0;
  for (const { code, name } of resources) {
    for (const text of [name, code]) {
      if (!/[,;\]]/.test(text)) continue;
      names.add(text.trim().toLowerCase());
      mostSeparators = Math.max(mostSeparators, text.split(/[,;]/).length - 1);
    }
  }
  return { names, mostSeparators };
});
