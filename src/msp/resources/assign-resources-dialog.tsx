/*
 * Lists resources in a grid and puts them on, or takes them off, one task whose id is held from
 * the opening on. The schedule is read live from the store, so after a commit the ticks, units and
 * costs are worked out again from the new one. Assigning, removing and adding names go through one
 * helper, which commits an edit for that task and does nothing without a task. The units field
 * shows what was typed or else a text derived from the chosen resource, and that same text is what
 * an assignment is made with. The frame's own button only closes, since there is nothing left to
 * save.
 */
import { type KeyboardEvent, useState } from 'react';
import { groupedBy } from '../../basics/grouping';
import { sum } from '../../basics/numbers';
import { nameOrCode } from '../../basics/texts';
import { commitSchedule } from '../../commands/commit-schedule';
import { distinctResources, offeredResources } from '../../core/merged-projects/same-resource';
import { crewOf } from '../../core/schedule/activity-records';
import { findActivity } from '../../core/schedule/lookups';
import type { Assignment, Resource } from '../../core/schedule/resources';
import type { Schedule } from '../../core/schedule/schedule';
import { formatCurrency } from '../../core/tasks/sheet/cell-texts';
import { isMaterial, textOfUnits } from '../../core/tasks/texts/resource-names';
import { assignToTask, removeFromTask, typedUnits } from '../../core/tasks/work/assign-resource';
import { unitsText } from '../../core/tasks/work/assignment-work';
import { addResourceNames } from '../../core/tasks/work/task-assignments';
import { closeMspDialog } from '../../state/msp-ui-store';
import { projectStore } from '../../state/project-store';
import { noneYet } from '../../ui/controls/empty-list';
import { TextInput } from '../../ui/controls/fields';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { MspDialogFrame } from '../dialogs/msp-dialog-frame';
import './assign-resources.css';
import { SearchInput } from '../../ui/controls/search-input';

/** Assigns resources to the task that is selected as it opens, and makes new ones. What is done holds at once. */
export function MspAssignResourcesDialog() {
  const schedule = projectStore.useValue((state) => state.schedule)!;
  const [taskId] = useState(() => projectStore.getState().selectedActivity);
  // An id and not the resource itself, since a commit can put another object in its place. It is
  // kept while the filter hides the row, so the row is chosen again once the filter lets it
  // through.
  const [chosenId, setChosenId] = useState<string | null>(null);
  const [filter, setFilter] = useState('');
  // Null means that nothing has been typed and the units are derived. An emptied field is an empty
  // text, not null, so it stays empty instead of jumping back to the derived units.
  const [typed, setTyped] = useState<string | null>(null);
  const [newNames, setNewNames] = useState('');

  const task = taskId === null ? undefined : findActivity(schedule.activities, taskId);
  // One resource can have several assignments on the task, so each id leads to a list. Without a
  // task the map is empty and no row is ticked.
  const assigned = groupedBy(task ? crewOf(schedule, task.id) : [], ({ resourceId }) => resourceId);
  const offered = task ? offeredResources(schedule, task, [...assigned.keys()]) : distinctResources(schedule);
  // An empty filter leaves the empty text, which is included in each name, so nothing is hidden.
  const sought = filter.trim().toLowerCase();
  const resources = offered.filter((resource) => nameOrCode(resource).toLowerCase().includes(sought));
  // What the filter hides is not meant.
  const chosen = resources.find(({ id }) => id === chosenId);
  // A crew that is at work already keeps its size until another one is typed.
  const [own] = assigned.get(chosen?.id ?? '') ?? [];
  // Typed text comes first, then the units of the first assignment that the chosen resource has
  // here, then the text for 1 unit. A resource with two assignments therefore shows the units of
  // the first, though the grid lists both.
  const units = typed ?? (own ? unitsText(schedule, own) : textOfUnits(chosen, 1));
  const choose = (resource: Resource) => {
    setChosenId(resource.id);
    // Several can work at the units that were typed, but a quantity is that of one material.
    if (chosen && chosen !== resource && (isMaterial(chosen) || isMaterial(resource))) setTyped(null);
  };

  // Gives false without a task and otherwise the result of the commit, which the adding of names
  // depends on. The edit works on the schedule handed over at the commit, not on the one that was
  // drawn.
  const change = (label: string, edit: (schedule: Schedule, taskId: string) => Schedule) =>
    // A copy: each action is an undo step, also when the task had it so already.
    task !== undefined && commitSchedule((now) => ({ ...edit(now, task.id) }), label);
  // The text is read for the resource being assigned, as its kind can matter to what the units
  // mean. An untouched field assigns what it shows.
  const assign = (resource: Resource) =>
    change('Assign resource', (now, taskId) => assignToTask(now, taskId, resource.id, typedUnits(units, resource)));
  const remove = ({ id }: Resource) => change('Remove resource', (now, taskId) => removeFromTask(now, taskId, id));
  // Checked by the button and again in the function below, because Enter in the field does not
  // pass through the disabled button.
  const canAdd = task !== undefined && newNames.trim() !== '';
  const add = () => {
    // The field is emptied only after a commit that succeeded; otherwise the names stay there to
    // be corrected.
    if (canAdd && change('Add resource', (now, taskId) => addResourceNames(now, taskId, newNames))) setNewNames('');
  };

  // Opening a row assigns its resource only if it is not on the task yet, so it cannot change the
  // units of one that is. The Assign button has no such check and also works for a resource that
  // is ticked.
  return (
    <MspDialogFrame
      title="Assign Resources"
      onOk={closeMspDialog}
      okLabel="Close"
      noCancel
      keepsKeys
      extra={
        <>
          <button type="button" className="tb framed" disabled={!task || !chosen} onClick={() => assign(chosen!)}>
            Assign
          </button>
          <button
            type="button"
            className="tb framed"
            disabled={!chosen || !assigned.has(chosen.id)}
            onClick={() => remove(chosen!)}
          >
            Remove
          </button>
        </>
      }
    >
      <p className="assign-task">Task: {task ? task.name : 'select a task in the sheet'}</p>
      <div className="inline assign-fields">
        <SearchInput title="Filter resources" value={filter} onChange={setFilter} />
        <span aria-hidden>Units:</span>
        <TextInput className="assign-units" title="Units" value={units} onChange={setTyped} />
      </div>
      <Grid
        label="Resources"
        columns={columnsFor(schedule, assigned)}
        rows={resources}
        keyOf={({ id }) => id}
        isSelected={(resource) => resource === chosen}
        onSelect={choose}
        onOpen={(resource) => assigned.has(resource.id) || assign(resource)}
        isList
        isLong
        height={290}
        empty={
          schedule.resources.length > 0
            ? 'No resource has this in its name.'
            : noneYet('resources', 'Type the name of the first one below.')
        }
      />
      <div className="inline assign-fields">
        <TextInput
          title="New resource"
          placeholder="Type a new resource name"
          value={newNames}
          onChange={setNewNames}
          onKeyDown={(event) => answerEnter(event, add)}
        />
        <button type="button" className="tb framed" disabled={!canAdd} onClick={add}>
          Add Resources
        </button>
      </div>
    </MspDialogFrame>
  );
}

