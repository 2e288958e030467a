import { entryOf } from '../../basics/grouping';
import { sum } from '../../basics/numbers';
import { remembered } from '../../basics/remembered';
import { isRecord } from '../../basics/shapes';
import { eachInSteps, resultOf, type Steps, stages } from '../../basics/steps';
import type { Time } from '../../basics/time';
import { fieldsWith } from '../../basics/traits';
import { sameContent } from '../../basics/unchanged';
import { activityFields } from '../schedule/activity-fields';
import { isRowNumber } from '../schedule/activity-ids';
import { type AgreedActivity, agreedActivities, agreementOn } from '../schedule/baselines';
import { withListChanges } from '../schedule/difference';
import type { CodeValue, DocumentReview, Schedule, StoredBaseline } from '../schedule/schedule';
import { joinedWork } from './joined-progress';

/*
 * A project has been copied, and both have been worked on since. What the copy has changed is made in the project of today:
 * record by record, and in a record field by field.
 */

/** Names of fields come from outside too, such as those of codes. */
type Fields = Readonly<Record<string, unknown>>;

type ItemOf<List extends keyof Schedule> = NonNullable<Schedule[List]> extends readonly (infer Item)[] ? Item : never;

/** The lists of a schedule whose records have no ids. */
type ListWithoutIds = {
  [List in keyof Schedule]-?: [ItemOf<List>] extends [{ id: string } | string] ? never : List;
}[keyof Schedule];

const byName = ({ name }: { name: string }) => name;

/** What their records go by; the compiler asks for that of a new list. */
const keysWithoutId: { [List in ListWithoutIds]: (item: ItemOf<List>) => string } = {
  codeTypes: byName,
  resourceCodeTypes: byName,
  projectCodeTypes: byName,
  udfDefs: byName,
  stepTemplates: byName,
  spendingPlan: ({ wbsId, month }) => `${month} ${wbsId}`,
  externalRelationships: (link) =>
    JSON.stringify([link.predecessorProject, link.predecessorCode, link.successorId, link.type]),
  projects: ({ key }) => key,
};

const keysByField = new Map<string, (item: never) => string>([
  ...Object.entries(keysWithoutId),
  // What records of a schedule list in their turn: code types, calendars and the rows of registers.
  ['values', ({ value }: CodeValue) => value],
  ['holidays', String],
  ['workdays', ({ date }: { date: Time }) => String(date)],
  ['history', ({ at, text }: { at: string; text: string }) => `${at} ${text}`],
  ['reviews', ({ at, by }: DocumentReview) => `${at} ${by}`],
  ['agreed', ({ code }: AgreedActivity) => `Activity ID ${code}`],
]);

/** Records whose fields are each a thing of their own. The fields of others, such as a constraint, only fit together. */
const takenApart: ReadonlySet<string> = new Set([
  ...['registers', 'projectCodes', 'compareBaselines'],
  ...['projectDefaults', 'projectSettings', 'scheduleOptions', 'levelingOptions'],
  ...['codes', 'userFields', 'notebook', 'values', 'links', 'exceptionNames', 'actuals'],
]);

/** What nobody has typed: a scheduling run writes it, or it only says what stands above what. */
const workedOut = new Map<string, ReadonlySet<string>>([
  ['activities', new Set<string>([...fieldsWith(activityFields, 'run'), 'seq'])],
  ['relationships', new Set(['driving', 'freeFloatHours'])],
  ['wbs', new Set(['seq'])],
]);

function valueIn(fields: unknown, name: string): unknown {
  return isRecord(fields) && Object.hasOwn(fields, name) ? fields[name] : undefined;
}

function namesIn(...records: unknown[]): Set<string> {
  return new Set(records.flatMap((record) => (isRecord(record) ? Object.keys(record) : [])));
}

type Items = ReadonlyMap<string, unknown>;

const readers = new Map<string, (list: object) => Items | null>();

