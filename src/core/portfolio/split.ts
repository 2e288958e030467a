/*
 * Cuts a schedule merged from several projects back into one schedule per project. The owner of
 * each activity and register row is settled once for all members, then each member gets a Splitter
 * of its own. That one first maps merged ids to local ones and rewrites the references through
 * these maps. References to shared records run through `MemberRecords.translate`, which also notes
 * what has to be copied from other projects, so the shared lists can only be built last. Fields
 * that nothing here replaces come from the member's `rest`.
 */
import type { Activity, Relationship } from '../schedule/activity';
import { byId } from '../schedule/lookups';
import { sameJson } from '../schedule/same-items';
import type { ExternalRelationship, ProjectMember, RegisterRow, Schedule, StoredBaseline } from '../schedule/schedule';
import { activityMember, localId, memberKeyOf, memberRootId, wbsMember } from './members';
import { freeId, latestDataDate, type MemberSchedule, memberSourceCache, withRowIds } from './merge';
import { MemberRecords, withReferences } from './shared-records';

/** Takes projects that are open as one apart again, with everything that was changed meanwhile. */
export function splitProjects(schedule: Schedule): MemberSchedule[] {
  const { projects } = schedule;
  // With no members, the very same schedule object comes back in a list of one. Past this line
  // `projects[0]` exists, which `findOwners` and `settings` rely on.
  if (!projects?.length) return [{ dbId: null, version: null, schedule }];
  const owners = findOwners(schedule, projects);
  return projects.map((member) => ({
    dbId: member.dbId,
    version: member.version ?? null,
    schedule: new Splitter(schedule, projects, member, owners).split(),
  }));
}

/** The keys of the members that activities and rows of registers belong to. */
interface Owners {
  activities: ReadonlyMap<string, string>;
  ofRow: (row: RegisterRow) => string;
}

function findOwners(schedule: Schedule, projects: readonly ProjectMember[]): Owners {
  const keys = new Set(projects.map(({ key }) => key));
  const known = (key: string | null) => (key !== null && keys.has(key) ? key : null);
  const first = projects[0].key;
  // The key in the id counts only when `activityMember` names no open member. The first project
  // takes what is left, so no activity drops out of the split.
  const ownerOf = (activity: Activity) =>
    known(activityMember(schedule, activity)) ?? known(memberKeyOf(activity.id)) ?? first;
  const activities = new Map(schedule.activities.map((activity) => [activity.id, ownerOf(activity)]));
  const byCode = new Map(projects.map(({ code, key }) => [code, key]));
  // Tried in this order: the key in the row's own id, the owner of its activity, the code in its
  // Project value, the first project. A row without a key whose activity belongs to the second
  // project goes there, even if its Project value names the first.
  const ofRow = ({ id, activityId, values }: RegisterRow) =>
    known(memberKeyOf(id)) ?? activities.get(activityId ?? '') ?? byCode.get(values.Project ?? '') ?? first;
  return { activities, ofRow };
}

/** Takes one member out of the schedule that it is part of. */
class Splitter {
  private readonly merged: Schedule;
  private readonly projects: readonly ProjectMember[];
  private readonly member: ProjectMember;
  private readonly owners: Owners;
  private readonly records: MemberRecords;
  /**
   * Both maps lead from merged ids to local ones and hold this member's records only, so a missing
   * entry tells the methods below to skip a record or to cut a reference.
   */
  private readonly activityIds: ReadonlyMap<string, string>;
  private readonly wbsIds: ReadonlyMap<string, string>;

  constructor(merged: Schedule, projects: readonly ProjectMember[], member: ProjectMember, owners: Owners) {
    this.merged = merged;
    this.projects = projects;
    this.member = member;
    this.owners = owners;
    this.records = new MemberRecords(merged, projects, member);
    const { key } = member;
    // The root node stands for the project itself and is left out. Nodes right below it then find
    // no parent in `wbsIds` and get null, which makes them the top level again.
    const isOwnNode = (id: string) => id !== memberRootId(key) && wbsMember(merged, id) === key;
    this.activityIds = localIds(
      key,
      idsOf(merged.activities).filter((id) => owners.activities.get(id) === key),
    );
    this.wbsIds = localIds(key, idsOf(merged.wbs).filter(isOwnNode));
  }

