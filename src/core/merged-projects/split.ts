/*
 * Turns one schedule that holds several open projects back into one schedule for each of them. It
 * first settles, for all activities together, which project they belong to and which id and code
 * they have there, since a link may need this of an activity in another project. Then each project
 * is picked out of the merged lists in turn: ids lose their member keys, references to shared
 * records are translated, and options are laid over the project's own where they differ from the
 * opened ones. Translating also marks shared records as needed, so their lists are built after
 * everything else.
 */
import { groupedBy } from '../../basics/grouping';
import { freeId } from '../../basics/ids';
import { eachInSteps, resultOf, type Steps } from '../../basics/steps';
import { sameJson } from '../../basics/unchanged';
import type { Activity, Relationship } from '../schedule/activity';
import { idsOnArrival } from '../schedule/activity-ids';
import { agreedActivities, agreementOn } from '../schedule/baselines';
import { accountOf } from '../schedule/cost-accounts';
import { byId } from '../schedule/lookups';
import { joining, localId, memberKeyOf, memberRootId, rowOfLink } from '../schedule/member-ids';
import { defaultLevelingOptions, defaultScheduleOptions } from '../schedule/options';
import { activityMember, wbsMember } from '../schedule/own-project';
import type { ExternalRelationship, ProjectMember, RegisterRow, Schedule, StoredBaseline } from '../schedule/schedule';
import { codeInSource } from '../schedule/xer-source';
import { MemberRecords } from './member-records';
import { memberTables } from './member-sources';
import { memberCode, ownCode, rowMember } from './members';
import { type MemberSchedule, openedLevelingOptions, openedOptions, withRowIds } from './merge';
import { withReferences } from './shared-records';

/** Takes projects that are open as one apart again, with everything that was changed meanwhile. */
export function splitProjects(schedule: Schedule): MemberSchedule[] {
  return resultOf(splitProjectsInSteps(schedule));
}

/** The same in short steps, whose shares are those of one list after the other. */
export function* splitProjectsInSteps(schedule: Schedule): Steps<MemberSchedule[]> {
  const { projects } = schedule;
  // Without projects the schedule is a single one already, and the very same object comes back.
  if (!projects?.length) return [{ schedule }];
  const owners = findOwners(schedule, projects);
  const members: MemberSchedule[] = [];
  for (const member of projects) {
    // With four members, the shares here are 0, 0.25, 0.5 and 0.75. The steps within each member
    // are passed on by the `yield*` below.
    yield members.length / projects.length;
    const own = yield* new Splitter(schedule, projects, member, owners).split();
    members.push({ copies: member.copies, schedule: own });
  }
  return members;
}

/** What becomes of the activities when the members go their own ways. */
interface Owners {
  /** The keys of the members that they belong to. */
  activities: ReadonlyMap<string, string>;
  /** Their ids there, by the key of the member. */
  ids: ReadonlyMap<string, ReadonlyMap<string, string>>;
  /** The Activity IDs of those that have moved to another project, where their own may be taken. */
  codes: ReadonlyMap<string, string>;
}

function findOwners(schedule: Schedule, projects: readonly ProjectMember[]): Owners {
  const keys = new Set(projects.map(({ key }) => key));
  // Gives null for a key that none of the open projects has, so that callers can fall back on the
  // owner.
  const known = (key: string | null) => (key !== null && keys.has(key) ? key : null);
  const activities = new Map(schedule.activities.map((activity) => [activity.id, activityMember(schedule, activity)!]));
  // An activity has moved when its id carries the key of one open member but it belongs to
  // another, as "P2~7" does under P1. If P2 is not open, `known` gives null, the owner is compared
  // with itself, and the activity counts as not moved.
  const hasMoved = ({ id }: Activity) => (known(memberKeyOf(id)) ?? activities.get(id)) !== activities.get(id);
  const byOwner = groupedBy(schedule.activities, ({ id }) => activities.get(id)!);
  // Ids are worked out for each owner by itself, so two projects can both have an activity "7"
  // again.
  const ids = new Map(Array.from(byOwner, ([key, own]) => [key, localIds(key, idsOf(own))]));
  return { activities, ids, codes: idsOnArrival(schedule, hasMoved) };
}

/** Takes one member out of the schedule that it is part of. */
class Splitter {
  private readonly merged: Schedule;
  private readonly projects: readonly ProjectMember[];
  private readonly member: ProjectMember;
  private readonly owners: Owners;
  private readonly records: MemberRecords;
  private readonly activityIds: ReadonlyMap<string, string>;
  private readonly wbsIds: ReadonlyMap<string, string>;