/** The items of a list by what they go by; null when they say something only together, such as the hours of a week. */
function itemsByKey(field: string, list: unknown): Items | null {
  if (!Array.isArray(list)) return null;
  return entryOf(readers, field, () => remembered((items) => keyedItems(field, items as unknown[])))(list);
}

function keyedItems(field: string, list: readonly unknown[]): Items | null {
  const items = new Map<string, unknown>();
  for (const item of list) {
    const id = isRecord(item) ? item.id : typeof item === 'string' ? item : undefined;
    const key = id ?? keysByField.get(field)?.(item as never);
    if (typeof key !== 'string' || items.has(key)) return null;
    items.set(key, item);
  }
  return items;
}

/**
 * A later state with the very same values as the earlier one wherever they hold the same, so that they need not be compared
 * again. A missing value counts as null.
 */
export function* sharingInSteps(before: Schedule, after: Schedule): Steps<Schedule> {
  const names = [...namesIn(before, after)];
  const sharing = stages(names.map((name) => lengthOf(valueIn(after, name))));
  const fields: [string, unknown][] = [];
  for (const [place, name] of names.entries()) {
    const [old, value] = [valueIn(before, name), valueIn(after, name)];
    const known = Array.isArray(value) && itemsByKey(name, old);
    const items = known && itemsByKey(name, value);
    if (!items) {
      fields.push([name, shared(name, old, value)]);
      continue;
    }
    const next: unknown[] = [];
    yield* sharing[place](eachInSteps([...items], ([key, item]) => next.push(shared('', known.get(key), item))));
    fields.push([name, haveSameItems(old as unknown[], next) ? old : next]);
  }
  return Object.fromEntries(fields.filter(([, value]) => value !== undefined)) as unknown as Schedule;
}

const lengthOf = (value: unknown) => (Array.isArray(value) ? value.length : 1);

function haveSameItems(list: readonly unknown[], other: readonly unknown[]): boolean {
  return list.length === other.length && list.every((item, place) => item === other[place]);
}

function shared(field: string, before: unknown, after: unknown): unknown {
  if (before === after || sameContent(before, after)) return before;
  if (isRecord(before) && isRecord(after)) {
    const fields = [...namesIn(before, after)].map((name) => {
      return [name, shared(name, valueIn(before, name), valueIn(after, name))] as const;
    });
    return Object.fromEntries(fields.filter(([, value]) => value !== undefined));
  }
  const known = itemsByKey(field, before);
  const items = known && itemsByKey(field, after);
  return items ? [...items].map(([key, item]) => shared('', known.get(key), item)) : after;
}

/** In how many records or entries two states of a value differ. */
export function countChanges(field: string, before: unknown, after: unknown): number {
  if (before === after) return 0;
  const [old, items] = Array.isArray(before ?? after)
    ? [before, after].map((list) => itemsByKey(field, list ?? []))
    : [null, null];
  if (old && items) {
    const added = [...items.keys()].filter((key) => !old.has(key));
    return added.length + [...old].filter(([key, item]) => !sameContent(item, items.get(key))).length;
  }
  if (!takenApart.has(field)) return sameContent(before, after) ? 0 : 1;
  return sum(
    [...namesIn(before, after)].map((name) => countChanges(name, valueIn(before, name), valueIn(after, name))),
  );
}

/** Makes in a project of today what its copy has changed. All three must share what is the same. */
export class ChangesOfBoth {
  /** How many fields both have changed, each in its own way. Those that a scheduling run works out are left out. */
  conflicts = 0;

