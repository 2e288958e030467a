import type { Activity } from '../../core/schedule/activity';
import type { Schedule } from '../../core/schedule/schedule';

/** Activities of one schedule by the ids of those in another that are the same work. */
export type Counterparts = ReadonlyMap<string, Activity>;

/**
 * The Activity IDs of a file from Microsoft Project are its row numbers, which move when a task is inserted. What
 * stays with a task there is its unique id.
 */
export function goByUid(one: Partial<Schedule>, other: Schedule): boolean {
  return one.sourceFormat === 'mspdi' && other.sourceFormat === 'mspdi';
}

/** For each activity of a schedule the same one in another issue of it: by Activity ID, and of several the last. */
export function counterparts(from: Schedule, to: Schedule): Counterparts {
  // Held against a project of another source, such a row number means a task only if both have its name.
  const goesByName = !goByUid(from, to) && (from.sourceFormat === 'mspdi' || to.sourceFormat === 'mspdi');
  const uidOf = goByUid(from, to) ? (activity: Activity) => activity.mspUid : () => undefined;
  const byUid = new Map(to.activities.map((activity) => [uidOf(activity), activity]));
  byUid.delete(undefined);
  const paired = new Set(from.activities.map((activity) => byUid.get(uidOf(activity))));
  const byCode = new Map(to.activities.filter((one) => !paired.has(one)).map((one) => [one.code, one]));

  const found = new Map<string, Activity>();
  for (const activity of from.activities) {
    const uid = uidOf(activity);
    const namesake = byCode.get(activity.code);
    const areOtherTasks =
      namesake && (goesByName ? namesake.name !== activity.name : uid !== undefined && uidOf(namesake) !== undefined);
    const counterpart = byUid.get(uid) ?? (areOtherTasks ? undefined : namesake);
    if (counterpart) found.set(activity.id, counterpart);
  }
  return found;
}

/** Records that hang on activities, such as 4D links, moved to those of a newer issue; and those left without one. */
export function remapLinksByCode<Link extends { activityId: string }>(
  open: Schedule,
  imported: Schedule,
  links: readonly Link[],
): { links: Link[]; dropped: Link[] } {
  const successors = counterparts(open, imported);
  return {
    links: links.flatMap((link) => {
      const activity = successors.get(link.activityId);
      return activity ? { ...link, activityId: activity.id } : [];
    }),
    dropped: links.filter(({ activityId }) => !successors.has(activityId)),
  };
}
