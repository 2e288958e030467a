import { entryOf, groupedBy } from '../../basics/grouping';
import { sum } from '../../basics/numbers';
import { rememberedLast } from '../../basics/remembered';
import { codeAndName, compareNatural } from '../../basics/texts';
import { monthsBetween, type Time } from '../../basics/time';
import { calendarPeriods, type Period } from '../cost/financial-periods';
import { largestLimit, type Supply, supplyOf } from '../cost/rates';
import { type MonthlyUnits, unitsByMonth } from '../cost/usage';
import { byId } from '../schedule/lookups';
import { type Resource, type Role, resourceLabels } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';

/** Whether work is held against each resource or against the roles that they have. */
export type CapacityMode = 'resource' | 'role';

export interface CapacityPlan {
  months: readonly Period[];
  rows: CapacityRow[];
}

/**
 * The figure of each month, by its place in the plan. One date that is centuries away makes thousands of months, of which a
 * few are looked at.
 */
type ByMonth = (month: number) => number;

/** A resource or a role of several projects. */
export interface CapacityRow {
  key: string;
  label: string;
  /** The units that all projects ask for. */
  demand: ByMonth;
  /** The units that there are. */
  capacity: ByMonth;
  /** What each project asks for, by project code. */
  byProject: ReadonlyMap<string, ByMonth>;
  /** No figure is larger. */
  most: number;
}

/** All that has to be kept of a project to hold its demand against capacity, in either mode. */
interface ProjectDemand extends Extent {
  projectCode: string;
  parties: readonly Party[];
}

/** From the start of the first month to the end of the last. */
type Extent = Pick<MonthlyUnits, 'start' | 'end'>;

/** A resource, or a role that nobody fills yet. */
interface Party {
  resource?: Worker;
  /** Of a resource, its first one. */
  role?: Coded | undefined;
  /** What is asked for; absent when nothing is. */
  demand?: MonthlyUnits | undefined;
}

type Coded = Pick<Resource | Role, 'code' | 'name'>;

interface Worker extends Coded {
  /** Projects share the resource that is called so in each. */
  label: string;
  supply: Supply;
  mostPerHour: number;
}

/** What a project asks for in each month, and by what its resources' capacity is reckoned. */
export function projectDemand(schedule: Schedule): ProjectDemand {
  const demands = unitsByMonth(schedule);
  const roles = byId(schedule.roles ?? []);
  const labelInProject = resourceLabels(schedule.resources);
  const parties: Party[] = [];
  for (const resource of schedule.resources) {
    if (resource.type === 'material') continue;
    const { id, roleIds = [] } = resource;
    const role = roles.get(roleIds[0]);
    parties.push({
      resource: {
        ...coded(resource),
        label: labelInProject(resource) || codeOf(resource),
        supply: supplyOf(schedule, resource),
        mostPerHour: largestLimit(schedule, resource),
      },
      role: role && coded(role),
      demand: demands.get(id),
    });
  }
  for (const role of roles.values()) {
    const demand = demands.get(`role:${role.id}`);
    if (demand) parties.push({ role: coded(role), demand });
  }
  return { projectCode: schedule.projectCode, parties, ...extentOf(demands.values()) };
}

/** What several projects ask of their resources or roles in each month, and what these can give. */
export function capacityOfProjects(projects: readonly ProjectDemand[], mode: CapacityMode): CapacityPlan {
  const { start, end } = extentOf(projects);
  const months = start < end ? monthsOf(start, end) : [];
  const groups = new Map<string, Group>();
  const inOneRow = withSharedLabels(projects);
  for (const { projectCode, parties } of projects) {
    for (const { resource: own, role, demand } of parties) {
      const resource = own && inOneRow(own);
      const heading = headingOf(resource, role, mode);
      if (!heading) continue;
      const { parts, workers } = entryOf(groups, heading.key, () => ({ ...heading, parts: [], workers: new Map() }));
      if (demand) parts.push({ projectCode, from: monthsBetween(start, demand.start), units: demand.units });
      // Projects that share a resource each have a record of it, of which the first one counts.
      if (resource) entryOf(workers, resource.label, () => resource);
    }
  }
  const rows = [...groups.values()].flatMap((group) => rowOf(group, months) ?? []);
  return { months, rows: rows.sort((a, b) => compareNatural(a.label, b.label)) };
}

