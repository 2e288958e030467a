/*
 * Shows the resources in a grid whose cells are edited in place. The columns are built from the
 * schedule on each render, and what is typed or chosen in a cell ends in one commit function for
 * resources, with prices and unit limits passing through the rate helpers on the way. The selected
 * resource lives in a store outside the window, while the one waiting for its name is local state.
 * Dated rates are not edited here; their column opens a dialog for that resource.
 */
import { Plus } from 'lucide-react';
import { useState } from 'react';
import { textOf } from '../../basics/keyed-texts';
import { remembered } from '../../basics/remembered';
import { counted } from '../../basics/texts';
import { withFields } from '../../basics/unchanged';
import { commitRecord, commitSchedule } from '../../commands/commit-schedule';
import { askToDeleteResource } from '../../commands/delete-resource';
import { withPriceLevel } from '../../core/cost/rates';
import { addRecord } from '../../core/edits/change-records';
import { withMaxUnits } from '../../core/edits/dated-rates';
import { newResource, withResourceCode } from '../../core/edits/resources';
import { withShift } from '../../core/edits/shifts';
import { formatPrice } from '../../core/fields/display';
import { resourceTypeLabels } from '../../core/fields/labels';
import { assignmentsByResource, byId } from '../../core/schedule/lookups';
import type { Resource, Role, WorkShift } from '../../core/schedule/resources';
import type { CodeType, Schedule } from '../../core/schedule/schedule';
import { fieldColumns } from '../../panes/field-columns';
import { type FittedColumn, useFittedColumns } from '../../panes/fitted-columns';
import { PrintableGrid } from '../../panes/printing/printed-grid';
import { UnitsInput } from '../../panes/units-input';
import { WindowPane } from '../../panes/window-pane';
import { p6UiStore } from '../../state/p6-ui-store';
import { prefsStore } from '../../state/prefs-store';
import { choicesByName, labelChoices, labelOfChoice } from '../../ui/controls/choice-lists';
import { type Choice, Select } from '../../ui/controls/choices';
import { noneYet } from '../../ui/controls/empty-list';
import { ToolButton } from '../../ui/controls/tool-button';
import { focusToRetype } from '../../ui/focus';
import { currentResourceStore } from './current-resource';
import { PriceInput } from './price-input';
import { projectColumns } from './project-columns';
import { openRatesOfResource } from './resource-rates-dialog';
import { beginRate, typedRate } from './typed-rates';

/** The resource dictionary of the open project. */
export function ResourcesWindow({ schedule }: { schedule: Schedule }) {
  const { resources } = schedule;
  // The selection is read from a store, so it survives the closing of this window.
  const current = currentResourceStore.useValue(({ id }) => id);
  /** A new resource whose name waits to be typed. */
  const [unnamed, setUnnamed] = useState<string | null>(null);
  // Selecting any row also ends the wait for a name, so the focus is not drawn back to a resource
  // added earlier.
  const select = (id: string) => {
    currentResourceStore.setState({ id });
    setUnnamed(null);
  };
  const add = () => {
    // With this preference on, the wizard takes over and nothing is added here.
    if (prefsStore.getState().useResourceWizard) {
      p6UiStore.getState().open('resourceWizard');
      return;
    }
    const resource = newResource(schedule);
    // A commit that does not go through leaves the selection and the focus as they were.
    if (!commitSchedule((project) => addRecord(project, 'resources', resource), 'Add resource')) return;
    select(resource.id);
    // This must follow select, which clears the same state. In the other order the new resource
    // would not get the focus.
    setUnnamed(resource.id);
  };
  const columns = useFittedColumns(columnsOf(schedule, unnamed), resources, schedule);
  const tools = (
    <>
      <ToolButton icon={Plus} label="Add" onClick={add} />
      <div className="spacer" />
      <span className="muted">{counted(resources.length, 'resource')}</span>
    </>
  );
  return (
    <WindowPane tools={tools}>
      <PrintableGrid
        label="Resources"
        columns={columns}
        rows={resources}
        keyOf={({ id }) => id}
        isSelected={({ id }) => id === current}
        onSelect={({ id }) => select(id)}
        onRemove={(resource) => askToDelete(schedule, resource)}
        removeLabel={(resource) => `Delete ${nameOf(resource)}`}
        empty={noneYet('resources', 'Press Add for the first one, or import a schedule that has them.')}
        isLong
        staying={1}
      />
    </WindowPane>
  );
}

