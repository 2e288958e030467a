/*
 * Edits the predecessors of a task as table rows in the form. A row is pointed at a task either by
 * its typed ID or by choosing its name; both write the same `predecessorId`, so each cell follows
 * the other. The ID on show is the row number in the current outline and is not stored: it is
 * worked out from `predecessorId` at each render.
 */
import { useState } from 'react';
import { changedAt } from '../../../basics/lists';
import { remembered } from '../../../basics/remembered';
import type { RelationshipType } from '../../../core/schedule/activity';
import { findActivity } from '../../../core/schedule/lookups';
import type { OutlineRow } from '../../../core/schedule/outline';
import { newPredecessorRow, type PredecessorRow } from '../../../core/tasks/information/predecessor-rows';
import { currentOutlineRows, rowNumberMaps } from '../../../core/tasks/outline/outline-rows';
import { fieldColumns } from '../../../panes/field-columns';
import type { Choice } from '../../../ui/controls/choices';
import { Chooser } from '../../../ui/controls/chooser';
import { noneYet } from '../../../ui/controls/empty-list';
import { TextInput, type TextInputProps } from '../../../ui/controls/fields';
import type { GridColumn } from '../../../ui/controls/grid';
import type { ListEntry } from '../../../ui/controls/list-box';
import { RowTable } from '../row-table';
import type { PageProps } from './page';

const linkTypeOptions: readonly Choice<RelationshipType>[] = [
  ['FS', 'Finish-to-Start (FS)'],
  ['SS', 'Start-to-Start (SS)'],
  ['FF', 'Finish-to-Finish (FF)'],
  ['SF', 'Start-to-Finish (SF)'],
];

export function PredecessorsPage({ schedule, task, form: { predecessors }, change }: PageProps) {
  const outline = currentOutlineRows(schedule);
  const rowNumbers = rowNumberMaps(outline).activity;
  // `place` is the index of the row in the list; the other rows are passed on with it as one new
  // value of `predecessors`.
  const edit = (place: number, fields: Partial<PredecessorRow>) =>
    change({ predecessors: changedAt(predecessors, place, fields) });
  // IDs count from 1 and the outline from 0, so "3" reads outline[2]. A summary row, a number past
  // the end, 0 and text that is no number all give the empty id, which means no predecessor.
  const taskWithNumber = (typed: string) => {
    const row = outline[Number(typed) - 1];
    return row?.kind === 'activity' ? row.id : '';
  };
  // A task that is not found in the schedule is shown by its id.
  const nameOf = (id: string) => findActivity(schedule.activities, id)?.name ?? id;
  const { choice, field, text } = fieldColumns<PredecessorRow>((_, fields, place) => edit(place, fields));
  const columns: GridColumn<PredecessorRow>[] = [
    field({ head: 'ID', width: 54 }, TaskIdInput, (row, place) => ({
      value: String(rowNumbers.get(row.predecessorId) ?? ''),
      onChange: (typed) => edit(place, { predecessorId: taskWithNumber(typed) }),
    })),
    {
      head: 'Task Name',
      width: 250,
      // `entries` is a function, so the list is put together only when the chooser calls for it.
      // The task itself is left out of the choices.
      cell: (row, place) => (
        <Chooser
          label="Task Name"
          value={row.predecessorId}
          text={row.predecessorId === '' ? '—' : nameOf(row.predecessorId)}
          entries={() => [none, ...taskEntries(outline).filter(({ id }) => id !== task.id)]}
          onChange={(predecessorId) => edit(place, { predecessorId })}
        />
      ),
    },
    choice('Type', 'type', linkTypeOptions, 178),
    text('Lag', 'lag', 80),
  ];
  return (
    <RowTable
      label="Predecessors"
      staying={1}
      columns={columns}
      rows={predecessors}
      onChange={(rows) => change({ predecessors: rows })}
      addLabel="Add predecessor"
      newRow={newPredecessorRow}
      empty={noneYet('predecessors', 'Press Add predecessor for the first one.')}
    />
  );
}

/** What is typed stays until the field is left, as "12" begins with a number that may be none of a task. */
function TaskIdInput({ value, onChange, ...input }: TextInputProps) {
  // Null while nobody types, and then the number from the form shows. Without the draft, typing
  // the "1" of "12" where row 1 is a summary task would clear the id, and the field would go blank
  // before the "2".
  const [draft, setDraft] = useState<string | null>(null);
  return (
    <TextInput
      {...input}
      inputMode="numeric"
      value={draft ?? value}
      onChange={(typed) => {
        // The form follows each keystroke, so "12" looks up row 1 and then row 12, and the name
        // beside it changes along. On leaving the field the draft is dropped, and a number that
        // found no task disappears.
        setDraft(typed);
        onChange(typed);
      }}
      onBlur={() => setDraft(null)}
    />
  );
}

/**
 * Has the same empty id that `taskWithNumber` gives, so choosing it takes the task out of the row.
 */
const none: ListEntry = { id: '', label: '—' };

/** All tasks of the outline, each with its task ID. */
const taskEntries = remembered((outline: readonly OutlineRow[]): readonly ListEntry[] =>
  outline.flatMap((row, place) =>
    row.kind === 'activity' ? { id: row.id, label: `${place + 1} ${row.activity.name}` } : [],
  ),
);