  split(): Schedule {
    const { merged, member } = this;
    const { rest, code, name } = member;
    const root = byId(merged.wbs).get(memberRootId(member.key));
    // These fields are taken out so that `others` cannot bring them back: an OBS id that was
    // cleared on the root node would otherwise return from `rest`.
    const { sourceXer: _none, obsId: _obs, originalBudget: _budget, externalRelationships, ...others } = rest;
    const { obsId, originalBudget } = root ? withReferences('wbs', root, this.records.translate) : rest;
    const sourceXer = memberSourceCache.get(rest);
    // An empty code or name on the root falls back to the member's own. The optional fields are
    // spread in only when they have a value, so their keys are otherwise absent.
    const parts = {
      projectCode: root?.code || code,
      projectName: root?.name || name,
      ...(obsId && { obsId }),
      ...(originalBudget !== undefined && { originalBudget }),
      activities: this.activities(),
      wbs: this.wbs(),
      ...this.links(externalRelationships),
      assignments: this.assignments(),
      ...this.registers(),
      ...this.settings(),
      ...(sourceXer && { sourceXer }),
    };
    // Only now is it known which records of other projects this one needs.
    return { ...others, ...parts, ...this.records.lists() } as Schedule;
  }

  private activities(): Activity[] {
    return this.merged.activities.flatMap((activity) => {
      const id = this.activityIds.get(activity.id);
      if (id === undefined) return [];
      const { projectId, ...own } = withReferences('activities', activity, this.records.translate);
      // An activity that sits directly on the root node gets null here, as the root has no local
      // id.
      return [{ ...own, id, wbsId: this.wbsIds.get(activity.wbsId ?? '') ?? null }];
    });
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
  private links(setAside: readonly ExternalRelationship[] = []): Partial<Schedule> {
    const activities = byId(this.merged.activities);
    const external: ExternalRelationship[] = [];
    const used = new Set<string>();
    const relationships: Relationship[] = [];
    for (const link of this.merged.relationships) {
      // A link belongs to the project of its successor. One from project 1 to project 2 is
      // therefore skipped for project 1 and becomes external in project 2. Links whose predecessor
      // is gone are dropped.
      const successorId = this.activityIds.get(link.successorId);
      const predecessor = activities.get(link.predecessorId);
      if (successorId === undefined || !predecessor) continue;
      const predecessorId = this.activityIds.get(predecessor.id);
      if (predecessorId === undefined) {
        const { type, lagHours } = link;
        const predecessorProject = this.codeOf(this.owners.activities.get(predecessor.id));
        external.push({ predecessorProject, predecessorCode: predecessor.code, successorId, type, lagHours });
        continue;
      }
      // A link with this prefix is named after its two ends, so one from 5 to 9 asks for
      // "ext-5-9". A second link between the same activities asks for the same id, hence `freeId`
      // with the ids used so far.
      const wanted = link.id.startsWith('x~')
        ? `ext-${predecessorId}-${successorId}`
        : localId(this.member.key, link.id);
      relationships.push({ ...link, id: freeId(wanted, used), predecessorId, successorId });
    }
    // The relationships set aside name their successors by local ids, so they are checked against
    // the values of the map, not its keys. Those whose successor was deleted or moved away are
    // dropped.
    const kept = new Set(this.activityIds.values());
    external.push(...setAside.filter(({ successorId }) => kept.has(successorId)));
    return external.length === 0 ? { relationships } : { relationships, externalRelationships: external };
  }

  /** The Project ID of a member as it is now. */
  private codeOf(key: string | undefined): string {
    const member = this.projects.find((one) => one.key === key);
    // A code edited on the root node wins over the one that the member came with.
    return (key && byId(this.merged.wbs).get(memberRootId(key))?.code) || (member?.code ?? '');
  }

  private assignments(): Schedule['assignments'] {
    // This filter is what the `!` on the activity id below depends on.
    const own = this.merged.assignments.filter(({ activityId }) => this.activityIds.has(activityId));
    const ids = localIds(this.member.key, idsOf(own));
    return own.map((assignment) => ({
      ...withReferences('assignments', assignment, this.records.translate),
      id: ids.get(assignment.id)!,
      activityId: this.activityIds.get(assignment.activityId)!,
    }));
  }

  private registers(): Pick<Schedule, 'registers'> {
    const registers: [string, RegisterRow[]][] = [];
    // Ids that are not in the map stay as they are.
    const named = (ids: ReadonlyMap<string, string>) => (id: string) => ids.get(id) ?? id;
    for (const [kind, all] of Object.entries(this.merged.registers ?? {})) {
      const rows = all.filter((row) => this.owners.ofRow(row) === this.member.key);
      if (rows.length === 0) continue;
      const ids = localIds(this.member.key, idsOf(rows));
      const own = rows.map((row) => {
        // The Project value has done its work in `ofRow` and is not carried into the single
        // project.
        const { Project: _project, ...values } = row.values;
        return { ...withRowIds(row, named(ids), named(this.activityIds), named(this.wbsIds)), values };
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
    // A date equal to the latest one of the projects counts as untouched, and each keeps its own.
    // With data dates on day 3 and day 10, a merged date of day 10 changes nothing, while day 12
    // is set in both.
    if (merged.dataDate !== latestDataDate(projects)) settings.dataDate = merged.dataDate;
    if (merged.baselines) {
      settings.baselines = [...(rest.baselines ?? []), ...merged.baselines.map((baseline) => this.ownDates(baseline))];
    }
    if (merged.compareBaselines) settings.compareBaselines = merged.compareBaselines;
    if (merged.baselineInfo) settings.baselineInfo = merged.baselineInfo;
    // The first project's options are the yardstick for what was changed. Only the differing ones
    // are laid over each project's own, so its other options survive.
    const scheduling = changedOptions(projects[0].rest.scheduleOptions, merged.scheduleOptions);
    if (scheduling) settings.scheduleOptions = { ...rest.scheduleOptions, ...scheduling };
    if (merged.levelingOptions) {
      const { resourceIds } = merged.levelingOptions;
      // Translating may mark a resource of another project for copying, so this has to run before
      // `records.lists()`.
      const ownIds = resourceIds?.map((id) => this.records.translate('resources', id));
      settings.levelingOptions = { ...rest.levelingOptions, ...merged.levelingOptions, resourceIds: ownIds ?? null };
    }
    return settings;
  }

  private ownDates(baseline: StoredBaseline): StoredBaseline {
    const { key } = this.member;
    // Dates are picked by the key in the id, not by the present owner of the activity.
    const own = Object.entries(baseline.dates).filter(([id]) => memberKeyOf(id) === key);
    return { ...baseline, dates: Object.fromEntries(own.map(([id, dates]) => [localId(key, id), dates])) };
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
  // Own ids go first and so get their local form before others can claim it. For key "b", "b~7" is
  // served before "a~7", which would like to be "7" as well.
  for (const id of ids) if (isOwn(id)) local.set(id, freeId(localId(key, id), used));
  // Without a "~", `indexOf` gives -1 and the slice starts at 0, so the whole id is kept.
  for (const id of ids) if (!isOwn(id)) local.set(id, freeId(id.slice(id.indexOf('~') + 1), used));
  return local;
}

/** The options that are not as they were; none when all are. */
function changedOptions<Options extends object>(
  before: Options | undefined,
  after: Options | undefined,
): Partial<Options> | null {
  const changed = Object.entries(after ?? {}).filter(
    ([key, value]) => !sameJson(value, before?.[key as keyof Options]),
  );
  // Null rather than an empty object lets `settings` leave the project's options alone.
  return changed.length === 0 ? null : (Object.fromEntries(changed) as Partial<Options>);
}