/**
 * The question mentions the assignments only if there are some: without them it is just "Delete
 * R1?" for a resource with the code R1.
 */
function askToDelete({ assignments }: Schedule, resource: Resource): Promise<boolean> {
  const count = assignmentsByResource(assignments).get(resource.id)?.length ?? 0;
  const assigned = count > 0 ? ` and its ${counted(count, 'assignment')}` : '';
  return askToDeleteResource(resource, nameOf(resource), `Delete ${nameOf(resource)}${assigned}?`);
}

/** The name of a resource that has just been added gets the focus. */
function columnsOf(schedule: Schedule, unnamed: string | null): FittedColumn<Resource>[] {
  const { calendars, shifts = noShifts, roles = noRoles, resourceCodeTypes = [], assignments } = schedule;
  // Grouped once for the whole grid, so that the cells of the last column need just a lookup.
  const assigned = assignmentsByResource(assignments);
  // An id without a role in the schedule adds nothing, so it leaves no stray comma: if the second
  // of three ids is unknown, the other two give "ELEC, PLAN".
  const rolesOf = ({ roleIds = [] }: Resource) => roleIds.flatMap((id) => byId(roles).get(id)?.code ?? []).join(', ');
  return [
    text('Resource ID', 'code', 92),
    text('Resource Name', 'name', 180, ({ id }) => ({ ref: id === unnamed ? focusToRetype : undefined })),
    ...projectColumns(schedule),
    choice('Type', 'type', types, 106),
    text('Unit', 'unit', 58),
    {
      head: 'Price / Unit',
      width: 106,
      text: ({ pricePerUnit }) => formatPrice(pricePerUnit),
      holder: 'field',
      align: 'right',
      // The price is written as level 0 with withPriceLevel, as in the table of all levels. Focus
      // calls beginRate before the first change comes through typedRate; the two are used as a
      // pair wherever a rate is typed.
      cell: (resource) => (
        <PriceInput
          title={`Price / Unit of ${nameOf(resource)}`}
          value={resource.pricePerUnit}
          onFocus={() => beginRate(resource)}
          onChange={(price) => changeRate(resource, (one) => withPriceLevel(one, 0, price))}
        />
      ),
    },
    {
      head: 'Max Units / h',
      title: 'For levelling: how many units can work at once (crew size). Empty = no limit.',
      width: 102,
      align: 'right',
      // Clearing the field passes null, which shows as "no limit". A limit of 0 is something else
      // and stays 0, because ?? replaces only null and undefined. Materials cannot be given a
      // limit here.
      cell: (resource) => (
        <UnitsInput
          title={`Max Units / h of ${nameOf(resource)}`}
          placeholder="no limit"
          disabled={resource.type === 'material'}
          value={resource.maxUnitsPerHour ?? null}
          onFocus={() => beginRate(resource)}
          onChange={(limit) => changeRate(resource, (one) => withMaxUnits(one, limit))}
          onClear={() => changeRate(resource, (one) => withMaxUnits(one, null))}
        />
      ),
    },
    listed({
      head: 'Calendar',
      width: 142,
      options: choicesByName(calendars, 'Project default'),
      read: ({ calendarId }) => calendarId ?? '',
      // The choice for the project default has no id, and null is stored for it.
      take: (resource, id) => edit(resource, { calendarId: id || null }),
    }),
    listed({
      head: 'Shift',
      width: 92,
      options: choicesByName(shifts, '–'),
      read: ({ shiftId }) => shiftId ?? '',
      isOff: ({ type }) => type === 'material',
      // The shift goes through withShift, as in the rates dialog, instead of being merged in as a
      // plain field like the calendar.
      take: (resource, id) => change(resource, (one) => withShift(one, id || null)),
    }),
    ...resourceCodeTypes.map((type) =>
      listed({
        head: type.name,
        id: `code ${type.name}`,
        width: 120,
        options: valueChoices(type),
        // A code is read and written under the name of its type. The column's id has a prefix, so
        // a code type named "Shift" does not get the same id as the head of the Shift column.
        read: ({ codes }) => textOf(codes, type.name),
        take: (resource, value) => change(resource, (one) => withResourceCode(one, type.name, value)),
      }),
    ),
    {
      head: 'Roles',
      width: 64,
      text: rolesOf,
      // The dash is for the cell alone; the column's text stays empty for a resource without
      // roles.
      cell: (resource) => rolesOf(resource) || <span className="muted">–</span>,
    },
    {
      head: 'Rates',
      width: 66,
      // A resource without a list of rates counts as one with an empty list, and its button then
      // offers to add the first.
      cell: ({ id, rates = [] }) => (
        <button
          type="button"
          className={rates.length > 0 ? 'link' : 'link offer'}
          onClick={() => openRatesOfResource(id)}
        >
          {rates.length > 0 ? counted(rates.length, 'rate') : 'Add…'}
        </button>
      ),
    },
    {
      head: 'Assignments',
      width: 104,
      align: 'right',
      // Resources without assignments may have no entry in the map, hence the 0.
      cell: ({ id }) => assigned.get(id)?.length ?? 0,
    },
  ];
}