/** Whoever goes by the name in one project, as others there have the same code, does so in all that know both. */
function withSharedLabels(projects: readonly ProjectDemand[]): (worker: Worker) => Worker {
  const named = new Set<string>();
  for (const { parties } of projects) {
    for (const { resource } of parties)
      if (resource && resource.label !== resource.code) named.add(codeAndName(resource));
  }
  return (worker) => (named.has(codeAndName(worker)) ? { ...worker, label: worker.name || worker.label } : worker);
}

/** Whether more is asked for in a month than there is. */
export function isOverCapacity({ demand, capacity }: CapacityRow, month: number): boolean {
  return demand(month) > capacity(month) + tolerance;
}

/** Sums of fractions are never quite alike. */
const tolerance = 0.000001;

/** They mostly stay the same while one project after the other is read. */
const monthsOf = rememberedLast((start: Time, end: Time) => calendarPeriods('month', start, end));

function extentOf(parts: Iterable<Extent>): Extent {
  const extent = { start: Number.POSITIVE_INFINITY, end: Number.NEGATIVE_INFINITY };
  for (const { start, end } of parts) {
    extent.start = Math.min(extent.start, start);
    extent.end = Math.max(extent.end, end);
  }
  return extent;
}

/** Without all else that a record holds, which would stay in memory. */
function coded({ code, name }: Coded): Coded {
  return { code, name };
}

type Heading = Pick<CapacityRow, 'key' | 'label'>;

/** What belongs to one row. */
interface Group extends Heading {
  parts: Part[];
  /** By their labels. */
  workers: Map<string, Worker>;
}

/** Units from one of the months on. */
interface Run {
  from: number;
  units: readonly number[];
}

interface Part extends Run {
  projectCode: string;
}

/** The row that a resource or an open role belongs to; a role that nobody fills has none among the resources. */
function headingOf(resource: Worker | undefined, role: Coded | undefined, mode: CapacityMode): Heading | undefined {
  if (mode === 'resource') return resource && { key: `res:${resource.label}`, label: labelOf(resource) };
  return role ? { key: `role:${codeOf(role)}`, label: labelOf(role) } : { key: 'role:(none)', label: '(no role)' };
}

/** Records without a code are told apart by their names. */
function codeOf({ code, name }: Coded): string {
  return code || name;
}

function labelOf(record: Coded): string {
  return codeAndName(record) || '(no name)';
}

/** A row, if anything is asked for. */
function rowOf({ key, label, parts, workers }: Group, months: readonly Period[]): CapacityRow | undefined {
  const demand = sumOf(parts);
  const mostDemand = demand.units.reduce((most, units) => Math.max(most, units), 0);
  if (mostDemand === 0) return undefined;
  // Hundreds of projects may share hundreds of resources, of which a few are looked at.
  const byProject = rememberedLast(() => {
    const partsOf = groupedBy(parts, ({ projectCode }) => projectCode);
    return new Map([...partsOf].map(([code, own]) => [code, byMonth(sumOf(own))]));
  });
  return {
    key,
    label,
    demand: byMonth(demand),
    capacity: (month) => {
      const { start, end } = months[month];
      return sum([...workers.values()].map(({ supply }) => supply(start, end)));
    },
    get byProject() {
      return byProject();
    },
    most: Math.max(mostDemand, mostHours * sum([...workers.values()].map(({ mostPerHour }) => mostPerHour))),
  };
}

/** Of a month. */
const mostHours = 31 * 24;

function byMonth({ from, units }: Run): ByMonth {
  return (month) => units[month - from] ?? 0;
}

function sumOf(runs: readonly Run[]): Run {
  if (runs.length === 1) return runs[0];
  let from = Number.POSITIVE_INFINITY;
  let to = 0;
  for (const run of runs) {
    from = Math.min(from, run.from);
    to = Math.max(to, run.from + run.units.length);
  }
  const units = Array<number>(Math.max(0, to - from)).fill(0);
  for (const run of runs)
    run.units.forEach((own, place) => {
      units[run.from - from + place] += own;
    });
  return { from, units };
}
