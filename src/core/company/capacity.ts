import { entryOf } from '../../basics/grouping';
import { remembered } from '../../basics/remembered';
import { compareText } from '../../basics/texts';
import { monthsBetween } from '../../basics/time';
import type { WorkCalendar } from '../calendar/calendar';
import { workHoursBetween } from '../calendar/work-time';
import { calendarPeriods, type Period } from '../cost/financial-periods';
import { usageByPeriod } from '../cost/usage';
import { activityCalendar, byId } from '../schedule/lookups';
import type { Resource, Role } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';

/** Whether work is held against each resource or against the roles that they have. */
export type CapacityMode = 'resource' | 'role';

export interface CapacityPlan {
  months: Period[];
  rows: CapacityRow[];
}

/** A resource or a role of several projects, with a figure for each month. */
export interface CapacityRow {
  key: string;
  label: string;
  /** The units that all projects ask for. */
  demand: number[];
  /** The units that there are. */
  capacity: number[];
  /** What each project asks for, by project code. */
  byProject: Map<string, number[]>;
}

/** All that has to be kept of a project to hold its demand against capacity, in either mode. */
export interface ProjectDemand {
  projectCode: string;
  months: readonly Period[];
  parties: readonly Party[];
}

/** A resource, or a role that nobody fills yet. */
interface Party {
  resource?: Coded;
  /** Of a resource, its first one. */
  role?: Coded | undefined;
  /** What is asked for in each month of the project; absent when nothing is. */
  units?: readonly number[] | undefined;
  /** Absent for a role. */
  supply?: Supply;
}

type Coded = Pick<Resource | Role, 'code' | 'name'>;

interface Supply {
  unitsPerHour: number;
  calendar: WorkCalendar;
}

/** What several projects ask of their resources or roles in each month, and what these can give. */
export function capacityByMonth(schedules: readonly Schedule[], mode: CapacityMode): CapacityPlan {
  return capacityOfProjects(schedules.map(projectDemand), mode);
}

/** What a project asks for in each month, and by what its resources' capacity is reckoned. */
export function projectDemand(schedule: Schedule): ProjectDemand {
  const { periods, rows } = usageByPeriod(schedule, { by: 'resource', step: 'month', measure: 'units' });
  const unitsOf = new Map(rows.filter(({ total }) => total > 0).map(({ id, values }) => [id, values]));
  const roles = byId(schedule.roles ?? []);
  const parties: Party[] = [];
  for (const resource of schedule.resources) {
    if (resource.type === 'material') continue;
    const { id, roleIds = [], maxUnitsPerHour = 1, calendarId = null } = resource;
    const role = roles.get(roleIds[0]);
    parties.push({
      resource: coded(resource),
      role: role && coded(role),
      units: unitsOf.get(id),
      supply: { unitsPerHour: maxUnitsPerHour, calendar: activityCalendar(schedule, { calendarId }) },
    });
  }
  for (const role of roles.values()) {
    const units = unitsOf.get(`role:${role.id}`);
    if (units) parties.push({ role: coded(role), units });
  }
  return { projectCode: schedule.projectCode, months: periods, parties };
}

/** The same as `capacityByMonth`, from what has been kept of each project. */
export function capacityOfProjects(projects: readonly ProjectDemand[], mode: CapacityMode): CapacityPlan {
  const months = monthsOfAll(projects);
  const groups = new Map<string, Group>();
  for (const { projectCode, months: own, parties } of projects) {
    const from = own.length > 0 ? monthsBetween(months[0].start, own[0].start) : 0;
    for (const { resource, role, units, supply } of parties) {
      const heading = headingOf(resource, role, mode);
      if (!heading) continue;
      const { parts, supplies } = entryOf(groups, heading.key, () => ({ ...heading, parts: [], supplies: new Map() }));
      if (units) parts.push({ projectCode, from, units });
      // Projects that share a resource each have a record of it, of which the first one counts.
      if (supply && resource) entryOf(supplies, codeOf(resource), () => supply);
    }
  }
  const hoursByMonth = remembered((calendar: WorkCalendar) =>
    months.map(({ start, end }) => workHoursBetween(calendar, start, end)),
  );
  const rows = [...groups.values()].filter(({ parts }) => parts.length > 0);
  rows.sort((a, b) => compareText(a.label, b.label));
  return { months, rows: rows.map((group) => rowOf(group, months.length, hoursByMonth)) };
}

/** Whether more is asked for in a month than there is. */
export function isOverCapacity({ demand, capacity }: CapacityRow, month: number): boolean {
  return demand[month] > capacity[month] + tolerance;
}

/** Sums of fractions are never quite alike. */
const tolerance = 0.000001;

function monthsOfAll(projects: readonly ProjectDemand[]): Period[] {
  let from = Number.POSITIVE_INFINITY;
  let to = Number.NEGATIVE_INFINITY;
  for (const { months } of projects) {
    from = Math.min(from, months.at(0)?.start ?? from);
    to = Math.max(to, months.at(-1)?.end ?? to);
  }
  return from < to ? calendarPeriods('month', from, to) : [];
}

/** Without all else that a record holds, which would stay in memory. */
function coded({ code, name }: Coded): Coded {
  return { code, name };
}

type Heading = Pick<CapacityRow, 'key' | 'label'>;

/** What belongs to one row. */
interface Group extends Heading {
  parts: Part[];
  /** By resource code. */
  supplies: Map<string, Supply>;
}

/** What a project asks for, from one of the months on. */
interface Part {
  projectCode: string;
  from: number;
  units: readonly number[];
}

/** The row that a resource or an open role belongs to; a role that nobody fills has none among the resources. */
function headingOf(resource: Coded | undefined, role: Coded | undefined, mode: CapacityMode): Heading | undefined {
  if (mode === 'resource') return resource && { key: `res:${codeOf(resource)}`, label: labelOf(resource) };
  return role ? { key: `role:${codeOf(role)}`, label: labelOf(role) } : { key: 'role:(none)', label: '(no role)' };
}

/** Records without a code are told apart by their names. */
function codeOf({ code, name }: Coded): string {
  return code || name;
}

function labelOf({ code, name }: Coded): string {
  return code && name ? `${code} – ${name}` : code || name;
}

function rowOf(
  { key, label, parts, supplies }: Group,
  monthCount: number,
  hoursByMonth: (calendar: WorkCalendar) => readonly number[],
): CapacityRow {
  const noUnits = () => Array<number>(monthCount).fill(0);
  const demand = noUnits();
  for (const part of parts) addPart(demand, part);
  const capacity = noUnits();
  for (const { unitsPerHour, calendar } of supplies.values()) {
    hoursByMonth(calendar).forEach((hours, month) => {
      capacity[month] += unitsPerHour * hours;
    });
  }
  let byProject: Map<string, number[]> | undefined;
  return {
    key,
    label,
    demand,
    capacity,
    // Hundreds of projects may share hundreds of resources, of which a few are looked at.
    get byProject() {
      if (!byProject) {
        byProject = new Map();
        for (const part of parts) addPart(entryOf(byProject, part.projectCode, noUnits), part);
      }
      return byProject;
    },
  };
}

function addPart(sums: number[], { from, units }: Part): void {
  for (let place = 0; place < units.length; place++) sums[from + place] += units[place];
}
