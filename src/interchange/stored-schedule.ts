import { activityTypeChoices, relationshipTypes } from '../core/schedule/activity';
import type { Schedule } from '../core/schedule/schedule';

type Stored = Record<string, unknown>;
type Check = (value: unknown) => boolean;

const isText: Check = (value) => typeof value === 'string';
const isNumber: Check = (value) => typeof value === 'number';
const isNumberOrNone: Check = (value) => value == null || typeof value === 'number';
const isTextOrNone: Check = (value) => value == null || typeof value === 'string';
const isRecord: Check = (value) => typeof value === 'object' && value !== null && !Array.isArray(value);
const isRecordOrNone: Check = (value) => value == null || isRecord(value);
const isList: Check = (value) => Array.isArray(value);
const isOneOf =
  (values: readonly string[]): Check =>
  (value) =>
    values.includes(value as string);

/** What every record of the lists that all screens read has to hold. */
const requiredFields: Record<string, Record<string, Check>> = {
  activities: {
    id: isText,
    code: isText,
    name: isText,
    wbsId: isTextOrNone,
    calendarId: isTextOrNone,
    type: isOneOf(activityTypeChoices.map(([type]) => type)),
    status: isOneOf(['not-started', 'in-progress', 'complete']),
    percentComplete: isNumber,
    start: isNumberOrNone,
    finish: isNumberOrNone,
    baselineStart: isNumberOrNone,
    baselineFinish: isNumberOrNone,
    actualStart: isNumberOrNone,
    actualFinish: isNumberOrNone,
    originalDurationHours: isNumberOrNone,
    remainingDurationHours: isNumberOrNone,
    totalFloatHours: isNumberOrNone,
    constraint: isRecordOrNone,
    codes: isRecord,
  },
  relationships: {
    id: isText,
    predecessorId: isText,
    successorId: isText,
    type: isOneOf(relationshipTypes),
    lagHours: isNumber,
  },
  wbs: { id: isText, parentId: isTextOrNone, code: isText, name: isText, seq: isNumber },
  calendars: { id: isText, name: isText, week: isList, holidays: isList, hoursPerDay: isNumber },
  resources: { id: isText, code: isText, name: isText },
  assignments: { id: isText, activityId: isText, resourceId: isText },
};

/**
 * A schedule from outside, ready to be opened: lists that it lacks are empty. Throws when it is no schedule, so that
 * no screen meets half of one.
 */
export function openStoredSchedule(stored: unknown): Schedule {
  if (!isRecord(stored)) throw new Error('The file holds no schedule.');
  const present = Object.entries(stored as Stored).filter(([, value]) => value != null);
  const schedule: Stored = {
    projectId: '',
    projectCode: '',
    projectName: '',
    dataDate: null,
    defaultCalendarId: null,
    ...Object.fromEntries(Object.keys(requiredFields).map((list) => [list, []])),
    ...Object.fromEntries(present),
  };
  const isSound = isText(schedule.projectCode) && isText(schedule.projectName) && isNumberOrNone(schedule.dataDate);
  if (!isSound) throw new Error('The schedule in the file is damaged.');
  for (const [list, fields] of Object.entries(requiredFields)) checkRecords(list, schedule[list], fields);
  return schedule as unknown as Schedule;
}

function checkRecords(list: string, records: unknown, fields: Record<string, Check>): void {
  if (!Array.isArray(records)) throw new Error(`The schedule in the file is damaged: ${list} is no list.`);
  const checks = Object.entries(fields);
  for (const [index, record] of records.entries()) {
    const wrong = isRecord(record) ? checks.find(([field, check]) => !check(record[field]))?.[0] : 'record';
    if (wrong === undefined) continue;
    throw new Error(`The schedule in the file is damaged: entry ${index + 1} of ${list} has no proper ${wrong}.`);
  }
}
