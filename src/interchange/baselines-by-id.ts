import { activityKey } from '../core/merged-projects/members';
import { localId } from '../core/schedule/member-ids';
import { memberActivities } from '../core/schedule/own-project';
import type { Schedule, StoredBaseline } from '../core/schedule/schedule';

/** Baselines as they were stored before they knew their activities by more than the Activity ID. */
type Earlier = Omit<StoredBaseline, 'ids'> & Partial<StoredBaseline>;

/** A stored project whose baselines find their activities under whatever Activity IDs these get from now on. */
export function withBaselinesById(schedule: Schedule): Schedule {
  const { activities, projects } = schedule;
  const whole = withIds(schedule, () => activities.map((activity) => [activity.id, activityKey(schedule, activity)]));
  if (!projects) return whole;
  const codesIn = (key: string) =>
    memberActivities(schedule, key).map(({ id, code }): OwnCode => [localId(key, id), code]);
  const members = projects.map((member) => ({ ...member, rest: withIds(member.rest, () => codesIn(member.key)) }));
  return { ...whole, projects: members };
}

type OwnCode = readonly [id: string, code: string];

function withIds<Project extends Partial<Schedule>>(project: Project, codes: () => readonly OwnCode[]): Project {
  const { baselines, baselineInfo } = project;
  if (!baselines?.some(({ ids }: Earlier) => !ids)) return project;
  const present = codes();
  // A joint one of several projects stands behind those of their own.
  const inForce = baselines.findLast(
    ({ name, dataDate }) => name === baselineInfo?.name && dataDate === baselineInfo.dataDate,
  );
  return {
    ...project,
    baselines: baselines.map((baseline: Earlier) => {
      const known = present.filter(([, code]) => Object.hasOwn(baseline.dates, code));
      return { ...baseline, ids: baseline.ids ?? Object.fromEntries(known) };
    }),
    ...(baselineInfo && inForce && { baselineInfo: { baselineId: inForce.id, ...baselineInfo } }),
  };
}
