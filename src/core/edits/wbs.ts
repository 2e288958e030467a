import { remembered } from '../../basics/remembered';
import { firstFree } from '../../basics/texts';
import { treeRows } from '../../basics/tree';
import { withFields, withList } from '../../basics/unchanged';
import { withRest } from '../merged-projects/member-sources';
import { byId, wbsTree } from '../schedule/lookups';
import { isMemberRoot, localId } from '../schedule/member-ids';
import { rowsUnder } from '../schedule/outline';
import type { Schedule, WbsNode } from '../schedule/schedule';
import { mapActivities, withPatch } from './change-activities';

/** The elements as an indented list. One whose parent is missing is left out, with all that is below it. */
export const wbsRows = remembered((wbs: readonly WbsNode[]) => {
  const listed = new Set<string | null>([null]);
  return treeRows(wbsTree(wbs)).filter(({ node }) => listed.has(node.parentId) && listed.add(node.id));
});

/** Adds an element below another one, or with null at the top, behind those that are there. */
export function addWbsElement(schedule: Schedule, id: string, parentId: string | null): Schedule {
  if (schedule.projects?.length && parentId === null) {
    throw new Error('Several projects are open. Select the one that the new element belongs to, and press Add Child.');
  }
  const code = String(childrenOf(schedule.wbs, parentId).length + 1);
  const element: WbsNode = { id, parentId, code, name: 'New WBS', seq: Math.max(0, lastPlace(schedule, parentId)) + 1 };
  return { ...schedule, wbs: withOwnCodes(schedule.wbs, [...schedule.wbs, element]) };
}

/**
 * The elements after an edit. Those that are new below their parent keep their codes, unless a sibling there has the same:
 * then they get the next free ones. Those that have stayed keep theirs, also equal ones from files.
 */
export function withOwnCodes(before: readonly WbsNode[], after: WbsNode[]): WbsNode[] {
  const earlier = byId(before);
  const isNew = ({ id, parentId }: WbsNode) => earlier.get(id)?.parentId !== parentId;
  const parents = new Set(after.filter(isNew).map(({ parentId }) => parentId));
  const codes = new Map<string, string>();
  for (const parentId of parents) {
    const siblings = childrenOf(after, parentId);
    const taken = new Set(siblings.flatMap((element) => (isNew(element) ? [] : element.code)));
    const twins = siblings.filter((element) => isNew(element) && taken.size === taken.add(element.code).size);
    for (const [place, { id }] of twins.entries()) {
      const code = firstFree('', siblings.length - twins.length + place + 1, taken);
      codes.set(id, code);
      taken.add(code);
    }
  }
  return codes.size === 0
    ? after
    : after.map((element) => withFields(element, { code: codes.get(element.id) ?? element.code }));
}

/** Moves an element before or behind its neighbour. */
export function moveWbsElement(schedule: Schedule, id: string, steps: -1 | 1): Schedule {
  const siblings = inDistinctPlaces(siblingsOf(schedule, id));
  const place = siblings.findIndex((sibling) => sibling.id === id);
  const [element, neighbour] = [siblings[place], siblings[place + steps]];
  if (!element || !neighbour) return schedule;
  const swapped = siblings.with(place, { ...element, seq: neighbour.seq });
  return withElements(schedule, swapped.with(place + steps, { ...neighbour, seq: element.seq }));
}

/** Puts an element below the one before it, behind what is there. */
export function indentWbsElement(schedule: Schedule, id: string): Schedule {
  const siblings = siblingsOf(schedule, id);
  const place = siblings.findIndex((sibling) => sibling.id === id);
  if (place < 1) return schedule;
  const parentId = siblings[place - 1].id;
  checkNewParent(schedule, id, parentId);
  const seq = Math.max(9999, lastPlace(schedule, parentId) + 1);
  return withElements(schedule, [{ ...siblings[place], parentId, seq }]);
}

/** Puts an element directly behind the one that it is below. */
export function outdentWbsElement(schedule: Schedule, id: string): Schedule {
  const elements = byId(schedule.wbs);
  const element = elements.get(id);
  const parent = elements.get(element?.parentId ?? '');
  if (!element || !parent) return schedule;
  checkNewParent(schedule, id, parent.parentId);
  let above = siblingsOf(schedule, parent.id);
  const next = above[above.indexOf(parent) + 1];
  if (next && next.seq <= parent.seq + 0.5) above = numbered(above);
  const { seq } = byId(above).get(parent.id)!;
  return withElements(schedule, [...above, { ...element, parentId: parent.parentId, seq: seq + 0.5 }]);
}

/** Why an element cannot be deleted; null when it can. */
export function wbsDeletionRefusal(schedule: Schedule, id: string): string | null {
  if (schedule.wbs.some(({ parentId }) => parentId === id)) return 'Delete or move the child WBS elements first.';
  return isMember(schedule, id) ? memberRefusal : null;
}

/** Removes an element with the money that was planned for it. Its activities move to the element above. */
export function deleteWbsElement(schedule: Schedule, id: string): Schedule {
  const element = byId(schedule.wbs).get(id);
  if (!element) return schedule;
  const refusal = wbsDeletionRefusal(schedule, id);
  if (refusal) throw new Error(refusal);
  const moved = mapActivities(schedule, (activity) =>
    activity.wbsId === id ? withPatch(activity, { wbsId: element.parentId }) : activity,
  );
  return withoutElements(moved, new Set([id]));
}

