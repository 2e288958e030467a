import { groupedBy } from '../../basics/grouping';
import { latest } from '../../basics/time';
import { ownCode } from '../merged-projects/members';
import type { Activity } from '../schedule/activity';
import { assignedBaseline } from '../schedule/assigned-baseline';
import { type AgreedActivity, agreedActivities, agreementOn, countAgreed } from '../schedule/baselines';
import { byId } from '../schedule/lookups';
import { memberId } from '../schedule/member-ids';
import type { Agreement, Schedule, StoredBaseline } from '../schedule/schedule';
import { freeBaselineName } from './baselines';

/**
 * The baselines of several projects as those of a single one with these activities. What has one name in several projects is one
 * from then on: its "Baseline 1" is that of each of them.
 */
export function* joinedBaselinesInSteps(schedule: Schedule, activities: Activity[]) {
  const { projects = [], baselines: joint = [], compareBaselines } = schedule;
  const present = byId(activities);
  // What is gone goes by the Activity ID that it had in its own project.
  const agreement = (agreed: readonly AgreedActivity[]) =>
    agreementOn(agreed.map((one) => ({ ...one, code: present.get(one.id ?? '')?.code ?? one.code })));

  const own = projects.flatMap(({ key, rest }) => {
    // Two of one project stay two, as does what was stored of all while they were open together.
    const taken = new Set(joint.map(({ name }) => name));
    return (rest.baselines ?? []).map((baseline) => {
      const { id, name, createdAt, dataDate } = baseline;
      const agreed = agreedInWhole(key, baseline);
      const free = freeBaselineName(name, taken);
      taken.add(free);
      return { id: memberId(key, id), name: free, createdAt, dataDate, agreed };
    });
  });
  const baselines: StoredBaseline[] = [];
  const newIds = new Map<string, string>();
  const namesakes = groupedBy(own, ({ name }) => name);
  for (const [name, parts] of namesakes) {
    const [{ id }] = parts;
    for (const one of parts) newIds.set(one.id, id);
    const createdAt = parts
      .map((one) => one.createdAt)
      .toSorted()
      .at(-1)!;
    const dataDate = latest(parts.map((one) => one.dataDate));
    baselines.push({ id, name, createdAt, dataDate, ...agreement(parts.flatMap(({ agreed }) => agreed)) });
    yield baselines.length / namesakes.size;
  }
  for (const { dataDates: _own, ...baseline } of joint) {
    const agreed = agreedActivities(baseline).map((one) => ({ ...one, code: ownCode(one.code) }));
    baselines.push({ ...baseline, ...agreement(agreed) });
  }

  const idNow = (key: string, id: string | null | undefined) => id && (newIds.get(memberId(key, id)) ?? id);
  const [{ key, rest }] = projects;
  const { bl2, bl3 } = rest.compareBaselines ?? {};
  const compared = { bl2: idNow(key, bl2) ?? null, bl3: idNow(key, bl3) ?? null, ...compareBaselines };
  // What each of them was held against is one baseline too.
  const inForce = assignedBaseline(schedule);
  const stored = new Set(projects.map((one) => idNow(one.key, one.rest.baselineInfo?.baselineId)));
  const [baselineId] = stored.size === 1 ? stored : [];
  const left = projects.flatMap((one) => agreedInWhole(one.key, one.rest.baselineInfo?.leftOver));
  return {
    baselines,
    compareBaselines: compared.bl2 || compared.bl3 ? compared : null,
    baselineInfo: inForce
      ? {
          ...inForce,
          dataDate: latest(projects.map((one) => one.rest.baselineInfo?.dataDate ?? null)),
          ...countAgreed(activities),
          ...(baselineId && { baselineId }),
          ...(left.length > 0 && { leftOver: agreement(left) }),
        }
      : null,
  };
}

/** What a baseline of one of the projects says, under the ids that activities have in the whole. */
function agreedInWhole(key: string, agreement: Agreement | undefined): AgreedActivity[] {
  return agreedActivities(agreement).map((one) => ({ ...one, id: one.id && memberId(key, one.id) }));
}