/**
 * From the id of a resource to its assignments on the task. Whether an id is in the map decides on
 * the tick, the cost and the Remove button.
 */
type AssignedResources = ReadonlyMap<string, readonly Assignment[]>;

function columnsFor(schedule: Schedule, assigned: AssignedResources): GridColumn<Resource>[] {
  // The empty list lets the units of an unassigned resource come out as an empty text without a
  // check of their own.
  const own = ({ id }: Resource) => assigned.get(id) ?? [];
  return [
    {
      id: 'assigned',
      head: '',
      width: 24,
      align: 'center',
      cell: ({ id }) => assigned.has(id) && <span className="assign-tick">✔</span>,
    },
    { head: 'Resource Name', cell: nameOrCode },
    { head: 'R/D', width: 44, cell: () => null },
    {
      head: 'Units',
      width: 140,
      align: 'right',
      cell: (resource) =>
        own(resource)
          .map((assignment) => unitsText(schedule, assignment))
          .join(', '),
    },
    {
      head: 'Cost',
      width: 100,
      align: 'right',
      // Adds up actual and remaining cost over the assignments: 200 + 300 for one and 0 + 100 for
      // another give 600. Unassigned resources get an empty cell instead of a cost of zero.
      cell: (resource) =>
        assigned.has(resource.id) &&
        formatCurrency(sum(own(resource).map(({ actualCost, remainingCost }) => actualCost + remainingCost)), ''),
    },
  ];
}

/** Keeps Enter from the dialog, which would close. */
function answerEnter(event: KeyboardEvent, answer: () => void): void {
  // While an input method is composing, Enter accepts the composed characters and must not add a
  // half-typed name.
  if (event.key !== 'Enter' || event.nativeEvent.isComposing) return;
  // Done before the answer and whatever comes of it, so Enter in an empty field adds nothing and
  // still does not reach the dialog's default.
  event.preventDefault();
  answer();
}
