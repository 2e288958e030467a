import { entryOf } from '../../basics/grouping';
import { changedFields, sameJson, withSettings } from '../../basics/unchanged';
import type { Activity } from '../schedule/activity';
import type { CodeValue } from '../schedule/schedule';
import type { NamedList } from '../schedule/shared-lists';
import { type NamedRecord, nameOf } from './shared-records';

/** A list that projects share, in which each record is known by its name. */
interface SharedList<Item> {
  /** As it is now, and as it was when the projects were opened. */
  now: readonly Item[];
  before: readonly Item[];
  /** What one of the projects brought. */
  own: readonly Item[];
}

/** What activities and resources say under the names of codes, fields and topics. */
type Described = Partial<Pick<Activity, 'codes' | 'userFields' | 'notebook'>>;

/** A list that goes by name as the project with some activities keeps it. */
export function ownNamedRecords(
  list: NamedList,
  records: SharedList<NamedRecord>,
  activities: readonly Described[],
): NamedRecord[] {
  const used = usedTexts(list, activities);
  const ownNames = new Set(records.own.map(nameOf));
  const settle = (mine: NamedRecord, before: NamedRecord, now: NamedRecord) =>
    withEdits(mine, before, withFormerNamesOf(before, now, ownNames), used.get(nameOf(now)));
  return ownItems(records, nameOf, settle, (record) => {
    const texts = used.get(nameOf(record));
    if (!texts || typeof record === 'string') return texts ? record : null;
    const values = record.values?.filter(({ value }) => texts.has(value)).map(asNew);
    return { ...asNew(record), ...(values && { values }) };
  });
}

/** What they say under the names of one list. */
const textsUnder: Partial<Record<NamedList, (activity: Described) => Readonly<Record<string, string>> | undefined>> = {
  codeTypes: ({ codes }) => codes,
  udfDefs: ({ userFields }) => userFields,
  notebookTopics: ({ notebook }) => notebook,
};

function usedTexts(list: NamedList, activities: readonly Described[]): ReadonlyMap<string, ReadonlySet<string>> {
  const used = new Map<string, Set<string>>();
  for (const activity of activities) {
    const texts = textsUnder[list]?.(activity);
    for (const name in texts) entryOf(used, name, () => new Set<string>()).add(texts[name]);
  }
  return used;
}

type Named = string | { nameInFile?: string };

/** What a project keeps: all that it brought, with the edits, what was added, and what it uses of the others. */
function ownItems<Item extends Named>(
  { now, before, own }: SharedList<Item>,
  nameOf: (item: Item) => string,
  settle: (mine: Item, before: Item, now: Item) => Item,
  received: (item: Item) => Item | null,
): Item[] {
  const old = new Map(before.map((item) => [nameOf(item), item]));
  const names = new Set(now.map(nameOf));
  const gone = [...old.values()].filter((item) => !names.has(nameOf(item)));
  const renamed = new Map(gone.map((item) => [nameInFile(item) ?? nameOf(item), nameOf(item)]));
  /** The name that a record had when the projects were opened; none for one that was added. */
  const oldNameOf = (item: Item) => (old.has(nameOf(item)) ? nameOf(item) : renamed.get(nameInFile(item) ?? ''));
  const present = new Map(now.map((item) => [oldNameOf(item), item]));
  const ownNames = new Set(own.map(nameOf));
  const kept = own.flatMap((mine) => {
    const item = present.get(nameOf(mine));
    return item === undefined ? [] : [settle(mine, old.get(nameOf(mine))!, item)];
  });
  const others = now.flatMap((item) => {
    const name = oldNameOf(item);
    if (name === undefined) return [item];
    return ownNames.has(name) ? [] : (received(item) ?? []);
  });
  return [...kept, ...others];
}

function nameInFile(item: Named): string | undefined {
  return typeof item === 'string' ? undefined : item.nameInFile;
}

/** The common record with the former names that it has lost to a record of another project: alone, its own still has them. */
function withFormerNamesOf(before: NamedRecord, now: NamedRecord, ownNames: ReadonlySet<string>): NamedRecord {
  if (typeof before === 'string' || typeof now === 'string') return now;
  const { name, formerNames = [] } = now;
  const lost = before.formerNames?.filter((old) => old !== name && !formerNames.includes(old) && !ownNames.has(old));
  return lost?.length ? { ...now, formerNames: [...lost, ...formerNames] } : now;
}

/** What a project brought, with the edits of the common record, and with those values of others that it uses. */
function withEdits(
  mine: NamedRecord,
  before: NamedRecord,
  now: NamedRecord,
  used: ReadonlySet<string> | undefined,
): NamedRecord {
  if (typeof mine === 'string' || typeof before === 'string' || typeof now === 'string') return mine;
  const { values: old = [], ...oldFields } = before;
  const { values = [], ...newFields } = now;
  const edited = withChanges(mine, oldFields, newFields, 'name');
  if (!mine.values) return edited;
  const own = ownItems<CodeValue>(
    { now: values, before: old, own: mine.values },
    ({ value }) => value,
    (one, was, is) => withChanges(one, was, is, 'value'),
    (one) => (used?.has(one.value) ? asNew(one) : null),
  );
  return sameJson(own, mine.values) ? edited : { ...edited, values: own };
}

/** A record with all that has changed between two states of its counterpart. Its file has a name of its own for it. */
function withChanges<Item extends { nameInFile?: string }>(
  mine: Item,
  before: Partial<Item>,
  now: Partial<Item>,
  name: keyof Item,
): Item {
  const edited = changedFields(before, now).filter((field) => !sameJson(before[field], now[field]));
  const changed = withSettings(mine, Object.fromEntries(edited.map((field) => [field, now[field]])) as Partial<Item>);
  return changed[name] === mine[name] ? changed : { ...changed, nameInFile: mine.nameInFile ?? mine[name] };
}

/** A record for a project whose file knows nothing of it. */
function asNew<Item extends { nameInFile?: string }>({ nameInFile: _elsewhere, ...item }: Item) {
  return item;
}