  constructor(merged: Schedule, projects: readonly ProjectMember[], member: ProjectMember, owners: Owners) {
    this.merged = merged;
    this.projects = projects;
    this.member = member;
    this.owners = owners;
    this.records = new MemberRecords(merged, projects, member);
    const { key } = member;
    // The member's root node stands for the project itself and is no node of its own there. As it
    // gets no entry in `wbsIds`, nodes directly below it end up with the parent null.
    const isOwnNode = (id: string) => id !== memberRootId(key) && wbsMember(merged, id) === key;
    // A member without activities forms no group in `findOwners`, hence the empty map.
    this.activityIds = owners.ids.get(key) ?? new Map();
    this.wbsIds = localIds(key, idsOf(merged.wbs).filter(isOwnNode));
  }

  *split(): Steps<Schedule> {
    const { merged, member } = this;
    const { rest, code, name } = member;
    const root = byId(merged.wbs).get(memberRootId(member.key));
    // These fields are taken out so that old values cannot return through `others`. If the root
    // node exists, `obsId` and `originalBudget` come from it alone, even when they were cleared
    // there; the external links go to `links`, which may drop some.
    const { sourceXer: _none, obsId: _obs, originalBudget: _budget, externalRelationships, ...others } = rest;
    const { obsId, originalBudget } = root ? withReferences('wbs', root, this.records.translate) : rest;
    const activities = yield* this.activities();
    // An empty code or name on the root falls back to the one the member was opened with. The
    // parts are spread after `others`, so they win over what was kept from opening.
    const parts = {
      projectCode: root?.code || code,
      projectName: root?.name || name,
      ...(obsId && { obsId }),
      ...(originalBudget !== undefined && { originalBudget }),
      activities,
      wbs: this.wbs(),
      ...(yield* this.links(externalRelationships)),
      assignments: yield* this.assignments(),
      ...this.registers(),
      ...this.settings(),
      ...memberTables.get(rest),
    };
    // Only now is it known which records of other projects this one needs.
    return { ...others, ...parts, ...this.records.lists(activities) } as Schedule;
  }

  private *activities(): Steps<Activity[]> {
    const activities: Activity[] = [];
    // Having an entry in `activityIds` is what makes an activity this member's; the others are
    // passed over.
    yield* eachInSteps(this.merged.activities, (activity) => {
      const id = this.activityIds.get(activity.id);
      if (id === undefined) return;
      const { projectId, ...own } = withReferences('activities', activity, this.records.translate);
      const code = this.owners.codes.get(activity.id) ?? activity.code;
      // An activity directly under the member's root finds no entry in `wbsIds` and gets null.
      activities.push({ ...own, id, code, wbsId: this.wbsIds.get(activity.wbsId ?? '') ?? null });
    });
    return activities;
  }

  private wbs(): Schedule['wbs'] {
    return this.merged.wbs.flatMap((node) => {
      const id = this.wbsIds.get(node.id);
      if (id === undefined) return [];
      const parentId = this.wbsIds.get(node.parentId ?? '') ?? null;
      return [{ ...withReferences('wbs', node, this.records.translate), id, parentId }];
    });
  }

  /** Links from other projects name their predecessor, as it may not be open the next time. */
  private *links(setAside: readonly ExternalRelationship[] = []): Steps<Partial<Schedule>> {
    const activities = byId(this.merged.activities);
    const external: ExternalRelationship[] = [];
    const used = new Set<string>();
    const relationships: Relationship[] = [];
    // A link goes with its successor. If that is in another project, or the predecessor no longer
    // exists, it is skipped here. If only the predecessor is elsewhere, it becomes an external
    // link; if both ends are here, an ordinary one.
    yield* eachInSteps(this.merged.relationships, (link) => {
      const successorId = this.activityIds.get(link.successorId);
      const predecessor = activities.get(link.predecessorId);
      if (successorId === undefined || !predecessor) return;
      const predecessorId = this.activityIds.get(predecessor.id);
      if (predecessorId === undefined) {
        // The link's merged id and its predecessor's id mean nothing once the projects are apart,
        // so they give way to the row id, if there is one, and to what `nameOf` tells of the
        // predecessor.
        const { id: _id, predecessorId: _open, ...own } = link;
        const id = rowOfLink(this.member.key, link);
        external.push({ ...(id && { id }), ...own, ...this.nameOf(predecessor), successorId });
        return;
      }
      // A link that joined two projects can have both ends in one by now, after an activity has
      // moved. It then needs an ordinary id, built from its two ends.
      const wasExternal = link.id.startsWith(joining);
      const id = wasExternal ? freeId(`ext-${predecessorId}-${successorId}`, used) : link.id;
      relationships.push({ ...link, id, predecessorId, successorId });
    });
    const ids = localIds(this.member.key, idsOf(relationships));
    // The links are copies made in the loop above, so giving them new ids leaves the merged
    // schedule as it was.
    for (const link of relationships) link.id = ids.get(link.id)!;
    // Links that were set aside know their successor by its id within the project, so they are
    // matched against the values of the map, not its keys. Those whose successor is gone are
    // dropped.
    const kept = new Set(this.activityIds.values());
    external.push(...setAside.filter(({ successorId }) => kept.has(successorId)));
    return external.length === 0 ? { relationships } : { relationships, externalRelationships: external };
  }

