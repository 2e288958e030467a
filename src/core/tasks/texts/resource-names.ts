import { entryOf } from '../../../basics/grouping';
import { roundTo, withDecimalPoint } from '../../../basics/numbers';
import { remembered } from '../../../basics/remembered';
import { nameOrCode } from '../../../basics/texts';
import { withGroupedDigits } from '../../fields/display';
import type { Resource } from '../../schedule/resources';
import { parseNumber } from '../../schedule/typed-text';
import { wholeUnits } from '../../schedule/work-units';

/*
 * What the number beside a resource means: of people and machines a share of their time, where 1 is 100 %, and of a material
 * its quantity. Without a resource, as for a role that has nobody yet, it is a share too.
 */

type Counted = Pick<Resource, 'code' | 'name' | 'type' | 'unit'>;

/** Whether the number is a quantity. */
export function isMaterial(resource: Pick<Resource, 'type'> | undefined): boolean {
  return resource?.type === 'material';
}

/** Units as planners see and type them: "50%", or "80 m3". */
export function textOfUnits(resource: Counted | undefined, units: number): string {
  return isMaterial(resource) ? quantityText(units, resource!.unit) : `${wholeUnits(units)}%`;
}

/** The quantity of a material: "80 m3", or "80" where it has no label. */
export function quantityText(quantity: number, unit: string): string {
  return `${withGroupedDigits(String(roundTo(quantity, 2)))} ${unit === noLabel ? '' : unit}`.trimEnd();
}

/** The unit of a material that was given none. */
const noLabel = 'unit';

/** Reads "50%" or "50" as half, and of a material "80 m3" or "80" as 80. Null for what is no number of this resource. */
export function parseUnits(resource: Counted | undefined, text: string): number | null {
  const figure = withoutLabel(plain(text), isMaterial(resource) ? plain(resource!.unit) : '%');
  const number = figure === '' ? 0 : parseNumber(withDecimalPoint(figure));
  if (number === null || number < 0) return null;
  return isMaterial(resource) ? number : number / 100;
}

/** The same; throws a sentence about what is none. */
export function unitsIn(resource: Counted | undefined, text: string): number {
  const units = parseUnits(resource, text);
  if (units !== null) return units;
  const name = resource ? nameOrCode(resource) : '';
  if (isMaterial(resource)) {
    throw new Error(`"${text.trim()}" is not a quantity of ${name}: its Material Label is "${resource!.unit}".`);
  }
  const isCounted = name !== '' && /\d\s*\p{L}/u.test(text);
  throw new Error(
    `"${text}" is not a valid Units value${isCounted ? `: ${name} is no material in the Resource Sheet` : ''}.`,
  );
}

/** The number before a label. One that begins with digits, as "25 kg bags", stands apart from it. */
function withoutLabel(typed: string, label: string): string {
  const figure = typed.endsWith(label) ? typed.slice(0, typed.length - label.length) : typed;
  const isNumber = /^\d/.test(label) ? /\d $/.test(figure) : /\d/.test(figure);
  return isNumber ? figure : typed;
}

/** "m³" is "m3", and "M3" too. */
function plain(text: string): string {
  return text.normalize('NFKC').toLowerCase().replace(/\s+/g, ' ').trim();
}

/** A resource on a task as it is typed: "Crane", "Mason[50%]", "Concrete[80 m3]". */
export function resourceNameText(resource: Counted, units: number): string {
  const text = textOfUnits(resource, units);
  return text === '100%' ? nameOrCode(resource) : `${nameOrCode(resource)}[${text}]`;
}

interface ResourceNameEntry {
  name: string;
  /** As typed in brackets; null where there are none. */
  units: string | null;
}

/**
 * Reads "Mason[50%], Crane". A name that holds a comma, as "Engineer, Senior", is known by the project's resources. What could
 * be a quantity as well as a name is the name only of somebody who is on the task already.
 */
export function parseResourceNames(
  text: string,
  resources: readonly Counted[],
  own: readonly Counted[] = [],
): ResourceNameEntry[] {
  const names = { ...namesOf(resources), own: own.map((one) => nameOrCode(one).trim()) };
  const ends = Array.from(text.matchAll(bracketsOrEnds)).flatMap(({ 0: found, index }) =>
    found.startsWith('[') ? [] : index,
  );
  const entries: ResourceNameEntry[] = [];
  for (let first = 0; first < ends.length; first++) {
    const start = first === 0 ? 0 : ends[first - 1] + 1;
    let last = Math.min(first + names.mostSeparators, ends.length - 1);
    let entry = parseEntry(text.slice(start, ends[last]), names);
    while (last > first && !names.unusual.has(entry.name.toLowerCase())) {
      last--;
      entry = parseEntry(text.slice(start, ends[last]), names);
    }
    if (entry.name !== '') entries.push(entry);
    first = last;
  }
  return entries;
}

/** Commas within brackets belong to the number or its label. */
const bracketsOrEnds = /\[(?:[^[\]]|\[[^[\]]*\])*\]|[,;]|$/g;

const nameWithUnits = /^(.*?)\s*\[(\s*[.,]?\d(?:[^[\]]|\[[^[\]]*\])*)\]$/s;

function parseEntry(piece: string, { unusual, called, own }: KnownNames & { own: string[] }): ResourceNameEntry {
  const name = piece.trim();
  const whole = { name, units: null };
  const parts = nameWithUnits.exec(name);
  if (!parts) return whole;
  const [, before, units] = parts;
  const known = called.get(before.toLowerCase()) ?? [];
  const isQuantity = !own.includes(name) && known.some((one) => isMaterial(one) && parseUnits(one, units) !== null);
  if (!isQuantity && unusual.has(name.toLowerCase())) return whole;
  // Somebody new may be called "Crane [50 t]", but a number right behind a name, or beside a known one, tells its units.
  const tellsUnits = known.length > 0 || name.startsWith('[', before.length) || parseUnits(undefined, units) !== null;
  return tellsUnits ? { name: before, units } : whole;
}

interface KnownNames {
  /** Those that a list cannot be split or read without. All are in lower case. */
  unusual: ReadonlySet<string>;
  mostSeparators: number;
  called: ReadonlyMap<string, readonly Counted[]>;
}

const namesOf = remembered((resources: readonly Counted[]): KnownNames => {
  const unusual = new Set<string>();
  const called = new Map<string, Counted[]>();
  let mostSeparators = 0;
  for (const resource of resources) {
    for (const text of new Set([resource.name, resource.code])) {
      const name = text.trim().toLowerCase();
      entryOf(called, name, () => []).push(resource);
      if (!/[,;\]]/.test(text)) continue;
      unusual.add(name);
      mostSeparators = Math.max(mostSeparators, text.split(/[,;]/).length - 1);
    }
  }
  return { unusual, mostSeparators, called };
});
