import { distinctNames } from '../../basics/distinct-names';
import { groupedBy } from '../../basics/grouping';
import { textOf } from '../../basics/keyed-texts';
import type { CodeScope } from '../../core/edits/code-types';
import { fullName } from '../../core/schedule/field-names';
import type { XerRow, XerTables } from '../../core/schedule/schedule';
import { rowsOf } from '../../core/schedule/xer-source';
import { activityCodeTables, type CodeTables } from './codes';
import { firstText, identified } from './rows';
import { headerTable } from './tables';

/*
 * P6 has code types for all projects, for those below an EPS node and for a single one, and all of them may be called alike.
 * Here one keeps the name, and the others say for whom they are there: "Phase" and "Phase (project)".
 */

/** A code type that a project can use. Those of resources and projects are there for all projects. */
interface UsableType {
  id: string;
  name: string;
  scope: CodeScope;
  /** Whether activities of the project have it. */
  isUsed: boolean;
}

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
      scope: isForeign(row) ? 'eps' : row.proj_id ? 'project' : 'global',
      isUsed: used.has(row[kind.typeId]),
    }));
}

const fromWidest: readonly CodeScope[] = ['global', 'eps', 'project'];

/**
 * The scope of the type that has each name: what planners see at work is the narrowest one in use. The one that had the name
 * before an update keeps it, even if another one has come into use since.
 */
function holders(types: readonly UsableType[], tables: XerTables): Map<string, CodeScope> {
  const [header] = rowsOf(tables, headerTable);
  const groups = [...groupedBy(types, ({ name }) => name)];
  return new Map(
    groups.map(([name, namesakes]) => {
      const kept = textOf(header, noteOf(name));
      const scopes = fromWidest.filter((scope) => namesakes.some((type) => type.scope === scope));
      const isInUse = (scope: CodeScope) => namesakes.some((type) => type.isUsed && type.scope === scope);
      return [name, scopes.find((scope) => scope === kept) ?? scopes.findLast(isInUse) ?? scopes[0]];
    }),
  );
}

/** Under this name, the scope is noted beside the tables. */
const noteOf = (name: string) => `"${name}" is`;

/** What a project calls its code types, by their ids in the file. Once the widest type had the name, used or not. */
export function typeNames(tables: XerTables, kind: CodeTables, projectId: string, isOnce = false): Map<string, string> {
  const types = usableTypes(tables, kind, projectId).map((type) => (isOnce ? { ...type, isUsed: false } : type));
  const scopes = holders(types, tables);
  return distinctNames(
    types.map((type) => ({ id: type.id, name: scopes.get(type.name) === type.scope ? type.name : fullName(type) })),
  );
}

/**
 * The tables of a newer issue, in which each name that somebody goes by stays with the type of activity codes that has it in
 * an older one.
 */
export function withNamesKept(
  newer: XerTables,
  older: XerTables,
  projectIds: { newer: string; older: string },
  isInUse: (name: string) => boolean,
): XerTables {
  const before = holders(usableTypes(older, activityCodeTables, projectIds.older), older);
  const now = holders(usableTypes(newer, activityCodeTables, projectIds.newer), newer);
  const kept = [...before].filter(([name, scope]) => now.has(name) && now.get(name) !== scope && isInUse(name));
  if (kept.length === 0) return newer;
  const notes = Object.fromEntries(kept.map(([name, scope]) => [noteOf(name), scope]));
  const [header] = rowsOf(newer, headerTable);
  return { ...newer, [headerTable]: [{ ...header, ...notes }] };
}
