/*
 * Describes the columns of the resource sheet as data. Each column has a function that writes one
 * field of a resource as text and, where the field can be changed, one that turns a typed or
 * chosen text into a resource. An edit stores nothing itself: it hands back the resource to keep,
 * or null to refuse the text. Both lists of columns are built once on load, and resourceColumnsOf
 * picks between them for a given schedule. Amounts and limits are written and parsed through the
 * helpers of resource-texts, so a text that is shown can be typed again.
 */
import { withFields, withSettings } from '../../../basics/unchanged';
import { withPriceLevel } from '../../cost/rates';
import { withMaxUnits } from '../../edits/dated-rates';
import { unitOfType } from '../../edits/resources';
import { formatNumber } from '../../fields/display';
import { hasSeveralRecords, projectsOfRecord } from '../../merged-projects/same-resource';
import { byId } from '../../schedule/lookups';
import type { Resource } from '../../schedule/resources';
import type { Schedule } from '../../schedule/schedule';
import { isMaterial } from '../texts/resource-names';
import {
  accrualNames,
  formatRateMoney,
  kindOf,
  maxUnitsPercent,
  parseMaxUnits,
  parseRateMoney,
  type ResourceKind,
  typesOfKinds,
} from './resource-texts';

/** A column of the resource sheet. */
export interface ResourceColumn {
  key: string;
  label: string;
  /** In pixels. */
  width: number;
  align?: 'right';
  /**
   * Has to give a text even where the resource lacks the field: a missing group becomes an empty
   * text, a missing cost per use an amount of 0.
   */
  text: (resource: Resource, schedule: Schedule) => string;
  /** The resource with a typed text; null when it cannot take that. Absent: the column is only shown. */
  edit?: (resource: Resource, typed: string, schedule: Schedule) => Resource | null;
  /** What there is to choose from, where nothing is typed. */
  options?: readonly string[];
}

