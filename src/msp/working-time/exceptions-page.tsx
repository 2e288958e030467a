/*
 * Lists the exceptions of a calendar in a grid where name, start, finish and kind can be edited in
 * place. The caller owns the list: adding, editing and removing each hand it a new array, and only
 * the key of the selected row is kept here. Dates go through withStart and withFinish, so that
 * both ends of an exception are considered together.
 */
import { useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { makeId } from '../../basics/ids';
import { monthAbbrev, type Time } from '../../basics/time';
import {
  lastExceptionDay,
  type WorkingTimeException,
  withFinish,
  withStart,
  withWorking,
} from '../../core/tasks/working-time/exceptions';
import { fieldColumns } from '../../panes/field-columns';
import { AddButton } from '../../ui/controls/add-button';
import { type Choice, Select } from '../../ui/controls/choices';
import { noneYet } from '../../ui/controls/empty-list';
import { DateInput } from '../../ui/controls/fields';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { focusToRetype } from '../../ui/focus';

interface ExceptionsPageProps {
  exceptions: WorkingTimeException[];
  /** The day that a new exception is for. */
  day: Time;
  onChange: (exceptions: WorkingTimeException[]) => void;
}

/** The exceptions of a calendar. There may be thousands. */
export function ExceptionsPage({ exceptions, day, onChange }: ExceptionsPageProps) {
  const table = useRef<HTMLDivElement>(null);
  const [current, setCurrent] = useState<string | null>(null);
  const date = new Date(day);
  const add = () => {
    const key = makeId('ex');
    // The new row must be rendered and selected before the next step can find its input by the
    // "selected" class. Without the flush the query would see the table as it was before.
    flushSync(() => {
      onChange([...exceptions, { key, name: 'Holiday', from: day, to: day, working: false, spans: [] }]);
      setCurrent(key);
    });
    // The first input in the row is that of the name, so "Holiday" can be replaced at once.
    focusToRetype(table.current!.querySelector<HTMLInputElement>('tr.selected input'));
  };
  // Replaces one row in a copy of the list. The place is the index in the exceptions as they were
  // given, so the grid's rows must keep that order.
  const edit = (place: number, exception: WorkingTimeException) => onChange(exceptions.with(place, exception));
  const { field, text } = fieldColumns<WorkingTimeException>(
    (row, fields, place) => edit(place, { ...row, ...fields }),
    'name',
  );
  // The number column widens from 28 to 40 pixels at 100 exceptions, when the numbers get a third
  // digit.
  const columns: GridColumn<WorkingTimeException>[] = [
    { id: 'number', head: '', width: exceptions.length < 100 ? 28 : 40, align: 'right', cell: (_, place) => place + 1 },
    text('Name', 'name'),
    field({ head: 'Start', width: 140 }, StartInput, (row, place) => ({
      exception: row,
      onChange: (changed) => edit(place, changed),
    })),
    field({ head: 'Finish', width: 140 }, DateInput, (row, place) => ({
      value: row.to,
      last: latestDay(row.to),
      // A finish before the start changes nothing and is answered with a text. The start day
      // itself is allowed, as an exception of one day has both ends equal. An emptied date is
      // passed over.
      onChange: (to) => {
        if (to !== null && to < row.from) return 'An exception cannot finish before its start.';
        return to !== null && edit(place, withFinish(row, to));
      },
    })),
    field({ head: 'Working', width: 120 }, Select<string>, (row, place) => ({
      value: row.working ? 'working' : 'off',
      options: kinds,
      onChange: (kind) => edit(place, withWorking(row, kind === 'working')),
    })),
  ];
  return (
    <div ref={table} className="stack">
      <Grid
        label="Exceptions"
        columns={columns}
        rows={exceptions}
        keyOf={({ key }) => key}
        isLong
        height={215}
        isSelected={({ key }) => key === current}
        onSelect={({ key }) => setCurrent(key)}
        onRemove={(row) => onChange(exceptions.filter((other) => other !== row))}
        removeLabel="Delete"
        empty={noneYet('exceptions', 'Pick a day above and add one.')}
      />
      <AddButton label={`Add exception on ${date.getUTCDate()} ${monthAbbrev(date)}`} onClick={add} />
    </div>
  );
}

const kinds: readonly Choice<'off' | 'working'>[] = [
  ['off', 'Nonworking'],
  ['working', 'Working'],
];

/**
 * Wraps a DateInput for the start, because a change of start can also concern the finish.
 */
interface StartInputProps {
  title?: string;
  exception: WorkingTimeException;
  onChange: (exception: WorkingTimeException) => void;
}

/** While a date is typed part by part it may pass beyond the finish, which comes back as long as the field is not left. */
function StartInput({ title = '', exception, onChange }: StartInputProps) {
  // The finish as it was when the typing began; null while no start is being typed.
  const [finish, setFinish] = useState<Time | null>(null);
  const type = (from: Time | null) => {
    // An emptied or incomplete date leaves the exception as it is.
    if (from === null) return;
    // Only the first change takes the finish from the exception. With 10 to 20 May, a start typed
    // as 25 May and then as 12 May is both times worked out with 20 May, whatever the first change
    // made of the finish. Leaving the field forgets it.
    setFinish(finish ?? exception.to);
    onChange(withStart(exception, from, finish ?? exception.to));
  };
  return (
    <DateInput
      title={title}
      value={exception.from}
      last={latestDay(exception.from)}
      onChange={type}
      onBlur={() => setFinish(null)}
    />
  );
}

/** What a file has brought stays valid, however late. */
function latestDay(day: Time): Time {
  // The limit is lastExceptionDay, or the day itself if that is later, so a field's own value is
  // never beyond its limit.
  return Math.max(day, lastExceptionDay);
}
