import { textOf, withNameChanged, withText } from '../../basics/keyed-texts';
import { sameItems, withList } from '../../basics/unchanged';
import { withOwn } from '../merged-projects/member-sources';
import { ownNamedRecords } from '../merged-projects/named-records';
import { fullName, withNewNames } from '../schedule/field-names';
import { withNewLabels } from '../schedule/formula-labels';
import type { CodeType, CodeValue, Schedule } from '../schedule/schedule';
import { mapActivities } from './change-activities';
import {
  type CodeScope,
  codeTypeScope,
  codeTypeVisibleInProject,
  mergeSharedCodeTypes,
  unionCodeTypes,
} from './code-types';

type Codes = Record<string, string>;

/**
 * An edit of a list of code types, which is always about one of them: as it was and as it is now. A new type lacks the
 * one, a deleted type the other. Whoever has an edited code, be it an activity, a resource or a project, follows by `codes`.
 */
export interface CodeTypeEdit {
  old?: CodeType | undefined;
  now?: CodeType | undefined;
  codes?: (codes: Codes) => Codes;
}

export function renameCodeType(old: CodeType, name: string): CodeTypeEdit {
  const [renamed] = withNewNames([old], new Map([[old.name, name]]));
  const now = { ...renamed, nameInFile: old.nameInFile ?? old.name };
  return { old, now, codes: (codes) => withNameChanged(codes, old.name, name) };
}

export function deleteCodeType(old: CodeType): CodeTypeEdit {
  return { old, codes: (codes) => withText(codes, old.name, '') };
}

/** Gives a type another scope; one for an EPS node keeps its node if it has one. */
export function rescopeCodeType(
  { scope: _scope, epsNode, ...type }: CodeType,
  scope: CodeScope,
  node: string,
): CodeType {
  if (scope === 'project') return type;
  return scope === 'global' ? { ...type, scope } : { ...type, scope, epsNode: epsNode ?? node };
}

export function addCodeValue(old: CodeType, value: CodeValue): CodeTypeEdit {
  return { old, now: { ...old, values: [...old.values, value] } };
}

/** Whether a value of a type can be called so: it is known by its name alone. */
export function isFreeValue({ values }: CodeType, name: string): boolean {
  return name !== '' && !values.some(({ value }) => value === name);
}

/** Replaces a value of a type, also where somebody has it; without a new value it is removed. */
export function changeCodeValue(old: CodeType, from: CodeValue, to: CodeValue | null): CodeTypeEdit {
  const isRenamed = to !== null && from.value !== to.value;
  const changed = isRenamed ? { ...to, nameInFile: from.nameInFile ?? from.value } : to;
  const values = old.values.flatMap((value) => (value === from ? (changed ?? []) : value));
  const edit = { old, now: { ...old, values } };
  // Nobody has a value without a name, and of two with one name the other is still there.
  if ((to && !isRenamed) || !isFreeValue(edit.now, from.value)) return edit;
  const text = to?.value ?? '';
  return {
    ...edit,
    codes: (codes) => (textOf(codes, old.name) === from.value ? withText(codes, old.name, text) : codes),
  };
}

/** The schedule with an edit of the code types that it sees, all of which it keeps from then on. */
export function withCodeTypeEdit(schedule: Schedule, types: readonly CodeType[], edit: CodeTypeEdit): Schedule {
  const coded = edit.codes ? mapActivities(schedule, (activity) => withCodes(activity, edit)) : schedule;
  const edited = { ...coded, codeTypes: editedTypes(types, edit) };
  const names = newNames(edit);
  const { udfDefs } = schedule;
  // A user field of the same name is what formulas mean.
  if (!udfDefs || names.size === 0 || udfDefs.some(({ name }) => names.has(name))) return edited;
  return { ...edited, udfDefs: udfDefs.map((field) => withNewLabels(field, names)) };
}

/** The schedule with an edit of its resource code types. */
export function withResourceCodeEdit(schedule: Schedule, edit: CodeTypeEdit): Schedule {
  const { resources, resourceCodeTypes = [] } = schedule;
  const coded = withList(
    schedule,
    'resources',
    resources.map((resource) => withCodes(resource, edit)),
  );
  return { ...coded, resourceCodeTypes: editedTypes(resourceCodeTypes, edit) };
}

/**
 * The open projects after an edit of the project codes, which the whole organisation keeps: each follows with the values that
 * it has, and with the types that came with its file.
 */
