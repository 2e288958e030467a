import { countedBy } from '../../basics/grouping';
import type { Activity, ActivityPatch } from './activity';
import { activityMember } from './own-project';
import type { Schedule } from './schedule';

/** More digits are no exact number. */
export const mostDigits = 15;
export const largestNumber = 10 ** mostDigits - 1;

/** Whether an Activity ID is made of the number that a file from Microsoft Project gives a task. */
export const isRowNumber = (code: string) => /^(T|UID)\d+$/.test(code);

const numberedCode = new RegExp(`^(.*?)(\\d{1,${mostDigits}})$`, 's');

/** An Activity ID that ends in a number as its parts; digits that are too many for a number stay in the prefix. */
export function numberedParts(code: string): { prefix: string; number: number; width: number } | null {
  const parts = numberedCode.exec(code);
  return parts && { prefix: parts[1], number: Number(parts[2]), width: parts[2].length };
}

/** An Activity ID of a prefix and a number, which gets leading zeros up to a width. */
export function numberedId(prefix: string, number: number, width: number): string {
  return prefix + String(number).padStart(width, '0');
}

/** How Activity IDs go on after one that is like them: A1010 with A1020, Pour with Pour-0010. */
function countingFrom(seed: string, step: number): { prefix: string; width: number; first: number } {
  const numbered = numberedParts(seed);
  if (numbered) return { prefix: numbered.prefix, width: numbered.width, first: numbered.number + step };
  return { prefix: seed === '' ? 'A' : `${seed}-`, width: 4, first: step };
}

/**
 * The next free ID for a single activity. Looking up the text of one ID after the other would take longer than a
 * scheduling run when thousands in a row are in use.
 */
export function nextFreeId(activities: readonly Activity[], seed: string, step: number): string {
  const { prefix, width, first } = countingFrom(seed, step);
  const taken = new Set<number>();
  for (const { code } of activities) {
    const number = code.startsWith(prefix) ? Number(code.slice(prefix.length)) : Number.NaN;
    if (numberedId(prefix, number, width) === code) taken.add(number);
  }
  let number = first;
  while (taken.has(number)) number += Math.max(1, step);
  return numberedId(prefix, number, width);
}

/** The Activity IDs in use while many activities are made or changed, so that no two end up with the same one. */
export class ActivityIds {
  /** How many activities have an ID; several projects opened as one may share some. */
  private readonly holders: Map<string, number>;
  /** For each way of counting, where to go on from a number that was taken. */
  private readonly after = new Map<string, Map<number, number>>();

  constructor(activities: readonly Activity[]) {
    this.holders = countedBy(activities, ({ code }) => code);
  }

  /** Takes the next free ID after one that is like it. */
  next(seed: string): string {
    const step = 10;
    const { prefix, width, first } = countingFrom(seed, step);
    return this.count(prefix, width, first, step).id;
  }

  /** Takes the first free ID of a prefix and a number with leading zeros, counting up from a first number. */
  count(prefix: string, width: number, first: number, step: number): { id: string; number: number } {
    const key = `${step} ${width} ${prefix}`;
    const after = this.after.get(key) ?? new Map<number, number>();
    this.after.set(key, after);
    const idOf = (number: number) => numberedId(prefix, number, width);
    const passed: number[] = [];
    let number = first;
    while (this.holders.get(idOf(number)) && passed.length < 1_000_000) {
      passed.push(number);
      number = after.get(number) ?? number + step;
    }
    for (const taken of passed) after.set(taken, number);
    const id = this.holders.get(idOf(number)) ? prefix + Date.now() : idOf(number);
    this.hold(id, 1);
    return { id, number };
  }

  /** Whether a change leaves the ID of an activity its own; when it does, the new ID is taken and the old one free. */
  allows({ code }: Activity, patch: ActivityPatch): boolean {
    if (patch.code === undefined || patch.code === code) return true;
    if (this.holders.get(patch.code)) return false;
    this.hold(code, -1);
    this.hold(patch.code, 1);
    return true;
  }

  private hold(id: string, change: number): void {
    this.holders.set(id, (this.holders.get(id) ?? 0) + change);
  }
}

/**
 * The Activity IDs of those activities that have come into their project, by the id of each: it keeps its own, unless another
 * one there has it by now. Projects that are open as one may share some.
 */
export function idsOnArrival(
  schedule: Schedule,
  hasCome: (activity: Activity) => boolean,
  given?: ActivityIds,
): ReadonlyMap<string, string> {
  const arrivals = new Set(schedule.activities.filter(hasCome));
  const codes = new Map<string, string>();
  if (arrivals.size === 0) return codes;
  const free = given ?? new ActivityIds(schedule.activities);
  const inProject = (activity: Activity, code = activity.code) => `${activityMember(schedule, activity)} ${code}`;
  const taken = new Set(schedule.activities.flatMap((one) => (arrivals.has(one) ? [] : inProject(one))));
  for (const activity of arrivals) {
    const code = taken.has(inProject(activity)) ? free.next(activity.code) : activity.code;
    codes.set(activity.id, code);
    taken.add(inProject(activity, code));
  }
  return codes;
}

/**
 * Of activities that are to get other Activity IDs all at once, those that must keep their own lest two end up with
 * the same. An ID that one of them gives up is free for another.
 */
export function refusedCodes(activities: readonly Activity[], wanted: ReadonlyMap<string, string>): Set<string> {
  const changing = new Map<string, Activity>();
  const kept = new Set<string>();
  for (const activity of activities) {
    if ((wanted.get(activity.id) ?? activity.code) === activity.code) kept.add(activity.code);
    else changing.set(activity.id, activity);
  }
  const claimants = new Map<string, string>();
  const refused = new Set<string>();
  for (const [id, code] of wanted) {
    if (!changing.has(id)) continue;
    if (kept.has(code) || claimants.has(code)) refused.add(id);
    else claimants.set(code, id);
  }
  // Whoever is refused keeps its ID from the one that was to get it; the loop also meets those that it adds.
  for (const id of refused) {
    const claimant = claimants.get(changing.get(id)!.code);
    if (claimant !== undefined) refused.add(claimant);
  }
  return refused;
}
