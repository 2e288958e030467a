import { countedBy, groupedBy } from '../../basics/grouping';
import { textOf } from '../../basics/keyed-texts';
import { plainNumber } from '../../basics/numbers';
import { paired } from '../../basics/pairs';
import { withSettings } from '../../basics/unchanged';
import type { CodeType, CodeValue } from '../../core/schedule/schedule';
import { codesCalledNow, newCodeNames } from './code-names';
import { type CodesReadTwice, type ReadTwice, type Texts, textsNow } from './earlier-texts';

/*
 * With the first edit of any code, earlier builds made one type of those that share a name, and one value of those that
 * do. Here they are told apart again, and what remains is what was edited.
 */

/** One kind of codes, as of today. */
interface CodesOfToday {
  types: CodeType[] | undefined;
  /** What a record has, by what was kept for it and by what it has in the file. */
  codesOf: (kept: Texts | undefined, inFile: readonly ReadTwice[] | undefined) => Texts;
}

/** The codes that an earlier build has kept, by those that are read from their file now. */
export function codesOfToday(
  stored: CodeType[] | undefined,
  now: readonly CodeType[] = [],
  read: CodesReadTwice,
): CodesOfToday {
  const nameOnce = ({ name }: CodeType) => read.types.get(name) ?? name;
  const textsOnce = new Map(read.codes.map((code) => [keyOf(...code.now), code.once[1]]));
  const valuesOnce = ({ name, values }: CodeType) =>
    values.map((value) => ({ ...value, value: textsOnce.get(keyOf(name, value.value)) ?? value.value }));

  const namesakes = groupedBy(now, nameOnce);
  const storedNames = countedBy(stored ?? [], ({ name }) => name);
  const isTold = (type: CodeType) => nameOnce(type) !== type.name && storedNames.has(type.name);
  const told = new Map(now.filter(isTold).map((type) => [type.name, [type]]));
  const gone = [...namesakes].filter(([name]) => !storedNames.has(name));
  // Without its name, a type is known by its values.
  const goneByContent = new Map(gone.map(([, types]) => [contentOf(types.flatMap(valuesOnce)), types]));

  const renamedTypes = new Map<string, string>();
  const renamedValues = new Map<string, string>();
  const typesOfToday = (type: CodeType): CodeType[] => {
    const ofName = told.get(type.name) ?? namesakes.get(type.name)?.filter((one) => !isTold(one));
    const all = ofName ?? goneByContent.get(contentOf(type.values)) ?? [];
    const own = storedNames.get(type.name) === 1 ? all : all.filter(({ scope }) => scope === type.scope).slice(0, 1);
    if (own.length === 0) return [type];
    // Of namesakes, planners saw the one that has the name now.
    const main = own.find((one) => one.name === nameOnce(one)) ?? own[0];
    if (!ofName) renamedTypes.set(type.name, nameOnce(main));

    const once = own.map(valuesOnce);
    const pairs = paired<CodeValue>(type.values, once.flat(), [
      ({ value, description }) => keyOf(value, description ?? ''),
      ({ value }) => value,
      // Without its name, what remains is that it was renamed.
      ({ description }) => description,
    ]);
    const edited = new Map([...pairs].map(([value, asOnce]) => [asOnce, value]));
    const left = new Set([...type.values, ...pairs.values()].map(({ value }) => value));
    const valueOfToday = (value: CodeValue, asOnce: CodeValue): CodeValue[] => {
      const mine = edited.get(asOnce);
      if (!mine) return left.has(asOnce.value) ? [value] : [];
      const color = mine.color === colorOnce(value.color) ? value.color : mine.color;
      const isRenamed = ![asOnce.value, value.value].includes(mine.value);
      if (isRenamed) renamedValues.set(keyOf(type.name, mine.value), asOnce.value);
      return [withSettings(mine, { ...(isRenamed ? { nameInFile: value.value } : { value: value.value }), color })];
    };
    return own.map((one, place) => {
      const values = one.values.flatMap((value, at) => valueOfToday(value, once[place][at]));
      if (one !== main) return { ...one, values };
      // Of two types with one name, each may have got the values of the other.
      const inFile = new Set(all.flatMap(valuesOnce).map((value) => value.value));
      const added = type.values.filter((value) => !pairs.has(value) && !inFile.has(value.value));
      const name = ofName ? { name: one.name } : { nameInFile: one.name };
      return { ...type, ...name, values: [...values, ...added] };
    });
  };
  const types = stored?.flatMap(typesOfToday);

  if (renamedTypes.size + renamedValues.size === 0) {
    return { types, codesOf: (kept, inFile) => textsNow(kept, inFile, read.nameNow) };
  }
  const calledNow = newCodeNames(read.names, types ?? []);
  return {
    types,
    codesOf: (kept = {}, inFile = []) => {
      const textsInFile = Object.fromEntries(inFile.map((code) => code.once));
      const keptOnce = Object.entries(kept).map(([name, text]) => {
        const type = renamedTypes.get(name) ?? name;
        const inFileOnce = textOf(textsInFile, type);
        return [type, renamedValues.get(keyOf(name, text)) === inFileOnce ? inFileOnce : text];
      });
      return codesCalledNow(textsNow(Object.fromEntries(keptOnce), inFile, read.nameNow), calledNow);
    },
  };
}

const keyOf = (name: string, text: string) => JSON.stringify([name, text]);

const contentOf = (values: readonly CodeValue[]) =>
  JSON.stringify([...new Set(values.map(({ value }) => value))].sort());

/** Six hexadecimal digits were read as a decimal number. */
function colorOnce(color = ''): string | undefined {
  const number = plainNumber(color.slice(1));
  return number ? `#${(Math.trunc(number) & 0xffffff).toString(16).padStart(6, '0')}` : undefined;
}
