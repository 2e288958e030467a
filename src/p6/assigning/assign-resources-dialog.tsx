/*
 * Assigns one resource to the activities that were selected when the dialog opened. The outer
 * component waits for a schedule in the project store, and the chooser does the rest: clicking a
 * row only marks a resource by its id, and the Assign button commits the edit. After a successful
 * commit the dialog closes and the status text reports the outcome.
 */
import { useState } from 'react';
import { activityCount } from '../../commands/activities/selection';
import { commitResult, setStatusText } from '../../commands/commit-schedule';
import { assignResource } from '../../core/edits/assigning';
import { formatNumber } from '../../core/fields/display';
import { byId } from '../../core/schedule/lookups';
import type { Resource } from '../../core/schedule/resources';
import type { Schedule } from '../../core/schedule/schedule';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { SideButton } from '../../panes/dialog/side-buttons';
import { closeP6Dialog } from '../../state/p6-ui-store';
import { projectStore } from '../../state/project-store';
import { selectedInTableOrder } from '../../state/table-rows';
import { Grid, type GridColumn } from '../../ui/controls/grid';

/** Puts one resource to work on all selected activities. */
export function AssignResourcesDialog() {
  const schedule = projectStore.useValue((state) => state.schedule);
  // Without a schedule nothing is drawn. The check sits outside the chooser so that its hooks
  // always run with a schedule present.
  return schedule && <ResourceChooser schedule={schedule} />;
}

/**
 * Needs nothing from the schedule, so one array serves all renders.
 */
const columns: GridColumn<Resource>[] = [
  { head: 'Resource ID', width: 130, cell: ({ code }) => <span title={code}>{code}</span> },
  { head: 'Resource Name', cell: ({ name }) => <span title={name}>{name}</span> },
  { head: 'Type', width: 90, cell: ({ type }) => type },
  {
    head: 'Price / Unit',
    width: 130,
    align: 'right',
    // The resource's own price, regardless of the selected activities and their dates.
    cell: ({ pricePerUnit, unit }) => `${formatNumber(pricePerUnit)}/${unit}`,
  },
];

function ResourceChooser({ schedule }: { schedule: Schedule }) {
  // Kept from the first render, so the title and the edit refer to the same activities.
  const [selected] = useState(selectedInTableOrder);
  const [chosen, setChosen] = useState<string | null>(null);
  // Found anew on each render: if the marked resource leaves the schedule, nothing is found and
  // Assign is disabled.
  const resource = byId(schedule.resources).get(chosen ?? '');

  const assign = (resource: Resource) => {
    const { code } = resource;
    // The edit works on the project that commitResult hands in, not on the schedule drawn here.
    const result = commitResult((project) => assignResource(project, selected, resource), `Assign ${code}`);
    if (!result) return;
    closeP6Dialog();
    // Reports the number that assignResource says it added, which need not be the size of the
    // selection.
    setStatusText(`Assigned ${code} to ${activityCount(result.added)}.`);
  };
  const foot = (
    <>
      <SideButton
        label="Assign"
        kind="ok"
        primary
        disabled={!resource || selected.length === 0}
        onClick={() => resource && assign(resource)}
      />
      <SideButton label="Close" onClick={closeP6Dialog} />
    </>
  );
  return (
    <P6DialogFrame title={`Assign Resources – ${activityCount(selected.length)}`} width={760} foot={foot}>
      <Grid
        label="Resources"
        columns={columns}
        rows={schedule.resources}
        keyOf={({ id }) => id}
        isSelected={({ id }) => id === chosen}
        onSelect={({ id }) => setChosen(id)}
        isList
        isLong
        height={400}
        empty="No resources yet. Add them in the Resources window (Directory bar)."
      />
    </P6DialogFrame>
  );
}
