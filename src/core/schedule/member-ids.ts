import type { Relationship } from './activity';

/*
 * While several projects are open as one, each has a key ("p1", "p2", …), and the ids of its records begin with the
 * key and "~". What is added meanwhile has an id without a key and belongs where it stands in the WBS.
 */

export function memberId(key: string, id: string): string {
  return `${key}~${id}`;
}

export function localId(key: string, id: string): string {
  return id.startsWith(`${key}~`) ? id.slice(key.length + 1) : id;
}

export function memberKeyOf(id: string): string | null {
  const end = id.indexOf('~');
  return end < 0 ? null : id.slice(0, end);
}

/** Of a record that came along from another project, the id that it had there, and the Project ID of that. */
export function originOf(id: string): { id: string; code: string } | null {
  const at = id.lastIndexOf('@');
  return at < 0 ? null : { id: id.slice(0, at), code: id.slice(at + 1) };
}

/** The WBS node that stands for a whole member project. */
export function memberRootId(key: string): string {
  return memberId(key, '__root');
}

/** Whether a WBS node stands for a whole member project. */
export function isMemberRoot(wbsId: string): boolean {
  return wbsId === memberRootId(memberKeyOf(wbsId) ?? '');
}

/** How the ids of links between members begin. */
export const joining = 'x~';

/** A link between two members that has a row in the file of the second tells it in its id, with the ends that the row has. */
export function linkIdWithRow(row: string, ends: LinkEnds): string {
  return joining + row + textOf(ends);
}

/** The row in the file of a member that a link into it still stands for; none for one that was given other ends. */
export function rowOfLink(key: string, { id, ...link }: Relationship): string | undefined {
  const ends = textOf(link);
  const hasRow = memberKeyOf(link.successorId) === key && id.startsWith(joining) && id.endsWith(ends);
  return hasRow ? id.slice(joining.length, -ends.length) : undefined;
}

type LinkEnds = Pick<Relationship, 'predecessorId' | 'successorId'>;

const textOf = ({ predecessorId, successorId }: LinkEnds) => `.${predecessorId}>${successorId}`;
