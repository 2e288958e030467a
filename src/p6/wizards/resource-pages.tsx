/*
 * Draws the pages that ask for the parts of one resource: type, units and prices, calendar, roles,
 * codes and a closing summary. The pages hold no state of their own. The editing pages show the
 * `resource` they are given and hand the changed one to `set`, so the caller must pass the result
 * back in before the next edit, or that edit starts from the old resource. Lists to choose from
 * come from `schedule`.
 */
import { textOf } from '../../basics/keyed-texts';
import { codeAndName } from '../../basics/texts';
import { withMaxUnits } from '../../core/edits/dated-rates';
import { withResourceCode, withResourceType, withRole } from '../../core/edits/resources';
import { formatNumber } from '../../core/fields/display';
import { resourceTypeLabels } from '../../core/fields/labels';
import type { Resource, Role } from '../../core/schedule/resources';
import type { Schedule } from '../../core/schedule/schedule';
import { UnitsInput } from '../../panes/units-input';
import { choicesByName, labelChoices } from '../../ui/controls/choice-lists';
import { CheckBox, RadioGroup, Select } from '../../ui/controls/choices';
import { EmptyList } from '../../ui/controls/empty-list';
import { Field, TextInput } from '../../ui/controls/fields';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { codeValueChoices } from '../codes/code-value-choices';
import { PriceLevelsTable } from '../resources/price-levels';
import { SummaryPage } from './common-pages';

interface ResourcePageProps {
  schedule: Schedule;
  resource: Resource;
  set: (resource: Resource) => void;
}

const resourceTypes = labelChoices(resourceTypeLabels);

/**
 * The unit field exists only while the type is material. Its edit spreads the current resource, so
 * the other fields stay as they are, while a change of type goes through `withResourceType`.
 */
export function ResourceTypePage({ resource, set }: ResourcePageProps) {
  return (
    <>
      <RadioGroup
        isBare
        label="Resource Type"
        options={resourceTypes}
        value={resource.type}
        onChange={(type) => set(withResourceType(resource, type))}
      />
      {resource.type === 'material' && (
        <Field label="Unit of Measure" className="wizard-unit">
          <TextInput value={resource.unit} onChange={(unit) => set({ ...resource, unit })} />
        </Field>
      )}
    </>
  );
}

/**
 * A missing limit is `undefined` in the resource but `null` for the input, hence the `??`.
 * Clearing the input goes back through `withMaxUnits` with `null`, so a limit is never written
 * here directly. Material has no limit field but still gets its price levels.
 */
export function UnitsAndPricesPage({ resource, set }: ResourcePageProps) {
  return (
    <>
      {resource.type !== 'material' && (
        <Field label="Max Units / Time (per hour; empty = no limit)">
          <UnitsInput
            value={resource.maxUnitsPerHour ?? null}
            onChange={(limit) => set(withMaxUnits(resource, limit))}
            onClear={() => set(withMaxUnits(resource, null))}
          />
        </Field>
      )}
      <PriceLevelsTable x={resource} set={set} />
    </>
  );
}

/**
 * The empty string stands for the project default in the list, as a select needs a string; it is
 * turned back into `null` before it is stored.
 */
export function ResourceCalendarPage({ schedule, resource, set }: ResourcePageProps) {
  return (
    <Field label="Calendar">
      <Select
        options={choicesByName(schedule.calendars, 'Project default')}
        value={resource.calendarId ?? ''}
        onChange={(calendarId) => set({ ...resource, calendarId: calendarId || null })}
      />
    </Field>
  );
}

/**
 * A schedule may lack `roles` altogether; the default makes that the same as an empty list, and
 * both lead to the hint instead of an empty grid.
 */
export function ResourceRolesPage({ schedule: { roles = [] }, resource, set }: ResourcePageProps) {
  if (roles.length === 0) return <EmptyList of="roles">Create them in Enterprise › Roles.</EmptyList>;
  const columns: GridColumn<Role>[] = [
    {
      head: 'Role',
      cell: (role) => (
        <CheckBox
          label={codeAndName(role, ' ')}
          checked={resource.roleIds?.includes(role.id)}
          onChange={(isHeld) => set(withRole(resource, role.id, isHeld))}
        />
      ),
    },
  ];
  return <Grid label="Roles" columns={columns} rows={roles} keyOf={({ id }) => id} isList isLong />;
}

/**
 * Values are stored under the name of their code type, which is also the React key, so the names
 * have to be unique for the fields to stay apart.
 */
export function ResourceCodesPage({ schedule: { resourceCodeTypes = [] }, resource, set }: ResourcePageProps) {
  if (resourceCodeTypes.length === 0) {
    return <EmptyList of="resource codes">Create them in Enterprise › Resource Codes.</EmptyList>;
  }
  return (
    <div className="wizard-codes">
      {resourceCodeTypes.map(({ name, values }) => (
        <Field key={name} label={name}>
          <Select
            options={codeValueChoices(values)}
            value={textOf(resource.codes, name)}
            onChange={(value) => set(withResourceCode(resource, name, value))}
          />
        </Field>
      ))}
    </div>
  );
}

/**
 * Code and name are trimmed for display only. A name of nothing but spaces reads as "New
 * Resource".
 */
export function ResourceSummary({ resource, fault }: ResourcePageProps & { fault: string | null }) {
  const { code, name, type, pricePerUnit, unit, maxUnitsPerHour } = resource;
  // Only `undefined` means no limit. A limit of 0 is still a limit and is told, which a plain
  // truthiness test would leave out.
  const limit = maxUnitsPerHour === undefined ? '' : `, max ${formatNumber(maxUnitsPerHour)}/h`;
  return (
    <SummaryPage fault={fault}>
      Ready to add <b>{code.trim()}</b> {name.trim() || 'New Resource'}: {resourceTypeLabels[type]},{' '}
      {formatNumber(pricePerUnit)}/{unit}
      {limit}.
    </SummaryPage>
  );
}