export function withProjectCodeEdit(schedule: Schedule, edit: CodeTypeEdit): Schedule {
  const { old, now, codes } = edit;
  if (!old || !codes) return schedule;
  const editedIn = (types: CodeType[]) => {
    const own = types.filter(({ name }) => name === old.name);
    const edited = ownNamedRecords('codeTypes', { now: now ? [now] : [], before: [old], own }, []) as CodeType[];
    return types.flatMap((type) => (type === own[0] ? edited : type));
  };
  return withOwn(schedule, null, ({ projectCodes, projectCodeTypes }) => ({
    projectCodes: projectCodes && codes(projectCodes),
    projectCodeTypes: projectCodeTypes && sameItems(projectCodeTypes, editedIn(projectCodeTypes)),
  }));
}

/** An activity or a resource after an edit; the very same one when it has none of what is edited. */
function withCodes<Owner extends { codes?: Codes }>(owner: Owner, edit: CodeTypeEdit): Owner {
  const codes = owner.codes && edit.codes ? edit.codes(owner.codes) : owner.codes;
  return codes === owner.codes ? owner : { ...owner, codes };
}

export function editedTypes(types: readonly CodeType[], edit: CodeTypeEdit): CodeType[] {
  const { old, now } = edit;
  if (!old) return now ? [...types, now] : [...types];
  return withNewNames(types, newNames(edit)).flatMap((type, place) =>
    types[place].name === old.name ? (now ?? []) : type,
  );
}

/** The name that an edit gives to a type, by the former one. */
function newNames({ old, now }: CodeTypeEdit): ReadonlyMap<string, string> {
  return new Map(old && now && old.name !== now.name ? [[old.name, now.name]] : []);
}

/** Whether an edit would bring a type among the shared ones under the name of another one there. */
export function isNameOfOther(stored: readonly CodeType[], schedule: Schedule, edit: CodeTypeEdit): boolean {
  const { old, now } = edit;
  const staysWhereItWas = old && now && old.name === now.name && codeTypeScope(old) === codeTypeScope(now);
  return !staysWhereItWas && isTaken(stored, now, storedTwin(stored, schedule, old));
}

/**
 * The shared activity code types after an edit in one project, whose copies of them may be old: only the edited type is
 * replaced, and those come back that only the project still has.
 */
export function sharedTypesAfter(
  stored: readonly CodeType[],
  schedule: Schedule,
  types: readonly CodeType[],
  edit: CodeTypeEdit,
): CodeType[] {
  const { old, now } = edit;
  const twin = storedTwin(stored, schedule, old);
  // What another project has renamed for all is still there, and so is what goes by its full name here.
  const names = new Set(stored.flatMap((type) => [type.name, fullName(type), ...(type.formerNames ?? [])]));
  const lacking = types.filter((type) => type !== old && !names.has(type.name));
  const edited = now && isShared(now) && !isTaken(stored, now, twin) ? [withOthersValues(now, old, twin)] : [];
  return mergeSharedCodeTypes(stored, twin ? [twin.name] : [], [...edited, ...lacking]);
}

/** A list of code types after an edit that was made in an older copy of it, whose other types are added. */
export function storedTypesAfter(
  stored: readonly CodeType[],
  types: readonly CodeType[],
  edit: CodeTypeEdit,
): CodeType[] {
  const { old, now } = edit;
  const byName = new Map(stored.map((type) => [type.name, type]));
  const twin = old && byName.get(old.name);
  const edited = editedTypes(types, edit).map((type) => {
    if (type === now) return withOthersValues(now, old, twin);
    const known = byName.get(type.name);
    return known ? unionCodeTypes([known], [type])[0] : type;
  });
  return unionCodeTypes(
    edited,
    stored.filter((type) => type !== twin),
  );
}

const isShared = (type: CodeType) => codeTypeScope(type) !== 'project';

/** The shared type that a project's type is a copy of. A type of its own may have the same name. */
function storedTwin(stored: readonly CodeType[], schedule: Schedule, type: CodeType | undefined): CodeType | undefined {
  if (!type || !isShared(type)) return undefined;
  return stored.find((one) => one.name === type.name && codeTypeVisibleInProject(one, schedule));
}

function isTaken(stored: readonly CodeType[], type: CodeType | undefined, twin: CodeType | undefined): boolean {
  return type !== undefined && isShared(type) && stored.some((one) => one !== twin && one.name === type.name);
}

/** An edited type with what others have made of the values that the edit left alone, and with those that they added. */
function withOthersValues(now: CodeType, old: CodeType | undefined, stored: CodeType | undefined): CodeType {
  if (!old || !stored) return now;
  const untouched = new Set(old.values);
  const known = new Set(old.values.map(({ value }) => value));
  const theirs = new Map(stored.values.map((value) => [value.value, value]));
  const values = now.values.map((value) => (untouched.has(value) ? (theirs.get(value.value) ?? value) : value));
  const added = stored.values.filter(({ value }) => !known.has(value));
  return unionCodeTypes([{ ...now, values }], [{ ...now, values: added }])[0];
}
