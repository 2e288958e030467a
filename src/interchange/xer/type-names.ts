import { distinctNames } from '../../basics/distinct-names';
import { groupedBy } from '../../basics/grouping';
import { textOf } from '../../basics/keyed-texts';
import type { XerRow, XerTables } from '../../core/schedule/schedule';
import type { CodeTables } from './codes';
import { firstText, identified, rowsOf } from './rows';
import { headerTable } from './tables';

/*
 * P6 has code types for all projects, for those below an EPS node and for a single one, and all of them may be called alike.
 * Here one keeps the name, and the others say for whom they are there: "Phase" and "Phase (project)".
 */

/** A code type that a project can use. Those of resources and projects are there for all projects. */
interface UsableType {
  id: string;
  name: string;
  /** Its place among the `reaches`. */
  reach: number;
  /** Whether activities of the project have it. */
  isUsed: boolean;
}

const reaches = ['global', 'EPS', 'project'];

/** What a type is called where another one has the plain name. */
export const fullName = ({ name, reach }: UsableType) => `${name} (${reaches[reach]})`;

export function usableTypes(tables: XerTables, kind: CodeTables, projectId: string): UsableType[] {
  const all = identified(rowsOf(tables, kind.types), kind.typeId);
  const used = new Set<string>();
  if (all.some((row) => row.proj_id)) {
    for (const row of rowsOf(tables, kind.assignments)) {
      if (!row.proj_id || row.proj_id === projectId) used.add(row[kind.typeId]);
    }
  }
  // The types of an EPS node name that node as their project; they are known by being used.
  const isForeign = (row: XerRow) => row.proj_id && row.proj_id !== projectId;
  return all
    .filter((row) => !isForeign(row) || used.has(row[kind.typeId]))
    .map((row) => ({
      id: row[kind.typeId],
      name: firstText(row, kind.typeName, kind.typeId),
      reach: isForeign(row) ? 1 : row.proj_id ? 2 : 0,
      isUsed: used.has(row[kind.typeId]),
    }));
}

/** Says of some types that are called alike, and of their reaches from the widest on, which of these has the plain name. */
type Choice = (namesakes: readonly UsableType[], reaches: readonly number[]) => number;

const widest: Choice = (_, [reach]) => reach;

/** What planners see at work: the narrowest type that the project uses. */
const narrowestUsed: Choice = (namesakes, [reach, ...narrower]) =>
  narrower.findLast((one) => namesakes.some((type) => type.isUsed && type.reach === one)) ?? reach;

/** The one that had it before the last update, even if another one has come into use since. */
function choiceIn(tables: XerTables): Choice {
  const [header] = rowsOf(tables, headerTable);
  return (namesakes, all) => {
    const kept = reaches.indexOf(textOf(header, noteOf(namesakes[0].name)));
    return all.includes(kept) ? kept : narrowestUsed(namesakes, all);
  };
}

/** Under this name, the reach is noted beside the tables. */
const noteOf = (name: string) => `"${name}" is`;

/** The reach that has each name. */
function plainNames(types: readonly UsableType[], choose: Choice): Map<string, number> {
  const groups = [...groupedBy(types, ({ name }) => name)];
  return new Map(
    groups.map(([name, namesakes]) => {
      const found = new Set(namesakes.map(({ reach }) => reach));
      return [name, choose(namesakes, [...found].sort())];
    }),
  );
}

function namesBy(types: readonly UsableType[], choose: Choice): Map<string, string> {
  const plain = plainNames(types, choose);
  return distinctNames(
    types.map((type) => ({ id: type.id, name: plain.get(type.name) === type.reach ? type.name : fullName(type) })),
  );
}

/** What a project calls its code types, by their ids in the file. */
export function typeNames(tables: XerTables, kind: CodeTables, projectId: string): Map<string, string> {
  return namesBy(usableTypes(tables, kind, projectId), choiceIn(tables));
}

/** What it called them when the widest type had the name, used or not. */
export function typeNamesOnce(tables: XerTables, kind: CodeTables, projectId: string): Map<string, string> {
  return namesBy(usableTypes(tables, kind, projectId), widest);
}

/** The full names of types that have the plain one before others: filters may come from where it was another's. */
export function unusedFullNames(tables: XerTables, kind: CodeTables, projectId: string): Map<string, string> {
  const types = usableTypes(tables, kind, projectId);
  const plain = plainNames(types, choiceIn(tables));
  const others = new Set(types.filter(({ name, reach }) => plain.get(name) !== reach).map(({ name }) => name));
  const hidden = types.filter(({ name, reach }) => others.has(name) && plain.get(name) === reach);
  return new Map(hidden.map((type) => [type.id, fullName(type)]));
}

/** The tables of a newer issue, in which each name stays with the type that has it in an older one. */
export function withNamesKept(
  newer: XerTables,
  older: XerTables,
  kind: CodeTables,
  projectIds: { newer: string; older: string },
): XerTables {
  const before = plainNames(usableTypes(older, kind, projectIds.older), choiceIn(older));
  const types = usableTypes(newer, kind, projectIds.newer);
  const notes = [...plainNames(types, choiceIn(newer))].flatMap(([name, reach]) => {
    const kept = before.get(name) ?? reach;
    const isThere = types.some((type) => type.name === name && type.reach === kept);
    return kept !== reach && isThere ? [[noteOf(name), reaches[kept]]] : [];
  });
  if (notes.length === 0) return newer;
  const [header] = rowsOf(newer, headerTable);
  return { ...newer, [headerTable]: [{ ...header, ...Object.fromEntries(notes) }] };
}