  /** How links know an activity of another member. */
  private nameOf({ id, code }: Activity) {
    const { activities, ids, codes } = this.owners;
    const member = this.projects.find(({ key }) => key === activities.get(id))!;
    const { key, rest, copies } = member;
    const predecessorCode = codes.get(id) ?? code;
    const named = { predecessorProject: memberCode(this.merged, key), predecessorCode };
    // Without a copy there is no `projectId` to give, so project and code alone must name the
    // predecessor.
    if (copies.length === 0) return named;
    const activityId = ids.get(key)!.get(id)!;
    const codeInFile = codeInSource({ ...rest, ...memberTables.get(rest) }, activityId);
    // The other code is worth keeping only where it differs from the present one.
    const isCalledOtherwise = codeInFile !== undefined && codeInFile !== predecessorCode;
    return {
      ...named,
      predecessor: { projectId: copies[0].id, activityId, ...(isCalledOtherwise && { codeInFile }) },
    };
  }

  private *assignments(): Steps<Schedule['assignments']> {
    // Filtering first means that each assignment left has an activity in `activityIds`, which the
    // assertion below relies on.
    const own = this.merged.assignments.filter(({ activityId }) => this.activityIds.has(activityId));
    const ids = localIds(this.member.key, idsOf(own));
    const assignments: Schedule['assignments'] = [];
    yield* eachInSteps(own, (assignment) => {
      assignments.push({
        ...withReferences('assignments', assignment, this.records.translate),
        id: ids.get(assignment.id)!,
        activityId: this.activityIds.get(assignment.activityId)!,
      });
    });
    return assignments;
  }

  private registers(): Pick<Schedule, 'registers'> {
    const registers: [string, RegisterRow[]][] = [];
    const activityId = (id: string) => this.activityIds.get(id);
    const wbsId = (id: string) => this.wbsIds.get(id);
    for (const [kind, all] of Object.entries(this.merged.registers ?? {})) {
      // A kind of which this member has no rows is left out altogether, rather than kept as an
      // empty list.
      const rows = all.filter((row) => rowMember(this.merged, row) === this.member.key);
      if (rows.length === 0) continue;
      const ids = localIds(this.member.key, idsOf(rows));
      const own = rows.map((row) => {
        // Which project a row belongs to goes without saying once they are apart. The shortened
        // values are spread last below, or `Project` would come back with the row.
        const { Project: _project, ...values } = row.values;
        const referring = withReferences('registers', row, this.records.translate);
        // An account that was only typed is needed here too.
        const account = accountOf(this.merged, row);
        // The result is not used: the call is made so that the account is among the records that
        // `lists` hands over at the end.
        if (account) this.records.translate('costAccounts', account.id);
        return { ...withRowIds(referring, ids.get(row.id)!, activityId, wbsId), values };
      });
      registers.push([kind, own]);
    }
    return registers.length === 0 ? {} : { registers: Object.fromEntries(registers) };
  }

