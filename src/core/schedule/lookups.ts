import { standardCalendar, type WorkCalendar } from '../calendar/calendar';
import type { Activity } from './activity';
import { groupedBy } from './grouped-by';
import { remembered } from './remembered';
import type { Schedule, WbsNode } from './schedule';

/**
 * Finds records in lists that change with every key press. Edits leave most records where they were, so the
 * places found once are tried first, and the list is only gone through when one does not fit any more.
 */
function finder<Item extends object>(keyOf: (item: Item) => string) {
  let places = new Map<string, number>();
  /** The list that the places were last read from. It must not outlive its project for this. */
  let searched: WeakRef<readonly Item[]> | null = null;
  return (list: readonly Item[], key: string): Item | undefined => {
    const place = places.get(key);
    if (place !== undefined && place < list.length && keyOf(list[place]) === key) return list[place];
    if (searched?.deref() === list) return undefined;
    places = new Map(list.map((item, index) => [keyOf(item), index]));
    searched = new WeakRef(list);
    const found = places.get(key);
    return found === undefined ? undefined : list[found];
  };
}

/** One activity by its internal id. */
export const findActivity = finder<Activity>((activity) => activity.id);

/** One activity by the Activity ID that planners see. */
export const findActivityByCode = finder<Activity>((activity) => activity.code);

export const calendarsById = remembered(
  (calendars: readonly WorkCalendar[]) => new Map(calendars.map((c) => [c.id, c])),
);

const standard = standardCalendar();

/** The calendar of activities without one of their own. */
export function defaultCalendar(schedule: Schedule): WorkCalendar {
  const named = schedule.defaultCalendarId && calendarsById(schedule.calendars).get(schedule.defaultCalendarId);
  return named || schedule.calendars[0] || standard;
}

/** The calendar that an activity names, else the project's default. */
export function activityCalendar(schedule: Schedule, activity: Activity): WorkCalendar {
  const own = activity.calendarId && calendarsById(schedule.calendars).get(activity.calendarId);
  return own || defaultCalendar(schedule);
}

/** The hours that screens count as a day of a calendar. */
export function hoursPerDay(calendar: WorkCalendar): number {
  return calendar.hoursPerDay > 0 ? calendar.hoursPerDay : 8;
}

export function projectHoursPerDay(schedule: Schedule): number {
  return hoursPerDay(defaultCalendar(schedule));
}

/** Hours as days, rounded to some decimals; null stays null. */
export function hoursAsDays(hours: number | null | undefined, dayHours: number, decimals: number): number | null {
  if (hours == null) return null;
  const scale = 10 ** decimals;
  return Math.round((hours / dayHours) * scale) / scale + 0;
}

export interface WbsTree {
  byId: Map<string, WbsNode>;
  /** The parent of each node; null for top nodes, among them those whose parent is missing or that sit in a loop. */
  parentOf: Map<string, WbsNode | null>;
  /** Children by the id of their parent, top nodes under null; by sequence, then code. */
  childrenOf: Map<string | null, WbsNode[]>;
  /** Every node after its parent. */
  topDown: WbsNode[];
}

const byText = new Intl.Collator('en');

/** Compares two texts as lists of codes are sorted. */
export const compareText = byText.compare;

/** The WBS as a tree that is sound whatever the parent fields hold. */
export const wbsTree = remembered((wbs: readonly WbsNode[]): WbsTree => {
  const byId = new Map(wbs.map((node) => [node.id, node]));
  const parentOf = new Map<string, WbsNode | null>();
  for (const node of byId.values()) {
    if (parentOf.has(node.id)) continue;
    // Walk up to a node that is settled; when the walk meets itself, it has found a loop.
    const path = new Set<WbsNode>();
    let current: WbsNode | undefined = node;
    while (current && !parentOf.has(current.id) && !path.has(current)) {
      path.add(current);
      current = current.parentId === null ? undefined : byId.get(current.parentId);
    }
    let inLoop = false;
    for (const step of path) {
      if (step === current) inLoop = true;
      const parent = step.parentId === null ? undefined : byId.get(step.parentId);
      parentOf.set(step.id, inLoop || parent === undefined ? null : parent);
    }
  }

  const childrenOf = groupedBy([...byId.values()], (node) => parentOf.get(node.id)?.id ?? null);
  for (const siblings of childrenOf.values()) {
    siblings.sort((a, b) => a.seq - b.seq || compareText(a.code, b.code));
  }
  const topDown: WbsNode[] = [...(childrenOf.get(null) ?? [])];
  for (const node of topDown) for (const child of childrenOf.get(node.id) ?? []) topDown.push(child);
  return { byId, parentOf, childrenOf, topDown };
});
