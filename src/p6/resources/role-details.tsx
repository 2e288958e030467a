/*
 * Edits one role on three tabs: its names and duties, the resources that can fill it, and its
 * prices and limits. The first and the last commit the role itself through a shared function. The
 * middle one changes the resources instead, since the link between the two is stored with them.
 * Prices and unit limits pass through the same rate helpers as those of resources.
 */
import { commitField, commitRecord } from '../../commands/commit-schedule';
import { changeRecord } from '../../core/edits/change-records';
import { withMaxUnits } from '../../core/edits/dated-rates';
import { withRole } from '../../core/edits/resources';
import type { Resource, Role } from '../../core/schedule/resources';
import type { Schedule } from '../../core/schedule/schedule';
import { fieldsNamedBy, TickBox } from '../../panes/field-columns';
import { codeColumn, type FittedColumn, useFittedColumns } from '../../panes/fitted-columns';
import { UnitsInput } from '../../panes/units-input';
import { noneYet } from '../../ui/controls/empty-list';
import { Field, TextInput } from '../../ui/controls/fields';
import { Grid } from '../../ui/controls/grid';
import { DetailTabs } from '../../ui/controls/tabs';
import { focusToRetype } from '../../ui/focus';
import { DatedRates } from './dated-rates';
import { PriceLevelsTable } from './price-levels';
import { projectColumns } from './project-columns';
import { beginRate, typedRate } from './typed-rates';

interface PageProps {
  schedule: Schedule;
  role: Role;
  /** Its ID gets the focus, to be typed. */
  isNew?: boolean;
}

/** What a role is, who can fill it and what it costs, each taken as it is typed. */
export function RoleDetails(page: PageProps) {
  return (
    <DetailTabs
      tabs={[
        ['General', <GeneralPage key="general" {...page} />],
        ['Resources', <ResourcesPage key="resources" {...page} />],
        ['Units & Prices', <PricesPage key="prices" {...page} />],
      ]}
    />
  );
}

/**
 * The edit receives the role from the commit and returns the changed one; the pages use this for
 * whatever is stored in the role itself.
 */
function changeRole(role: Role, edit: (role: Role) => Role): void {
  commitRecord('roles', role, edit, 'Role');
}

function GeneralPage({ role, isNew }: PageProps) {
  // Takes just the fields that were typed and keeps the rest of the role, so the three inputs do
  // not overwrite each other.
  const set = (fields: Partial<Role>) => changeRole(role, (edited) => ({ ...edited, ...fields }));
  return (
    <>
      <div className="halves narrow-first">
        <Field label="Role ID">
          <TextInput ref={isNew ? focusToRetype : undefined} value={role.code} onChange={(code) => set({ code })} />
        </Field>
        <Field label="Role Name">
          <TextInput value={role.name} onChange={(name) => set({ name })} />
        </Field>
      </div>
      <Field label="Responsibilities">
        <textarea
          rows={4}
          value={role.responsibilities ?? ''}
          onChange={({ target }) => set({ responsibilities: target.value })}
        />
      </Field>
    </>
  );
}

/**
 * Made without a function for names, so the column below gives its own title, built from the codes
 * of both the resource and the role.
 */
const field = fieldsNamedBy<Resource>();

function ResourcesPage({ schedule, role }: PageProps) {
  // A tick changes the roleIds of the resource and leaves the role as it is. The commit is
  // nevertheless given the id and code of the role, whose page the user is working on.
  const setFilled = ({ id }: Resource, isFilled: boolean) =>
    commitField(
      (project) => changeRecord(project, 'resources', id, (resource) => withRole(resource, role.id, isFilled)),
      'Role resources',
      { id: role.id, name: role.code },
    );
  const columns: FittedColumn<Resource>[] = [
    field({ head: 'Assign', width: 70, align: 'center' }, TickBox, (resource) => ({
      title: `${resource.code} fills ${role.code}`,
      value: resource.roleIds?.includes(role.id),
      // The new state of the box is passed on as it is: true adds the role to this resource, false
      // takes it away.
      onChange: (isFilled) => setFilled(resource, isFilled),
    })),
    codeColumn('Resource ID', 160),
    { head: 'Resource Name', cell: ({ name }) => name },
    ...projectColumns(schedule),
  ];
  // The columns are fitted by a hook within the markup, so this return must not come to depend on
  // a condition: React needs the same hooks in the same order on each render.
  return (
    <Grid
      label="Resources that can fill the role"
      columns={useFittedColumns(columns, schedule.resources, schedule.resources)}
      rows={schedule.resources}
      keyOf={({ id }) => id}
      isList
      isLong
      height={220}
      empty={noneYet('resources', 'Add them in the Resources window.')}
    />
  );
}

function PricesPage({ schedule, role }: PageProps) {
  // The unit limit is edited as a function of the role handed in, wrapped by typedRate, with
  // beginRate called on focus. The price table returns a finished role, so its edit ignores the
  // argument. Clearing the limit passes null, which is not the same as 0.
  const change = (edit: (role: Role) => Role) => changeRole(role, edit);
  return (
    <>
      <div className="inline">
        Max Units / Time
        <UnitsInput
          title="Max Units / Time"
          placeholder="no limit"
          value={role.maxUnitsPerHour ?? null}
          onFocus={() => beginRate(role)}
          onChange={(units) => change(typedRate((edited) => withMaxUnits(edited, units)))}
          onClear={() => change(typedRate((edited) => withMaxUnits(edited, null)))}
        />
      </div>
      <p>Before the first effective date:</p>
      <PriceLevelsTable x={role} set={(changed) => change(() => changed)} />
      <DatedRates holder={role} isRole dataDate={schedule.dataDate} change={change} />
      <p className="muted">Unstaffed role assignments are costed at the price in force each day.</p>
    </>
  );
}
