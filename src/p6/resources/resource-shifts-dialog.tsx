/*
 * Lists the shifts of the schedule and edits the name and periods of the chosen one. The dialog
 * holds only the id of the choice; the shift is looked up on each render, and where none is found
 * a short explanation takes the place of the form. A change in a period is wrapped into a change
 * of the whole shift and then committed as one record. The resources are read just to count and
 * name those that use a shift.
 */
import { Plus } from 'lucide-react';
import { changedAt } from '../../basics/lists';
import { commitRecord, commitSchedule } from '../../commands/commit-schedule';
import { scheduleIfConfirmed } from '../../commands/questions';
import { addRecord } from '../../core/edits/change-records';
import { deleteShift, newShift, resourcesPerShift, startHour, withNextPeriod } from '../../core/edits/shifts';
import type { Resource, ShiftPeriod, WorkShift } from '../../core/schedule/resources';
import type { Schedule } from '../../core/schedule/schedule';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { fieldColumns } from '../../panes/field-columns';
import { AddButton } from '../../ui/controls/add-button';
import { noneYet } from '../../ui/controls/empty-list';
import { Field, NumberInput, TextInput } from '../../ui/controls/fields';
import { Grid } from '../../ui/controls/grid';
import { ListWithDetails } from '../../ui/controls/list-with-details';
import { ToolButton } from '../../ui/controls/tool-button';
import { focusToRetype } from '../../ui/focus';
import { useCurrentRecord } from '../../ui/use-current-record';

/** Maintains the shifts, which tell how many units of a resource can work in each part of the day. */
export function ResourceShiftsDialog({ schedule }: { schedule: Schedule }) {
  // The first shift is chosen to begin with, or null where the schedule has none.
  const { current: chosen, unnamed, select, selectNew } = useCurrentRecord(() => schedule.shifts?.at(0)?.id ?? null);
  const { shifts = [], resources } = schedule;
  const current = shifts.find(({ id }) => id === chosen);
  const uses = resourcesPerShift(resources);

  const add = () => {
    const shift = newShift(shifts);
    // The new shift is selected only if the commit succeeds, so the selection does not point to a
    // shift that was never added.
    if (commitSchedule((project) => addRecord(project, 'shifts', shift), 'Add shift')) selectNew(shift.id);
  };
  const remove = async ({ id, name }: WorkShift) => {
    if (!(await scheduleIfConfirmed(`Delete ${name}?`))) return;
    // With null selected the explanation shows until another shift is picked.
    if (commitSchedule((project) => deleteShift(project, id), 'Delete shift')) select(null);
  };

  // Without a current shift Delete gets no handler, so remove can count on having one.
  const tools = (
    <>
      <ToolButton icon={Plus} label="Add" onClick={add} />
      <ToolButton label="Delete" onClick={current && (() => void remove(current))} />
    </>
  );
  return (
    <P6DialogFrame title="Resource Shifts" wide>
      <ListWithDetails
        title="Shifts"
        entries={shifts.map(({ id, name }) => ({ id, label: name, hint: `${uses.get(id) ?? 0} res.` }))}
        current={chosen}
        onCurrent={select}
        empty={noneYet('shifts', 'Press Add for the first one.')}
        tools={tools}
      >
        {current ? (
          <ShiftFields key={current.id} shift={current} isNew={current.id === unnamed} resources={resources} />
        ) : (
          <p className="muted">
            Shifts limit how many units of a resource can work in each part of the day, for example two crews on days
            and one at night.
          </p>
        )}
      </ListWithDetails>
    </P6DialogFrame>
  );
}

interface ShiftFieldsProps {
  shift: WorkShift;
  /** Its name gets the focus, to be typed. */
  isNew: boolean;
  /**
   * The resources of the whole schedule, from which the form picks those on this shift.
   */
  resources: readonly Resource[];
}

function ShiftFields({ shift, isNew, resources }: ShiftFieldsProps) {
  const change = (edit: (shift: WorkShift) => WorkShift) => commitRecord('shifts', shift, edit, 'Shift');
  // Lifts an edit of the periods to an edit of the shift. It reads the periods from the record
  // handed in, not from the rendered one, and keeps the other fields.
  const changePeriods = (edit: (periods: ShiftPeriod[]) => ShiftPeriod[]) =>
    change((edited) => ({ ...edited, periods: edit(edited.periods) }));
  // A resource on another shift adds an empty list, which flatMap drops. The set removes repeats,
  // as several records can have the same code: A, B and A on this shift are shown as "A, B".
  const codes = [...new Set(resources.flatMap(({ shiftId, code }) => (shiftId === shift.id ? code : [])))];

  // A period is addressed by its place in the list, so the rows must stay in the same order as the
  // stored periods.
  const { field, units } = fieldColumns<ShiftPeriod>((_, fields, place) =>
    changePeriods((periods) => changedAt(periods, place, fields)),
  );
  const columns = [
    field({ head: 'Start hour', align: 'right' }, NumberInput, ({ start }, place) => ({
      min: 0,
      max: 23,
      value: start,
      // The typed hour passes through startHour before it is stored, which is why this column has
      // a handler of its own.
      onChange: (hour) => changePeriods((periods) => changedAt(periods, place, { start: startHour(hour) })),
    })),
    units('Max units / h', 'maxUnits'),
  ];
  // Remove is offered only while there are at least two periods, so a shift keeps at least one.
  // toSpliced makes a new list and leaves the stored one untouched. Of periods starting at 6, 14
  // and 22, removing place 1 leaves 6 and 22, and the first then runs until 22.
  return (
    <>
      <Field label="Shift name">
        <TextInput
          ref={isNew ? focusToRetype : undefined}
          value={shift.name}
          onChange={(name) => change((edited) => ({ ...edited, name }))}
        />
      </Field>
      <h3>Periods (each runs until the next one starts)</h3>
      <Grid
        label="Periods"
        columns={columns}
        rows={shift.periods}
        onRemove={
          shift.periods.length > 1 ? (_, place) => changePeriods((periods) => periods.toSpliced(place, 1)) : undefined
        }
        removeLabel="Remove"
      />
      <AddButton label="Add period" onClick={() => changePeriods(withNextPeriod)} />
      <p className="muted">
        Levelling uses the shift instead of the resource's max units: for each period it allows max units × the calendar
        hours worked in it. Used by {codes.join(', ') || 'no resources yet'} (set in Enterprise › Resource Rates and
        Shifts).
      </p>
    </>
  );
}
