import { groupedBy } from '../../basics/grouping';
import type { Time } from '../../basics/time';

/** Prices and limits that hold from a date on. */
export interface RateEntry {
  from: Time;
  pricePerUnit: number;
  maxUnitsPerHour?: number;
  /** Prices per unit at the price levels 1 to 5. */
  prices?: number[];
}

export interface Resource {
  id: string;
  code: string;
  name: string;
  type: 'labor' | 'equipment' | 'material';
  /** "h" for labour and equipment, else the material's unit. */
  unit: string;
  pricePerUnit: number;
  prices?: number[];
  rates?: RateEntry[];
  /** Units the resource delivers per working hour; without any limit it takes no part in levelling. */
  maxUnitsPerHour?: number;
  /** Levelling leaves the resource alone, whatever its limit. */
  notLeveled?: true;
  shiftId?: string | null;
  calendarId?: string | null;
  codes?: Record<string, string>;
  roleIds?: string[];
  group?: string;
  email?: string;
  overtimeRate?: number;
  costPerUse?: number;
  /** Absent: the cost accrues in proportion to the work. */
  accrueAt?: 'start' | 'prorated' | 'end';
}

/** Tells the codes of some resources; in Microsoft Project these are initials, so of those who share one the name. */
export function resourceLabels(resources: readonly Resource[]): (resource: Pick<Resource, 'code' | 'name'>) => string {
  const namesakes = groupedBy(resources, ({ code }) => code);
  return ({ code, name }) => ((namesakes.get(code)?.length ?? 0) > 1 ? name : code);
}

export interface Role {
  id: string;
  code: string;
  name: string;
  pricePerUnit: number;
  prices?: number[];
  maxUnitsPerHour?: number;
  rates?: RateEntry[];
  responsibilities?: string;
}

export interface WorkShift {
  id: string;
  name: string;
  /** By start hour; each period runs to the next one's start, the last to midnight. */
  periods: ShiftPeriod[];
}

export interface ShiftPeriod {
  /** Identity in the source, where the rates of resources refer to it. */
  id?: string;
  start: number;
  maxUnits: number;
}

export interface AssignmentBucket {
  start: Time;
  finish: Time;
  qty: number;
}

/** A resource or a role at work on an activity. Quantities are units: hours for labour. */
export interface Assignment {
  id: string;
  activityId: string;
  /** Empty when only a role is assigned. */
  resourceId: string;
  roleId?: string | null;
  budgetQty: number;
  actualQty: number;
  remainingQty: number;
  /** How many of the remaining units are done in a working hour, where the source says so. */
  remainingPerHour?: number;
  /** The remaining duration of the activity that this pace came with: another one that is typed puts it out of force. */
  pacedDurationHours?: number;
  budgetCost: number;
  actualCost: number;
  remainingCost: number;
  curveId?: string | null;
  costAccountId?: string | null;
  /** Price level 2 to 5; absent is 1. */
  rateType?: number;
  /** Absent: the resource's price. */
  rateSource?: 'role' | 'override';
  priceOverride?: number;
  /** False: the assignment does not drive the activity's dates. */
  drivesDates?: boolean;
  /** Microsoft Project units: the share of each working hour. Absent: the quantity and the duration tell it. */
  units?: number;

  // Who sets and reads these, "The road of one record" in ARCHITECTURE.md tells.
  /** In their order. */
  workMarks?: readonly WorkMark[];
  doneBefore?: DoneBefore;
  takenOff?: true;
  openBudget?: { qty: number; cost: number };
  buckets?: AssignmentBucket[];
  /** Absent in plans of earlier builds. */
  bucketsFrom?: Time;
}

export interface DoneBefore {
  /** The working hours done on the activity: less than none where more was left than it was to take. */
  hours: number;
  /** The units done on the assignment, and what they have cost. */
  qty: number;
  cost: number;
}

export interface WorkMark {
  date: Time;
  qty: number;
  cost: number;
}

/** Whether an assignment is only kept for what was recorded on it. Whoever is given more to do is back. */
export function hasLeft({ takenOff, remainingQty, remainingCost }: Assignment): boolean {
  return takenOff === true && remainingQty === 0 && remainingCost === 0;
}

/** An assignment whose work is no longer planned by period. */
export function withoutBuckets(assignment: Assignment): Assignment {
  if (!assignment.buckets) return assignment;
  const { buckets, bucketsFrom, ...rest } = assignment;
  return rest;
}

export interface ResourceCurve {
  id: string;
  name: string;
  /** Usage at 0 %, 5 %, … 100 % of the activity's duration. */
  values: number[];
}
