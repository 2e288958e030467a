/*
 * Edits a named filter as a list of conditions and stores it among the user's custom filters. At
 * opening, the conditions are turned into table rows with ids and adapted to the current schedule;
 * on saving they are checked, turned back and written to the store. Save only stores the filter,
 * while Apply also switches it on. The helpers below build the table columns, whose edits come
 * back to the dialog as a place and the changed fields.
 */
import { useState } from 'react';
import { formatDayAndMonth } from '../../../basics/dates';
import { makeId } from '../../../basics/ids';
import { changedAt } from '../../../basics/lists';
import { remembered } from '../../../basics/remembered';
import { allUserFields } from '../../../core/edits/user-fields';
import { fieldToday } from '../../../core/schedule/field-names';
import type { Schedule } from '../../../core/schedule/schedule';
import { columnByKey, mspColumns, udfColumn } from '../../../core/tasks/sheet/columns';
import { conditionFault, filterTests, testedField, withDaysTurned } from '../../../core/tasks/sheet/custom-filter';
import { newTaskFilter, withFilter, withoutFilter } from '../../../core/tasks/sheet/own-filters';
import type { MspFilterRow } from '../../../core/tasks/sheet/records';
import { typedDateForm } from '../../../core/tasks/texts/date-text';
import { fieldColumns } from '../../../panes/field-columns';
import { closeMspDialog, mspUiStore } from '../../../state/msp-ui-store';
import { projectStore } from '../../../state/project-store';
import { type Choice, Select } from '../../../ui/controls/choices';
import { noneYet } from '../../../ui/controls/empty-list';
import { TextInput } from '../../../ui/controls/fields';
import type { GridColumn } from '../../../ui/controls/grid';
import { ToolButton } from '../../../ui/controls/tool-button';
import { showInDialog } from '../../../ui/dialogs/dialog';
import { FormRow } from '../form-row';
import { MspDialogFrame } from '../msp-dialog-frame';
import { RowTable } from '../row-table';

/** A condition in the table, where it is told from others that say the same. */
interface ConditionRow extends MspFilterRow {
  /**
   * Made anew at each opening and dropped by `toFilterRow`, so it never gets into a stored filter.
   */
  id: string;
}

/** Makes a filter of the user's own, or edits the one whose name the dialog was opened with. */
export function FilterDefinitionDialog() {
  const schedule = projectStore.useValue((state) => state.schedule)!;
  // `dialogTab` carries the name of the filter here. If none has that name, `edited` is undefined
  // and a new filter is begun. Kept in state, so that saving and deleting still mean the same
  // filter if the store changes meanwhile.
  const [edited] = useState(() => {
    const { customFilters, dialogTab } = mspUiStore.getState();
    return customFilters.find(({ name }) => name === dialogTab);
  });
  const [opened] = useState(() => edited ?? newTaskFilter(mspUiStore.getState()));
  const [name, setName] = useState(opened.name);
  // The field is replaced first, so `withDaysTurned` works with the one that `testedField` gave.
  // It runs here on the way in and in `store` on the way out; a change to one of these calls has
  // to take in the other.
  const [rows, setRows] = useState(() =>
    opened.rows.map((row) => toTableRow(withDaysTurned({ ...row, field: testedField(row, schedule) }, schedule))),
  );
  const store = (isApplied: boolean) => {
    // All conditions are checked before anything is written. Only the first fault is shown, and
    // the dialog stays open for it to be corrected.
    const fault = rows.map((row) => conditionFault(row, schedule)).find((sentence) => sentence !== null);
    if (fault) {
      showInDialog(fault);
      return;
    }
    // Passes the name the filter had at opening, as the one in the field may have been retyped;
    // null stands for a new filter.
    const filters = withFilter(mspUiStore.getState(), edited?.name ?? null, {
      name,
      rows: rows.map((row) => toFilterRow(withDaysTurned(row, schedule))),
    });
    // Takes the name from the result and not from the text field, so it fits even if `withFilter`
    // changed it. This relies on the stored filter being the last of the list.
    const stored = filters.customFilters.at(-1)!.name;
    // Applying sets the built-in filter to 'all', so that only the custom one narrows the rows.
    mspUiStore.setState(isApplied ? { ...filters, customFilter: stored, filter: 'all' } : filters);
    closeMspDialog();
  };
  const remove = () => {
    // The `!` holds because the Delete button is there only for an existing filter. It goes by the
    // stored name, whatever the field says now.
    mspUiStore.setState((state) => withoutFilter(state, edited!.name));
    closeMspDialog();
  };
  return (
    <MspDialogFrame
      title={`Filter Definition in '${schedule.projectCode || 'Project'}'`}
      width={760}
      okLabel="Save"
      onOk={() => store(false)}
      keepsKeys
      extra={
        <>
          {edited && <ToolButton label="Delete" onClick={remove} />}
          <ToolButton label="Apply" onClick={() => store(true)} />
        </>
      }
    >
      <FormRow label="Name:" wide>
        <TextInput value={name} onChange={setName} />
      </FormRow>
      <RowTable
        label="Conditions"
        columns={conditionColumns(schedule, (place, fields) => setRows(changedAt(rows, place, fields)))}
        rows={rows}
        onChange={setRows}
        addLabel="Add row"
        removeLabel="Delete row"
        newRow={() => toTableRow({ join: 'and', field: 'start', test: 'gt', value: '' })}
        empty={noneYet('conditions', 'Without one, the filter shows every task.')}
      />
      <p className="muted">Dates as {typedDateForm()}; durations as e.g. 10 days. And is evaluated before Or.</p>
    </MspDialogFrame>
  );
}

