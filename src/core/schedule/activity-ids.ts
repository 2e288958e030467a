import type { Activity, ActivityPatch } from './activity';

/** More digits are no exact number. */
export const mostDigits = 15;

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

/** The Activity IDs in use while many activities are made or changed, so that no two end up with the same one. */
export class ActivityIds {
  /** How many activities have an ID; several projects opened as one may share some. */
  private readonly holders = new Map<string, number>();
  /** For each way of counting, where to go on from a number that was taken. */
  private readonly after = new Map<string, Map<number, number>>();

  constructor(inUse: Iterable<string>) {
    for (const id of inUse) this.hold(id, 1);
  }

  /** Takes the next free ID after one that is like it: A1010 gives A1020, Pour gives Pour-0010. */
  next(seed: string, step = 10): string {
    const numbered = numberedParts(seed);
    if (numbered) return this.count(numbered.prefix, numbered.width, numbered.number + step, step).id;
    return this.count(seed === '' ? 'A' : `${seed}-`, 4, step, step).id;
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

/** A free Activity ID after one that is like it. */
export function nextFreeCode(codesInUse: Iterable<string>, seed: string, step = 10): string {
  return new ActivityIds(codesInUse).next(seed, step);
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
