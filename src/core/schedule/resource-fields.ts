import { each } from '../../basics/grouping';
import type { FileTrait } from './activity-fields';
import type { Assignment, Resource } from './resources';

/** All fields of an assignment, with what files have no place for. Its hours and its money are always those of a newer file. */
export const assignmentFields = {
  ...each([], 'id', 'activityId', 'resourceId', 'budgetQty', 'actualQty', 'remainingQty'),
  ...each([], 'budgetCost', 'actualCost', 'remainingCost'),
  ...each(['derived', 'notInMspXml'], 'remainingPerHour', 'pacedDurationHours'),
  ...each(['derived', 'notInXer'], 'units'),
  ...each(['derived', 'notInXer', 'notInMspXml'], 'doneBefore'),
  ...each(['kept', 'notInMspXml'], 'roleId', 'curveId', 'costAccountId', 'drivesDates'),
  ...each(['notInMspXml'], 'rateType', 'rateSource', 'priceOverride'),
  ...each(['notInXer', 'notInMspXml'], 'buckets', 'bucketsFrom', 'takenOff', 'openBudget'),
} satisfies Record<keyof Assignment, readonly FileTrait[]>;

/** The same of a resource. */
export const resourceFields = {
  ...each([], 'id', 'code', 'name', 'type', 'unit', 'calendarId'),
  ...each(['kept'], 'pricePerUnit', 'maxUnitsPerHour'),
  ...each(['kept', 'notInMspXml'], 'codes', 'roleIds', 'prices', 'rates', 'notLeveled', 'shiftId'),
  ...each(['notInXer'], 'group', 'email', 'overtimeRate', 'costPerUse', 'accrueAt'),
} satisfies Record<keyof Resource, readonly FileTrait[]>;