function toTableRow(row: MspFilterRow): ConditionRow {
  return { ...row, id: makeId('row') };
}

/**
 * Naming the fields one by one leaves out the row id. The upper value is kept only for 'within':
 * it stays in the table while another test is tried, but is dropped on saving.
 */
function toFilterRow({ join, field, test, value, value2 = '' }: ConditionRow): MspFilterRow {
  return { join, field, test, value, ...(test === 'within' && { value2 }) };
}

/**
 * Offers the columns of the sheet, without 'ind' and 'mode', and then the custom fields of the
 * schedule. These get their key from `udfColumn`, so both kinds can be looked up by `columnByKey`
 * in the same way.
 */
const fieldChoices = remembered((schedule: Schedule): readonly Choice<string>[] => [
  ...mspColumns
    .filter(({ key }) => key !== 'ind' && key !== 'mode')
    .map(({ key, label }): Choice<string> => [key, key === 'name' ? 'Name' : label]),
  ...allUserFields(schedule).map(({ name }): Choice<string> => [udfColumn(name).key, name]),
]);

const joins: readonly Choice<MspFilterRow['join']>[] = [
  ['and', 'And'],
  ['or', 'Or'],
];

/**
 * Takes `edit` from outside, so the columns hold no state and each change names the place of its
 * row.
 */
function conditionColumns(
  schedule: Schedule,
  edit: (place: number, change: Partial<ConditionRow>) => void,
): GridColumn<ConditionRow>[] {
  const fields = fieldChoices(schedule);
  const { choice, field } = fieldColumns<ConditionRow>((_, change, place) => edit(place, change));
  // The first condition has nothing before it to be joined to, so its And/Or cell yields false
  // instead of a control. Its `join` is still kept and stored.
  return [
    field(
      { head: 'And/Or', width: 70 },
      Select<MspFilterRow['join']>,
      ({ join }, place) =>
        place > 0 && { value: join, options: joins, onChange: (chosen) => edit(place, { join: chosen }) },
    ),
    field({ head: 'Field Name' }, Select<string>, ({ field: kept }, place) => {
      // The select shows what `fieldToday` makes of the kept field, but the row itself changes
      // only when another field is chosen.
      const field = fieldToday(schedule, kept);
      return {
        isOneOfMany: true,
        value: field,
        // A filter outlives the project whose custom field it names.
        options: fields.some(([key]) => key === field) ? fields : [...fields, [field, labelOf(field)] as const],
        onChange: (chosen) => edit(place, { field: chosen }),
      };
    }),
    choice('Test', 'test', filterTests, 190),
    {
      head: 'Value(s)',
      // `Date.UTC` counts months from 0, so the example is the first of March, written in the
      // order of day and month that `formatDayAndMonth` uses. The second input is there only while
      // the test is 'within'.
      cell: ({ test, value, value2 = '' }, place) => (
        <div className="inline">
          <TextInput
            title={`Value ${place + 1}`}
            placeholder={
              test === 'within' ? 'from' : `e.g. 10 days, ${formatDayAndMonth(Date.UTC(2027, 2, 1))}/27, Crew`
            }
            value={value}
            onChange={(typed) => edit(place, { value: typed })}
          />
          {test === 'within' && (
            <TextInput
              title={`Upper value ${place + 1}`}
              placeholder="to"
              value={value2}
              onChange={(typed) => edit(place, { value2: typed })}
            />
          )}
        </div>
      ),
    },
  ];
}

/**
 * A key without a column is shown as it is, so the choice never lacks a label.
 */
function labelOf(field: string): string {
  return columnByKey(field)?.label ?? field;
}
