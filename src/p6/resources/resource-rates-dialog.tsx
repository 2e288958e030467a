/*
 * Lets the user pick a resource and edit its shift, its default prices and its dated rates. A
 * caller can name the resource to begin with: its id is kept in the module, and the dialog takes
 * it as its first choice when it mounts. From then on the choice is the dialog's own state, and
 * the edits of the chosen resource share one function that commits them.
 */
import { useState } from 'react';
import { codeAndName } from '../../basics/texts';
import { commitRecord } from '../../commands/commit-schedule';
import { withShift } from '../../core/edits/shifts';
import { projectsOfRecord, recordsOfResource } from '../../core/merged-projects/same-resource';
import { byId } from '../../core/schedule/lookups';
import type { Resource } from '../../core/schedule/resources';
import type { Schedule } from '../../core/schedule/schedule';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { p6UiStore } from '../../state/p6-ui-store';
import { choicesByName } from '../../ui/controls/choice-lists';
import { Select } from '../../ui/controls/choices';
import { noneYet } from '../../ui/controls/empty-list';
import { Field } from '../../ui/controls/fields';
import { ListWithDetails } from '../../ui/controls/list-with-details';
import { DatedRates } from './dated-rates';
import { PriceLevelsTable } from './price-levels';

/** The resource that the dialog is to begin with. It stays, so that the dialog comes back to it from the menu. */
let resourceRatesResourceId: string | null = null;

/**
 * The id has to be stored before the dialog opens, because the dialog reads it just once, for its
 * initial state.
 */
export function openRatesOfResource(resourceId: string): void {
  resourceRatesResourceId = resourceId;
  p6UiStore.getState().open('resourceRates');
}

/** Sets the shift of each resource, and what it costs and can deliver from when on. */
export function ResourceRatesDialog({ schedule }: { schedule: Schedule }) {
  // Without a stored id the first resource is chosen, and in a schedule without resources null.
  // Picking another one in the list leaves the stored id as it was.
  const [chosen, setChosen] = useState(() => resourceRatesResourceId ?? schedule.resources.at(0)?.id ?? null);
  // An id that this schedule does not have, such as one stored while another project was open,
  // finds nothing, and the details stay empty.
  const current = byId(schedule.resources).get(chosen ?? '');
  return (
    <P6DialogFrame title="Resource Rates and Shifts" width={1120}>
      <ListWithDetails
        title="Resources"
        entries={schedule.resources.map((resource) => ({ id: resource.id, label: labelOf(schedule, resource) }))}
        current={chosen}
        onCurrent={setChosen}
        empty={noneYet('resources', 'Add them in the Resources window.')}
      >
        {current && <ResourceRates key={current.id} schedule={schedule} resource={current} />}
      </ListWithDetails>
    </P6DialogFrame>
  );
}

/** Projects that share a resource have records of their own of it. */
function labelOf(schedule: Schedule, resource: Resource): string {
  const label = codeAndName(resource, ' ');
  // The projects are added just where the resource has more than one record, as those entries
  // could otherwise read the same.
  const isOneOfSeveral = recordsOfResource(schedule, resource.id).length > 1;
  return isOneOfSeveral ? `${label} (${projectsOfRecord(schedule, resource)})` : label;
}

function ResourceRates({ schedule, resource }: { schedule: Schedule; resource: Resource }) {
  // The shift edit starts from the record that the commit hands in. The price table hands back a
  // finished resource instead, so its edit ignores that argument.
  const change = (edit: (resource: Resource) => Resource) => commitRecord('resources', resource, edit, 'Resource');
  return (
    <>
      <Field label="Shift">
        <Select
          value={resource.shiftId ?? ''}
          options={choicesByName(schedule.shifts ?? [], '(none: use max units / h)')}
          disabled={resource.type === 'material'}
          onChange={(id) => change((edited) => withShift(edited, id || null))}
        />
      </Field>
      <h3>Default prices</h3>
      <PriceLevelsTable x={resource} set={(changed) => change(() => changed)} />
      <h3>Prices and limits over time</h3>
      <DatedRates holder={resource} dataDate={schedule.dataDate} change={change} />
      <p className="muted">
        Before the first effective date the default price applies. Tools › Recalculate Assignment Costs prices each day
        of the work at the rate in force that day.
      </p>
    </>
  );
}