/**
 * Text and choice columns made with these commit through edit. Both edit and nameOf stand further
 * down, which works because function declarations are hoisted; as constants they would not exist
 * yet at this point.
 */
const { choice, field, text } = fieldColumns<Resource>(edit, nameOf);

interface ListedColumn extends Pick<FittedColumn<Resource>, 'head' | 'id' | 'width'> {
  options: readonly Choice<string>[];
  /**
   * Gives the value, not the label; the label is looked up among the options.
   */
  read: (resource: Resource) => string;
  /**
   * Left out, the choice is enabled for every resource.
   */
  isOff?: (resource: Resource) => boolean;
  /**
   * Has to commit the choice itself, as the column does nothing more with it.
   */
  take: (resource: Resource, value: string) => void;
}

/** A choice among the same for all resources, in a column with room for what is chosen. */
function listed({ options, read, isOff, take, ...column }: ListedColumn): FittedColumn<Resource> {
  // Within this function the name hides the module's maker of text columns.
  const text = (resource: Resource) => labelOfChoice(options, read(resource));
  return field({ ...column, text, holder: 'choice' }, Select<string>, (resource) => ({
    isOneOfMany: true,
    value: read(resource),
    options,
    disabled: isOff?.(resource) ?? false,
    onChange: (value) => take(resource, value),
  }));
}

/** The very same lists each time, so that what is made of them is remembered. */
const noShifts: readonly WorkShift[] = [];
const noRoles: readonly Role[] = [];

const types = labelChoices(resourceTypeLabels);

/**
 * The lists are remembered because the columns are built on each render. A type with the values A
 * and B gives the choices –, A and B, the first of them for no value.
 */
const valueChoices = remembered(({ values }: CodeType): Choice<string>[] => [
  ['', '–'],
  ...values.map(({ value }): Choice<string> => [value, value]),
]);

/** What planners call a resource, even while its code is being typed anew. */
function nameOf({ code, name }: Resource): string {
  // An empty code counts as missing too, so titles and questions have something to call the
  // resource even while both fields are blank.
  return code || name || 'resource';
}

/**
 * For fields that can be merged in as they are, with no further rule to apply.
 */
function edit(resource: Resource, fields: Partial<Resource>): void {
  change(resource, (one) => withFields(one, fields));
}

/**
 * For prices and unit limits: the edit is wrapped by typedRate before it is committed, so callers
 * should have called beginRate on focus.
 */
function changeRate(resource: Resource, how: (resource: Resource) => Resource): void {
  change(resource, typedRate(how));
}

/**
 * The last step of every edit made in a cell of this grid. The edit gets the record from the
 * commit, so it should not build on the resource of the render.
 */
function change(resource: Resource, how: (resource: Resource) => Resource): void {
  commitRecord('resources', resource, how, 'Resource');
}
