import { entryOf } from '../../basics/grouping';
import { changedFields, sameJson, withSettings } from '../../basics/unchanged';
import type { Activity } from '../schedule/activity';
import { type NamedList, type NamedRecord, nameOf } from './shared-records';

/** What activities say under the names of a list. */
const textsUnder: Partial<Record<NamedList, (activity: Activity) => Readonly<Record<string, string>> | undefined>> = {
  codeTypes: ({ codes }) => codes,
  udfDefs: ({ userFields }) => userFields,
  notebookTopics: ({ notebook }) => notebook,
};

interface Shared {
  /** The common list as it is, and as it was when the projects were opened. */
  now: readonly NamedRecord[];
  before: readonly NamedRecord[];
  /** What the project itself brought. */
  own: readonly NamedRecord[];
  /** Its activities, which may use what others brought. */
  activities: readonly Activity[];
}

/** A list that goes by name as one project keeps it: what it brought, with all edits, what was added, and what it uses. */
export function ownNamedRecords(list: NamedList, { now, before, own, activities }: Shared): NamedRecord[] {
  const [old, present] = [before, now].map((records) => new Map(records.map((record) => [nameOf(record), record])));
  const used = usedTexts(list, activities);
  for (const record of own) for (const value of valuesOf(record)) used.get(nameOf(record))?.delete(value);
  const ownNames = new Set(own.map(nameOf));
  const settled = (mine: NamedRecord) => {
    const name = nameOf(mine);
    return present.has(name) ? [withEdits(mine, old.get(name)!, present.get(name)!, used.get(name))] : [];
  };
  const others = now.filter((record) => !ownNames.has(nameOf(record)));
  return [
    ...own.flatMap(settled),
    ...others.flatMap((record) => {
      if (!old.has(nameOf(record))) return [record];
      return used.has(nameOf(record)) ? settled(withoutValues(record)) : [];
    }),
  ];
}

function usedTexts(list: NamedList, activities: readonly Activity[]): Map<string, Set<string>> {
  const used = new Map<string, Set<string>>();
  for (const activity of activities) {
    const texts = textsUnder[list]?.(activity);
    for (const name in texts) entryOf(used, name, () => new Set<string>()).add(texts[name]);
  }
  return used;
}

function valuesOf(record: NamedRecord): string[] {
  return typeof record === 'string' ? [] : (record.values ?? []).map(({ value }) => value);
}

function withoutValues(record: NamedRecord): NamedRecord {
  return typeof record !== 'string' && record.values ? { ...record, values: [] } : record;
}

/** What a project brought, with the edits of the common record, and with those values of others that it uses. */
function withEdits(
  mine: NamedRecord,
  before: NamedRecord,
  now: NamedRecord,
  used: ReadonlySet<string> | undefined,
): NamedRecord {
  if (typeof mine === 'string' || typeof before === 'string' || typeof now === 'string') return mine;
  const { values: own, ...fields } = mine;
  const { values: old = [], ...oldFields } = before;
  const { values = [], ...newFields } = now;
  const edited = withChanges(fields, oldFields, newFields);
  if (!own) return edited === fields ? mine : edited;
  const [oldValues, newValues] = [old, values].map((list) => new Map(list.map((one) => [one.value, one])));
  const next = [
    ...own.flatMap((one) => {
      const present = newValues.get(one.value);
      return present ? [withChanges(one, oldValues.get(one.value)!, present)] : [];
    }),
    ...values.filter(({ value }) => !oldValues.has(value) || used?.has(value)),
  ];
  return sameJson(next, own) && edited === fields ? mine : { ...edited, values: next };
}

/** A record with all that has changed between two states of its counterpart. */
function withChanges<Item extends object>(mine: Item, before: Item, now: Item): Item {
  const edited = changedFields(before, now).filter((field) => !sameJson(before[field], now[field]));
  return withSettings(mine, Object.fromEntries(edited.map((field) => [field, now[field]])) as Partial<Item>);
}