export const resourceSheetColumns: readonly ResourceColumn[] = [
  {
    key: 'name',
    label: 'Resource Name',
    width: 200,
    text: ({ name }) => name,
    // A name of nothing but blanks is refused, so the edit cannot leave a resource nameless.
    edit: (resource, typed) => (typed.trim() ? withFields(resource, { name: typed.trim() }) : null),
  },
  {
    key: 'type',
    label: 'Type',
    width: 74,
    text: kindOf,
    edit: (resource, typed) => {
      // The typed text has to be one of the options below, or the lookup finds no type. The unit
      // is set in the same step because it depends on the type.
      const type = typesOfKinds[typed as ResourceKind];
      // The limit stays, in case the planner only slipped.
      return withFields(resource, { type, unit: unitOfType(type, resource.unit) });
    },
    options: Object.keys(typesOfKinds),
  },
  {
    key: 'label',
    label: 'Material Label',
    width: 90,
    text: (resource) => (isMaterial(resource) ? resource.unit : ''),
    // A material always keeps some label: blank input becomes "unit". Work is refused, since its
    // unit is not shown in this column.
    edit: (resource, typed) => (isMaterial(resource) ? withFields(resource, { unit: typed.trim() || 'unit' }) : null),
  },
  {
    key: 'initials',
    label: 'Initials',
    width: 80,
    text: ({ code }) => code,
    // The initials are stored in the field code, which the last column shows too.
    edit: (resource, typed) => (typed.trim() ? withFields(resource, { code: typed.trim() }) : null),
  },
  {
    key: 'group',
    label: 'Group',
    width: 100,
    text: ({ group = '' }) => group,
    // Unlike a name, a group may be cleared: blank input passes undefined instead of an empty
    // text.
    edit: (resource, typed) => withSettings(resource, { group: typed.trim() || undefined }),
  },
  {
    key: 'max',
    label: 'Max.',
    width: 76,
    align: 'right',
    text: (resource) => (isMaterial(resource) ? '' : `${formatNumber(maxUnitsPercent(resource))}%`),
    edit: (resource, typed) => {
      // Typed "150%" becomes 1.5 units per hour. The check below is against null and not
      // falsiness, because 0 is a limit that can be typed.
      const maxUnitsPerHour = isMaterial(resource) ? null : parseMaxUnits(typed);
      return maxUnitsPerHour === null ? null : withMaxUnits(resource, maxUnitsPerHour);
    },
  },
  {
    key: 'std',
    label: 'Std. Rate',
    width: 96,
    align: 'right',
    // The price of a material is per unit of its label, so only work gets "/hr". The parser strips
    // that ending again.
    text: (resource, schedule) =>
      formatRateMoney(resource.pricePerUnit, schedule) + (isMaterial(resource) ? '' : '/hr'),
    edit: takingMoney((resource, price) => withPriceLevel(resource, 0, price)),
  },
  {
    key: 'ovt',
    label: 'Ovt. Rate',
    width: 96,
    align: 'right',
    text: (resource, schedule) =>
      isMaterial(resource) ? '' : `${formatRateMoney(resource.overtimeRate, schedule)}/hr`,
    // What a material took here would not be shown.
    edit: takingMoney((resource, overtimeRate) =>
      isMaterial(resource) ? null : withFields(resource, { overtimeRate }),
    ),
  },
  {
    key: 'cpu',
    label: 'Cost/Use',
    width: 84,
    align: 'right',
    text: ({ costPerUse }, schedule) => formatRateMoney(costPerUse, schedule),
    edit: takingMoney((resource, costPerUse) => withFields(resource, { costPerUse })),
  },
  {
    key: 'accrue',
    label: 'Accrue At',
    width: 80,
    text: ({ accrueAt = 'prorated' }) => accrualNames[accrueAt],
    edit: (resource, typed) => {
      // Looks the accrual up by its displayed name, the reverse of the text above. A text that
      // matches none gives prorated, which is also what a missing value is shown as.
      const accrueAt = accruals.find((accrual) => accrualNames[accrual] === typed) ?? 'prorated';
      return withFields(resource, { accrueAt });
    },
    options: Object.values(accrualNames),
  },
  {
    key: 'cal',
    label: 'Base Calendar',
    width: 120,
    // No calendar reads "Standard", while an ID that the schedule does not know gives an empty
    // text, so the two can be told apart.
    text: ({ calendarId }, { calendars }) => (calendarId ? (byId(calendars).get(calendarId)?.name ?? '') : 'Standard'),
  },
  { key: 'code', label: 'Code', width: 80, text: ({ code, name }) => (code === name ? '' : code) },
];

/** Where open projects have records of their own of one resource, the sheet tells whose each is. */
export function resourceColumnsOf(schedule: Schedule): readonly ResourceColumn[] {
  // Decided anew on each call, so the project column comes and goes with the records of the
  // schedule.
  return hasSeveralRecords(schedule) ? columnsWithProject : resourceSheetColumns;
}

/**
 * Inserts at index 1, right after the name. toSpliced copies, so the plain list stays without this
 * column.
 */
const columnsWithProject = resourceSheetColumns.toSpliced(1, 0, {
  key: 'project',
  label: 'Project',
  width: 120,
  text: (resource, schedule) => projectsOfRecord(schedule, resource),
});

/**
 * Object.keys is typed as plain strings; the cast restores the accrual keys. Reading this constant
 * from the edit above works because edits run only after the module has loaded.
 */
const accruals = Object.keys(accrualNames) as (keyof typeof accrualNames)[];

/**
 * Wraps a change of one amount into an edit that parses first. It has to stay a function
 * declaration: the list above calls it while the module loads, before a constant down here would
 * have its value.
 */
function takingMoney(
  change: (resource: Resource, amount: number) => Resource | null,
): NonNullable<ResourceColumn['edit']> {
  return (resource, typed, schedule) => {
    const amount = parseRateMoney(typed, schedule);
    // Only null means unreadable. An amount of 0 goes on to the change, which may still refuse
    // with null, as the overtime rate of a material does.
    return amount === null ? null : change(resource, amount);
  };
}
