import { useState } from 'react';
import { changedAt } from '../../../basics/lists';
import { remembered } from '../../../basics/remembered';
import type { RelationshipType } from '../../../core/schedule/activity';
import { findActivity } from '../../../core/schedule/lookups';
import type { OutlineRow } from '../../../core/schedule/outline';
import { newPredecessorRow, type PredecessorRow } from '../../../core/tasks/information/predecessor-rows';
import { currentOutlineRows, rowNumberMaps } from '../../../core/tasks/outline/outline-rows';
import { type Choice, Select } from '../../../ui/controls/choices';
import { Chooser } from '../../../ui/controls/chooser';
import { noneYet } from '../../../ui/controls/empty-list';
import { TextInput } from '../../../ui/controls/fields';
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
  const edit = (place: number, fields: Partial<PredecessorRow>) =>
    change({ predecessors: changedAt(predecessors, place, fields) });
  const taskWithNumber = (typed: string) => {
    const row = outline[Number(typed) - 1];
    return row?.kind === 'activity' ? row.id : '';
  };
  const nameOf = (id: string) => findActivity(schedule.activities, id)?.name ?? id;
  const columns: GridColumn<PredecessorRow>[] = [
    {
      head: 'ID',
      width: 54,
      cell: (row, place) => (
        <TaskIdInput
          value={String(rowNumbers.get(row.predecessorId) ?? '')}
          onChange={(typed) => edit(place, { predecessorId: taskWithNumber(typed) })}
        />
      ),
    },
    {
      head: 'Task Name',
      width: 250,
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
    {
      head: 'Type',
      width: 178,
      cell: (row, place) => (
        <Select title="Type" value={row.type} options={linkTypeOptions} onChange={(type) => edit(place, { type })} />
      ),
    },
    {
      head: 'Lag',
      width: 80,
      cell: (row, place) => <TextInput title="Lag" value={row.lag} onChange={(lag) => edit(place, { lag })} />,
    },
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
function TaskIdInput({ value, onChange }: { value: string; onChange: (typed: string) => void }) {
  const [draft, setDraft] = useState<string | null>(null);
  return (
    <TextInput
      title="ID"
      inputMode="numeric"
      value={draft ?? value}
      onChange={(typed) => {
        setDraft(typed);
        onChange(typed);
      }}
      onBlur={() => setDraft(null)}
    />
  );
}

const none: ListEntry = { id: '', label: '—' };

/** All tasks of the outline, each with its task ID. */
const taskEntries = remembered((outline: readonly OutlineRow[]): readonly ListEntry[] =>
  outline.flatMap((row, place) =>
    row.kind === 'activity' ? { id: row.id, label: `${place + 1} ${row.activity.name}` } : [],
  ),
);