  *joinedInSteps(copied: Schedule, source: Schedule, copy: Schedule): Steps<Schedule> {
    const names = [...namesIn(source, copy)];
    const joining = stages(names.map((name) => lengthOf(valueIn(copy, name))));
    const fields: [string, unknown][] = [];
    for (const [place, name] of names.entries()) {
      const states = [copied, source, copy].map((state) => valueIn(state, name)) as States;
      fields.push([name, yield* joining[place](this.#valueInSteps(name, states))]);
    }
    return Object.fromEntries(fields.filter(([, value]) => value !== undefined)) as unknown as Schedule;
  }

  *#valueInSteps(field: string, [was, now, copy]: States): Steps<unknown> {
    if (copy === was) return now;
    if (now === was) return copy;
    if (Array.isArray(now ?? copy)) {
      const [before, today, mine] = [was, now, copy].map((state) => itemsByKey(field, state ?? []));
      if (before && today && mine) {
        const joined = yield* this.#listInSteps(field, before, today, mine);
        const same = [now, copy].find((list) => Array.isArray(list) && haveSameItems(list, joined));
        return same ?? orNone(joined, now, copy);
      }
    }
    // Both may have been updated from one file.
    if (sameContent(now, copy)) return copy;
    if (takenApart.has(field) && isRecord(now ?? copy)) return orNone(this.#fields('', was, now, copy), now, copy);
    // Files of Microsoft Project have row numbers for Activity IDs, which follow the order of the tasks.
    const isRow = (code: unknown) => field === 'code' && isRowNumber(String(code));
    if (isRow(copy) && now !== undefined) return isRow(now) ? copy : now;
    this.conflicts++;
    return copy;
  }

  /** The items of today, with those that the copy has added, removed, moved and changed. */
  *#listInSteps(field: string, ...[was, now, copy]: Items[]): Steps<unknown[]> {
    const wanted: Row[] = [];
    yield* eachInSteps([...copy], ([id, item]) => {
      const [old, today] = [was.get(id), now.get(id)];
      const isOfBoth = item !== old && today !== old && isRecord(today) && isRecord(item) && !sameContent(today, item);
      wanted.push({ id, item: isOfBoth ? this.#record(field, old, today, item) : item });
    });
    return withListChanges(rowsOf(now), rowsOf(was), wanted).map(({ item }) => item);
  }

  #record(list: string, was: unknown, now: unknown, copy: unknown): unknown {
    if (list !== 'baselines') return this.#fields(list, was, now, copy);
    // Activity by activity, as these may have other Activity IDs in one of them by now.
    const [before, today, mine] = [was, now, copy].map((one) => one && withListedAgreement(one as StoredBaseline));
    const joined = this.#fields('', before, shared('', before, today), shared('', before, mine));
    const { agreed, ...own } = joined as ReturnType<typeof withListedAgreement>;
    return { ...(now as StoredBaseline), ...own, ...agreementOn(agreed) };
  }

  /** A record of today, with what the copy has changed in it. */
  #fields(list: string, was: unknown, now: unknown, copy: unknown): Fields {
    const work = was === undefined ? null : joinedWork(list, { was, now, copy });
    const isDecided = (name: string) => workedOut.get(list)?.has(name) || work?.isSettled(name);
    const changed = [...namesIn(was, copy)].flatMap((name): [string, unknown][] => {
      const states: States = [valueIn(was, name), valueIn(now, name), valueIn(copy, name)];
      if (states[0] === states[2]) return [];
      return [[name, isDecided(name) ? states[2] : resultOf(this.#valueInSteps(name, states))]];
    });
    const fields = Object.entries({ ...(now as Fields), ...Object.fromEntries(changed) });
    const joined = Object.fromEntries(fields.filter(([, value]) => value !== undefined));
    return work ? { ...work.fitted(joined as never) } : joined;
  }
}

/** A value as it was copied, as the project has it today, and as the copy has it. */
type States = [was: unknown, now: unknown, copy: unknown];

interface Row {
  id: string;
  item: unknown;
}

function rowsOf(items: Items): Row[] {
  return Array.from(items, ([id, item]) => ({ id, item }));
}

function withListedAgreement(baseline: StoredBaseline) {
  const { dates: _dates, ids: _ids, budgets: _budgets, ...own } = baseline;
  return { ...own, agreed: agreedActivities(baseline) };
}

/** What is empty is absent, if it was so on one side. */
function orNone(value: object, now: unknown, copy: unknown): unknown {
  return Object.keys(value).length === 0 && (now == null || copy == null) ? undefined : value;
}
