import { aText, listOf, type Shape } from '../../basics/shapes';
import { firstFree } from '../../basics/texts';
import type { Schedule } from '../schedule/schedule';

/** A node of the enterprise structure as projects name it: an EPS ID, " | " and a name where that is another. */
export type EpsNode = string;

/** The way from the top to a node; an empty one is the top level. */
export type EpsPath = readonly EpsNode[];

const aNode: Shape<EpsNode> = (value) => (aText(value)?.trim() ? (value as string) : undefined);

/** Deeper than any company files its projects. Everybody's list has a row for each node, with the whole path to it. */
const deepestNode = 100;

/** A path from outside, without what names no node. */
export const anEpsPath: Shape<EpsNode[]> = (value) => listOf(aNode)(value)?.slice(0, deepestNode);

/** The paths of a list from outside that lead somewhere. */
export function epsPathsOf(value: unknown): EpsNode[][] {
  return (listOf(anEpsPath)(value) ?? []).filter((path) => path.length > 0);
}

/** Where a project is filed, also one that has not been checked yet. */
export function epsPathOf({ eps }: Partial<Schedule>): EpsPath {
  return anEpsPath(eps) ?? [];
}

/** The two parts of a text such as "CIV | Civil works"; a missing name is the id. */
export function parseIdName(text: string): { id: string; name: string } {
  const [id, ...name] = text.split('|');
  return { id: id.trim(), name: name.join('|').trim() || id.trim() };
}

export function epsNodeText(id: string, name: string): EpsNode {
  return name === '' || name === id ? id : `${id} | ${name}`;
}

/** The EPS IDs of a path, from the top. */
export function epsIds(path: EpsPath): string[] {
  return path.map((node) => parseIdName(node).id);
}

/** Tells a node from all others. A slash within an ID counts twice, so that A/B is not the B under A. */
export function epsPathKey(path: EpsPath): string {
  return epsIds(path)
    .map((id) => id.replaceAll('/', '//'))
    .join('/');
}

export function epsPathStartsWith(path: EpsPath, prefix: EpsPath): boolean {
  return prefix.length <= path.length && epsPathKey(path.slice(0, prefix.length)) === epsPathKey(prefix);
}

/** Where a path leads once a node is moved. */
export function movedEpsPath(path: EpsPath, from: EpsPath, to: EpsPath): EpsNode[] {
  return epsPathStartsWith(path, from) ? [...to, ...path.slice(from.length)] : [...path];
}

/** Where a new node goes: below a parent, with an ID that none of the paths has there. */
export function newEpsPath(parent: EpsPath, paths: readonly EpsPath[]): EpsNode[] {
  const taken = paths
    .filter((path) => path.length > parent.length && epsPathStartsWith(path, parent))
    .map((path) => parseIdName(path[parent.length]).id);
  return [...parent, epsNodeText(firstFree('EPS', 1, taken), 'New EPS')];
}

/** The list once a node is moved. */
export function movedEpsList(list: readonly EpsPath[], from: EpsPath, to: EpsPath): readonly EpsPath[] {
  const moved = list.map((path) => movedEpsPath(path, from, to));
  return epsPathStartsWith(to, from.slice(0, -1)) ? moved : withParent(from, moved);
}

/** The list without a node and all below it. */
export function withoutEpsNode(list: readonly EpsPath[], node: EpsPath): readonly EpsPath[] {
  return withParent(
    node,
    list.filter((path) => !epsPathStartsWith(path, node)),
  );
}

/** What a node is taken from stays, also when it held nothing else. */
function withParent(node: EpsPath, list: readonly EpsPath[]): readonly EpsPath[] {
  const parent = node.slice(0, -1);
  return parent.length === 0 || list.some((path) => epsPathStartsWith(path, parent)) ? list : [...list, parent];
}
