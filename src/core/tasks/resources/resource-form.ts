/*
 * Turns a resource into the texts of its dialog and writes the edited texts back. resourceFormOf
 * makes the form, formOfKind adjusts it when another kind is chosen, and applyResourceForm
 * compares the opened form with the edited one. Only fields that differ reach their writer, so
 * values that the form rounds or fills in by default do not overwrite what the resource holds.
 */
import { changedFields, withFields, withSettings } from '../../../basics/unchanged';
import { withPriceLevel } from '../../cost/rates';
import { withMaxUnits } from '../../edits/dated-rates';
import { unitOfType } from '../../edits/resources';
import { withGroupedDigits } from '../../fields/display';
import type { Resource } from '../../schedule/resources';
import type { Schedule } from '../../schedule/schedule';
import { changeResource } from './change-resource';
import {
  isLeveledByMaxUnits,
  kindOf,
  maxUnitsPercent,
  parseMaxUnits,
  parseRateMoney,
  type ResourceKind,
  typesOfKinds,
} from './resource-texts';

/** A resource as its dialog shows it. Numbers are kept as they are typed. */
export interface ResourceForm {
  name: string;
  initials: string;
  email: string;
  group: string;
  kind: ResourceKind;
  /** Of work it is "h", and not shown. */
  unit: string;
  /** In percent. */
  maxUnits: string;
  /** What the form shows of others holds for levelling only once it is typed. */
  hasLimit: boolean;
  /** Empty for that of the project. */
  calendarId: string;
  standardRate: string;
  overtimeRate: string;
  costPerUse: string;
  accrueAt: NonNullable<Resource['accrueAt']>;
}

/**
 * Missing values get what the form displays for them: empty texts, a rate of 0, prorated. They
 * stay missing in the resource as long as their fields are not edited.
 */
export function resourceFormOf(resource: Resource): ResourceForm {
  return {
    name: resource.name,
    initials: resource.code,
    email: resource.email ?? '',
    group: resource.group ?? '',
    kind: kindOf(resource),
    unit: resource.unit,
    maxUnits: withGroupedDigits(String(maxUnitsPercent(resource))),
    hasLimit: isLeveledByMaxUnits(resource),
    calendarId: resource.calendarId ?? '',
    standardRate: withGroupedDigits(String(resource.pricePerUnit)),
    overtimeRate: withGroupedDigits(String(resource.overtimeRate ?? 0)),
    costPerUse: withGroupedDigits(String(resource.costPerUse ?? 0)),
    accrueAt: resource.accrueAt ?? 'prorated',
  };
}

/** What another kind makes of a form. */
export function formOfKind({ unit }: ResourceForm, kind: ResourceKind): Partial<ResourceForm> {
  // Returns only the two fields that depend on each other, to be spread over the form; all others
  // keep what was typed.
  return { kind, unit: unitOfType(typesOfKinds[kind], unit) };
}

/** The project with what was changed of a resource since its form opened. Throws a sentence for a number that is none. */
export function applyResourceForm(
  schedule: Schedule,
  id: string,
  opened: ResourceForm,
  edited: ResourceForm,
): Schedule {
  // Each writer gets the result of the one before, so several edits add up in one resource.
  // Without any edit, reduce returns the resource it was given.
  return changeResource(schedule, id, (resource) =>
    changedFields(opened, edited).reduce((changed, field) => writers[field](changed, edited, schedule), resource),
  );
}

type Writer = (resource: Resource, form: ResourceForm, schedule: Schedule) => Resource;

/**
 * Serves two fields: setting hasLimit while the number stays at "100" must still store a limit of
 * 1.
 */
const writeLimit: Writer = (resource, { maxUnits }) =>
  withMaxUnits(resource, needed(parseMaxUnits(maxUnits), maxUnits));

/**
 * The Record type makes the compiler ask for a writer whenever the form gains a field.
 */
const writers: Record<keyof ResourceForm, Writer> = {
  name: (resource, { name }) => withFields(resource, { name }),
  initials: (resource, { initials }) => withFields(resource, { code: initials }),
  email: (resource, { email }) => withSettings(resource, { email: email || undefined }),
  group: (resource, { group }) => withSettings(resource, { group: group || undefined }),
  // Sets the type alone, as the unit is a form field with its own writer. Equipment opens as Work
  // and would become labor here, so this must run only when the kind was changed.
  kind: (resource, { kind }) => withFields(resource, { type: typesOfKinds[kind] }),
  unit: (resource, { unit }) => withFields(resource, { unit }),
  maxUnits: writeLimit,
  hasLimit: writeLimit,
  // The form has an empty text for the calendar of the project, the resource has null.
  calendarId: (resource, { calendarId }) => withFields(resource, { calendarId: calendarId || null }),
  standardRate: (resource, { standardRate }, schedule) =>
    withPriceLevel(resource, 0, needed(parseRateMoney(standardRate, schedule), standardRate)),
  overtimeRate: (resource, { overtimeRate }, schedule) =>
    withFields(resource, { overtimeRate: needed(parseRateMoney(overtimeRate, schedule), overtimeRate) }),
  costPerUse: (resource, { costPerUse }, schedule) =>
    withFields(resource, { costPerUse: needed(parseRateMoney(costPerUse, schedule), costPerUse) }),
  accrueAt: (resource, { accrueAt }) => withFields(resource, { accrueAt }),
};

/**
 * Lets 0 through, since only null stands for an unreadable text. The error leaves
 * applyResourceForm before it returns, so the caller gets no half-changed schedule.
 */
function needed(number: number | null, typed: string): number {
  if (number === null) throw new Error(`"${typed}" is not a number.`);
  return number;
}
