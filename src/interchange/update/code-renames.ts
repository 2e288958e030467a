import { calledAsToday } from '../../core/schedule/field-names';
import type { CodeType, Schedule } from '../../core/schedule/schedule';
import { xerSourceOf } from '../../core/schedule/xer-source';
import {
  type CalledNow,
  type Code,
  type CodeNames,
  codesByPlace,
  codesCalledNow,
  hasNewName,
  newCodeNames,
  type PlacedCode,
} from '../xer/code-names';
import { activityCodeTables, type CodeTables, projectCodeTables, resourceCodeTables } from '../xer/codes';
import { typeNames, withNamesKept } from '../xer/type-names';
import { withTypesCalledAnew } from '../xer/types-called-anew';

type Codes = Record<string, string>;

/** A newer file in which the name that several code types share stays with the one that has it in the open project. */
export function withTypesAsOpen(file: Schedule, open: Schedule): Schedule {
  const [older, newer] = [open, file].map(xerSourceOf);
  if (!older || !newer) return file;
  const ids = { newer: file.projectId, older: open.projectId };
  const sourceXer = withNamesKept(newer, older, ids, (name) => isTypeInUse(open, name));
  if (sourceXer === newer) return file;
  return withTypesCalledAnew({ ...file, sourceXer }, typeNames(newer, activityCodeTables, file.projectId));
}

/** Whether activities have the code type that has a name in the file of their project. */
function isTypeInUse({ activities, codeTypes = [] }: Schedule, nameInFile: string): boolean {
  const { name } = codeTypes.find((type) => (type.nameInFile ?? type.name) === nameInFile) ?? { name: nameInFile };
  return activities.some(({ codes }) => Object.hasOwn(codes, name));
}

/** An issue of a project in which codes and user fields are called what they were renamed to here. */
export function withCodesAsCalled<Issue extends Partial<Schedule>>(issue: Issue, own: Schedule): Issue {
  const named = calledAsToday(own, issue);
  return withCodes(
    named,
    calledAsIn(own.codeTypes, named.codeTypes),
    calledAsIn(own.resourceCodeTypes, named.resourceCodeTypes),
    calledAsIn(own.projectCodeTypes, named.projectCodeTypes),
  );
}

/**
 * Gives an issue of a project in which codes are called as in a newer file. Where that has more codes of one name, "2" has
 * become "1.2". What was renamed here keeps its name.
 */
export function codesAsInFile(
  open: Schedule,
  file: Schedule,
): <Issue extends Partial<Schedule>>(issue: Issue) => Issue {
  const [older, newer] = [open, file].map(xerSourceOf);
  if (!older || !newer) return (issue) => issue;
  const nowOf = (kind: CodeTables) =>
    namesInFile(codesByPlace(older, kind, open.projectId), codesByPlace(newer, kind, file.projectId));
  const [ofActivities, ofResources, ofProjects] = [activityCodeTables, resourceCodeTables, projectCodeTables].map(
    nowOf,
  );
  return (issue) =>
    withCodes(
      issue,
      ofActivities && renamedInFile(issue.codeTypes, ofActivities),
      ofResources && renamedInFile(issue.resourceCodeTypes, ofResources),
      ofProjects && renamedInFile(issue.projectCodeTypes, ofProjects),
    );
}

/** The types of one kind of codes under other names, and what becomes of the codes that somebody has. */
interface Renamed {
  types: CodeType[];
  calledNow: CalledNow;
}

function withCodes<Issue extends Partial<Schedule>>(
  issue: Issue,
  ofActivities: Renamed | null,
  ofResources: Renamed | null,
  ofProjects: Renamed | null,
): Issue {
  const withNames = <Item extends { codes?: Codes }>(items: Item[] = [], { calledNow }: Renamed): Item[] =>
    items.map((item) => (item.codes ? { ...item, codes: codesCalledNow(item.codes, calledNow) } : item));
  return {
    ...issue,
    ...(ofActivities && { codeTypes: ofActivities.types, activities: withNames(issue.activities, ofActivities) }),
    ...(ofResources && { resourceCodeTypes: ofResources.types, resources: withNames(issue.resources, ofResources) }),
    ...(ofProjects && {
      projectCodeTypes: ofProjects.types,
      projectCodes: issue.projectCodes && codesCalledNow(issue.projectCodes, ofProjects.calledNow),
    }),
  };
}

/** Null when no type and no value has another name. */
function calledAsIn(own: readonly CodeType[] = [], types: readonly CodeType[] = []): Renamed | null {
  if (!own.some(hasNewName) || types.length === 0) return null;
  const codes = types.flatMap(({ name, values }) => values.map(({ value }) => ({ type: name, value })));
  const names: CodeNames = {
    types: new Map(types.map(({ name }) => [name, name])),
    values: new Map(codes.map((code) => [keyOf(code), code])),
  };
  const calledNow = newCodeNames(names, own);
  return {
    types: types.map((type) => ({
      ...type,
      name: calledNow(type.name, '').type,
      values: type.values.map((one) => ({ ...one, value: calledNow(type.name, one.value).value })),
    })),
    calledNow,
  };
}

/** What codes of an older file are called in a newer one; null when nothing has another name there. */
function namesInFile(older: ReadonlyMap<string, PlacedCode>, newer: ReadonlyMap<string, PlacedCode>): CalledNow | null {
  const taken = new Set([...newer.values()].map(({ type }) => type));
  /** A type that is gone leaves its name to one that has it now. */
  const typeNow = ({ type, fullType }: PlacedCode) => newer.get(fullType)?.type ?? (taken.has(type) ? fullType : type);
  const pairs = [...older].map(
    ([place, code]) => [code, newer.get(place) ?? { type: typeNow(code), value: code.value }] as const,
  );
  if (pairs.every(([code, now]) => keyOf(code) === keyOf(now))) return null;
  const types = new Map(pairs.map(([code, now]) => [code.type, now.type]));
  const codes = new Map(pairs.map(([code, now]) => [keyOf(code), now]));
  return (type, value) => codes.get(keyOf({ type, value })) ?? { type: types.get(type) ?? type, value };
}

/** The types of a project that may have renamed some of them, with their names in a newer file. */
function renamedInFile(types: readonly CodeType[] = [], inFile: CalledNow): Renamed {
  const codes = new Map<string, Code>();
  const renamed = types.map((type) => {
    const old = type.nameInFile ?? type.name;
    const now = inFile(old, '').type;
    const named = type.nameInFile ? { name: type.name, nameInFile: now } : { name: now };
    const values = type.values.map((one) => {
      const { value } = inFile(old, one.nameInFile ?? one.value);
      const called = one.nameInFile ? { value: one.value, nameInFile: value } : { value };
      codes.set(keyOf({ type: type.name, value: one.value }), { type: named.name, value: called.value });
      return { ...one, ...called };
    });
    return { ...type, ...named, values };
  });
  return {
    types: renamed,
    calledNow: (type, value) => codes.get(keyOf({ type, value })) ?? inFile(type, value),
  };
}

const keyOf = ({ type, value }: Code) => JSON.stringify([type, value]);