  /** What was set for all projects together reaches each of them. */
  private settings(): Partial<Schedule> {
    const { merged, projects, member } = this;
    const { rest } = member;
    const settings: Partial<Schedule> = {};
    const baselines = merged.baselines?.flatMap((baseline) => this.ownPart(baseline) ?? []) ?? [];
    if (baselines.length > 0) settings.baselines = [...(rest.baselines ?? []), ...baselines];
    // A choice is passed on if it is empty or names a baseline that has a part for this member.
    // Other choices are left out, so what the project had chosen before stays.
    const compared = Object.entries(merged.compareBaselines ?? {}).filter(
      ([, chosen]) => !chosen || baselines.some(({ id }) => id === chosen),
    );
    if (compared.length > 0) {
      settings.compareBaselines = { ...rest.compareBaselines, ...Object.fromEntries(compared) };
    }
    // Defaults stand under both sides, so an option that is absent on one side and has its default
    // value on the other is no change.
    const scheduling = changedOptions(
      { ...defaultScheduleOptions, ...openedOptions(projects) },
      { ...defaultScheduleOptions, ...merged.scheduleOptions },
    );
    // The end activity has its merged id here. If it belongs to another project, the whole
    // `floatPaths` change is dropped and the member's own setting shows through. The object is
    // replaced, not written to, because it is still the one in the merged options.
    if (scheduling?.floatPaths?.endActivityId) {
      const endActivityId = this.activityIds.get(scheduling.floatPaths.endActivityId);
      if (endActivityId) scheduling.floatPaths = { ...scheduling.floatPaths, endActivityId };
      else delete scheduling.floatPaths;
    }
    if (scheduling) settings.scheduleOptions = { ...rest.scheduleOptions, ...scheduling };
    // A session of an earlier build may be without any, though its projects have some.
    const leveling =
      merged.levelingOptions &&
      changedOptions(
        { ...defaultLevelingOptions, ...openedLevelingOptions(projects, merged.resources) },
        { ...defaultLevelingOptions, ...merged.levelingOptions },
      );
    // The filter comes before translating, since it looks up merged ids, and since translating a
    // resource would mark it as needed.
    if (leveling?.resourceIds) {
      leveling.resourceIds = leveling.resourceIds
        .filter((id) => this.records.has('resources', id))
        .map((id) => this.records.translate('resources', id));
    }
    if (leveling) settings.levelingOptions = { ...rest.levelingOptions, ...leveling };
    return settings;
  }

  /** What a joint baseline says of the activities that are or were in this project; null if it was taken of others alone. */
  private ownPart({ dataDates, ...baseline }: StoredBaseline): StoredBaseline | null {
    const { key } = this.member;
    // With a date for each project, a missing key means that this one took no part in the
    // baseline. Without such dates, the single `dataDate` holds for it.
    if (dataDates && !Object.hasOwn(dataDates, key)) return null;
    const dataDate = dataDates ? dataDates[key] : baseline.dataDate;
    const own = agreedActivities(baseline).flatMap((one) => {
      const id = this.activityIds.get(one.id ?? '');
      // An activity that has since been deleted is in no member's map, so the key in its code
      // decides. One that still exists goes only to its present owner, even if its code in the
      // baseline has this member's key.
      const isOwn = id !== undefined || (memberKeyOf(one.code) === key && !this.owners.activities.has(one.id ?? ''));
      return isOwn ? [{ ...one, id: id ?? (one.id && localId(key, one.id)), code: ownCode(one.code) }] : [];
    });
    return { ...baseline, dataDate, ...agreementOn(own) };
  }
}

function idsOf(records: readonly { id: string }[]): string[] {
  return records.map(({ id }) => id);
}

/** The ids that records have in their own project. What came from elsewhere makes way for those that were there. */
function localIds(key: string, ids: readonly string[]): Map<string, string> {
  const isOwn = (id: string) => memberKeyOf(id) === key;
  const used = new Set<string>();
  const local = new Map<string, string>();
  // The member's own ids are given out first, so with "P1~7" and "P2~7" in P1 the former gets "7"
  // and the latter has to take another. Both passes share `used` for this.
  for (const id of ids) if (isOwn(id)) local.set(id, freeId(localId(key, id), used));
  // Cuts off the other member's key. An id without "~" stays whole, as `indexOf` gives -1 and the
  // slice starts at 0.
  for (const id of ids) if (!isOwn(id)) local.set(id, freeId(id.slice(id.indexOf('~') + 1), used));
  return local;
}

/** The options that are not as they were; none when all are. */
function changedOptions<Options extends object>(before: Options, after: Options): Partial<Options> | null {
  const changed = Object.entries(after).filter(([key, value]) => !sameJson(value, before[key as keyof Options]));
  // Null instead of an empty object lets `settings` leave the member's own options untouched.
  return changed.length === 0 ? null : (Object.fromEntries(changed) as Partial<Options>);
}
