import { entryOf } from '../../basics/grouping';
import { remembered } from '../../basics/remembered';
import { nameOrCode } from '../../basics/texts';
import type { Choice } from './choices';

/** The values of a table of labels, in its order. */
export function labelChoices<Value extends string>(labels: Readonly<Record<Value, string>>): readonly Choice<Value>[] {
  return Object.entries(labels) as [Value, string][];
}

/** Values that are shown as they are. */
export function plainChoices<Value extends string>(values: readonly Value[]): readonly Choice<Value>[] {
  return values.map((value) => [value, value]);
}

/** What a list of choices shows for a value: one that is not among them is shown as it is. */
export function labelOfChoice<Value extends string | number>(choices: readonly Choice<Value>[], value: Value): string {
  return labelsOf(choices).get(value) ?? `${value}`;
}

const labelsOf = remembered((choices: readonly Choice<string | number>[]) => new Map(choices));

interface Named {
  id: string;
  name: string;
  /** Stands for a name that was left empty. */
  code?: string;
}

/** Records to choose from by name, after the words for none of them if that is a choice. Each list is made only once. */
export function choicesByName(records: readonly Named[], none?: string): readonly Choice<string>[] {
  return entryOf(listsByNone(records), none, () => {
    const choices = records.map((record): Choice<string> => [record.id, nameOrCode(record)]);
    return none === undefined ? choices : [['', none], ...choices];
  });
}

const listsByNone = remembered(
  (_records: readonly Named[]) => new Map<string | undefined, readonly Choice<string>[]>(),
);
