import { each } from '../../basics/grouping';
import type { FileTrait } from './activity-fields';
import type { Assignment, Resource } from './resources';

/**
 * All fields of an assignment, with what becomes of them in files. Its hours are always those of a newer one; its costs go
 * along with them, and so are kept as what a unit costs.
 */
export const assignmentFields = {
  ...each([], 'id', 'activityId', 'budgetQty', 'actualQty', 'remainingQty'),
  ...each(['kept'], 'resourceId', 'budgetCost', 'actualCost', 'remainingCost'),
  ...each(['derived', 'notInMspXml'], 'remainingPerHour', 'pacedDurationHours'),
  ...each(['derived', 'notInXer'], 'units'),
  ...each(['derived', 'notInXer', 'notInMspXml'], 'doneBefore', 'workMarks'),
  ...each(['kept', 'notInMspXml'], 'roleId', 'curveId', 'costAccountId', 'drivesDates'),
  ...each(['kept', 'notInMspXml'], 'rateType', 'rateSource', 'priceOverride'),
  ...each(['notInXer', 'notInMspXml'], 'buckets', 'bucketsFrom', 'takenOff', 'openBudget'),
} satisfies Record<keyof Assignment, readonly FileTrait[]>;

/** The same of a resource. */
export const resourceFields = {
  ...each([], 'id', 'code', 'name', 'type', 'unit', 'calendarId'),
  ...each(['kept'], 'pricePerUnit', 'maxUnitsPerHour'),
  ...each(['kept', 'notInMspXml'], 'codes', 'roleIds', 'prices', 'rates', 'notLeveled', 'shiftId'),
  ...each(['notInXer'], 'group', 'email', 'overtimeRate', 'costPerUse', 'accrueAt'),
} satisfies Record<keyof Resource, readonly FileTrait[]>;