/** Removes elements with the money that was planned for them. What is filed under them is left to the caller. */
export function withoutElements(schedule: Schedule, ids: ReadonlySet<string>): Schedule {
  if ([...ids].some((id) => isMember(schedule, id))) throw new Error(memberRefusal);
  const changes = withoutMoneyOf(schedule, ids);
  // Projects that are open together keep their budgets aside.
  const projects = schedule.projects?.map((member) => {
    const rest = withoutMoneyOf(member.rest, new Set([...ids].map((id) => localId(member.key, id))));
    return Object.keys(rest).length > 0 ? withRest(member, rest) : member;
  });
  const wbs = schedule.wbs.filter(({ id }) => !ids.has(id));
  return { ...schedule, ...changes, ...(projects && { projects }), wbs };
}

/**
 * Fails when an element or an activity cannot be moved below another element, or with null to the top, as several
 * projects are open and each must keep what is its own.
 */
export function checkNewParent(schedule: Schedule, id: string, parentId: string | null): void {
  if (isMember(schedule, id)) throw new Error(memberRefusal);
  if (!schedule.projects?.length || parentId !== null) return;
  throw new Error('The element would leave its project. Open that project alone to move it so far.');
}

/** New values for some fields of an element; undefined removes an optional one. */
export type WbsPatch = { [Field in keyof WbsNode]?: WbsNode[Field] | undefined };

export function changeWbsElement(schedule: Schedule, id: string, fields: WbsPatch): Schedule {
  const element = byId(schedule.wbs).get(id);
  const changed = element && withFields(element, fields as Partial<WbsNode>);
  if (!changed || changed === element) return schedule;
  if (isMember(schedule, id) && !Object.keys(fields).every((field) => memberFields.has(field))) {
    throw new Error('This belongs to a single project, and several are open. Open that project alone to change it.');
  }
  for (const field of Object.keys(fields) as (keyof WbsNode)[]) if (changed[field] === undefined) delete changed[field];
  return withElements(schedule, [changed]);
}

/** The elements in the same order, but wherever siblings stand at places that are no whole numbers, counted from 1. */
export function withWholePlaces(wbs: WbsNode[]): WbsNode[] {
  const { parentOf, childrenOf } = wbsTree(wbs);
  const uneven = wbs.filter(({ seq }) => !Number.isInteger(seq));
  const parents = new Set(uneven.map(({ id }) => parentOf.get(id)?.id ?? null));
  if (parents.size === 0) return wbs;
  const places = byId([...parents].flatMap((parentId) => numbered(childrenOf.get(parentId)!)));
  return wbs.map((element) => places.get(element.id) ?? element);
}

/** The elements that name a parent, in order. At the top, the tree also holds those that are not listed. */
function childrenOf(wbs: readonly WbsNode[], parentId: string | null): WbsNode[] {
  return (wbsTree(wbs).childrenOf.get(parentId) ?? []).filter((element) => element.parentId === parentId);
}

/** The place of what stands last under an element, activities included as far as they have one. */
function lastPlace(schedule: Schedule, parentId: string | null): number {
  return rowsUnder(schedule, parentId).at(-1)?.seq ?? 0;
}

function siblingsOf({ wbs }: Schedule, id: string): WbsNode[] {
  const element = byId(wbs).get(id);
  return element ? childrenOf(wbs, element.parentId) : [];
}

/** Siblings at places that keep them in the order of the list: where these do not rise, all are numbered. */
function inDistinctPlaces(siblings: WbsNode[]): WbsNode[] {
  return siblings.every(({ seq }, place) => place === 0 || seq > siblings[place - 1].seq)
    ? siblings
    : numbered(siblings);
}

function numbered(siblings: readonly WbsNode[]): WbsNode[] {
  return siblings.map((element, place) => withFields(element, { seq: place + 1 }));
}

function withElements(schedule: Schedule, changed: readonly WbsNode[]): Schedule {
  const elements = byId(changed);
  const wbs = schedule.wbs.map((element) => elements.get(element.id) ?? element);
  return withList(schedule, 'wbs', withOwnCodes(schedule.wbs, wbs));
}

const moneyLists = ['budgetChanges', 'funding', 'spendingPlan'] as const;

/** Those lists of a project that hold money of some elements, without it. */
function withoutMoneyOf(project: Partial<Schedule>, wbsIds: ReadonlySet<string>): Partial<Schedule> {
  const isTheirs = (entry: { wbsId: string | null }) => entry.wbsId !== null && wbsIds.has(entry.wbsId);
  const lists = moneyLists.filter((list) => project[list]?.some(isTheirs));
  return Object.fromEntries(lists.map((list) => [list, project[list]!.filter((entry) => !isTheirs(entry))]));
}

/** What a project that is open with others has of the element that stands for it. */
const memberFields: ReadonlySet<string> = new Set<keyof WbsNode>(['code', 'name', 'obsId', 'originalBudget']);

const memberRefusal = 'This element stands for a whole project. It stays where it is while several are open.';

function isMember({ projects }: Schedule, id: string): boolean {
  return Boolean(projects?.length) && isMemberRoot(id);
}
