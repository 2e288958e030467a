/*
 * Edits the hours of the selected weekdays, by a choice of ready-made times or by typing into
 * rows. The week is a list of spans for each weekday, and the caller holds it together with the
 * selection and the typed text. A choice writes its spans into the week and drops the typed text.
 * Typing keeps the raw text and works out the week from it at each change, so that unfinished text
 * stays in its field.
 */
import { useId } from 'react';
import { weekdayNames } from '../../basics/time';
import { type Span, standardWeek } from '../../core/calendar/calendar';
import { formatWorkingSpans } from '../../core/calendar/working-hours';
import {
  isHalfTyped,
  type TimeRow,
  timeRowsOf,
  typedTimeRow,
  withTimeRows,
} from '../../core/tasks/working-time/time-rows';
import { fieldsNamedBy } from '../../panes/field-columns';
import { CheckBox, Radio } from '../../ui/controls/choices';
import { TextInput } from '../../ui/controls/fields';
import { Grid } from '../../ui/controls/grid';

/** What has been typed into the rows of times since other weekdays were selected. */
export interface TypedTimes {
  rows: TimeRow[];
  /** The week as it was before. */
  week: Span[][];
}

interface WorkWeeksPageProps {
  week: Span[][];
  onChange: (week: Span[][]) => void;
  /** The selected weekdays, Sunday being 0. */
  days: ReadonlySet<number>;
  onDays: (days: ReadonlySet<number>) => void;
  typed: TypedTimes | null;
  onTyped: (typed: TypedTimes | null) => void;
}

/** The default work week of a calendar. All selected days are given the same times. */
export function WorkWeeksPage({ week, onChange, days, onDays, typed, onTyped }: WorkWeeksPageProps) {
  const group = useId();
  // The earliest selected day stands for all of them: with Friday and Monday selected, Monday's
  // times are shown. With no day selected, Monday's are shown too.
  const first = days.size > 0 ? Math.min(...days) : 1;
  // Whoever empties a row to type it anew goes on typing.
  const isWorking = typed !== null || week[first].length > 0;
  // Typed text goes before the week's own times, because a half typed time cannot be read back
  // from the spans.
  const rows = typed?.rows ?? timeRowsOf(week[first]);
  const select = (day: number, isSelected: boolean) => {
    const next = new Set(days);
    if (isSelected) next.add(day);
    else next.delete(day);
    onDays(next);
    // Ends the typing along with the old selection. Otherwise the next key would write rows meant
    // for the earlier days into the newly selected ones.
    onTyped(null);
  };
  // All selected days get the very same array, so spans must be replaced and not changed in place.
  // With no day selected the week keeps its content.
  const set = (spans: Span[]) => {
    onChange(week.map((own, day) => (days.has(day) ? spans : own)));
    onTyped(null);
  };
  const type = (place: number, texts: Partial<Pick<TimeRow, 'from' | 'to'>>) => {
    // The week from before the first key is carried along, and each change is applied to that one.
    // What a halfway text such as "1" for "13:00" made of the week is therefore not built upon.
    const next = { week: typed?.week ?? week, rows: rows.with(place, typedTimeRow(rows[place], texts)) };
    onTyped(next);
    onChange(withTimeRows(next.week, days, next.rows));
  };
  // Makes the From and To columns alike. Their fields are disabled while the shown day is
  // nonworking, and both fields of a half typed row are marked invalid.
  const timeColumn = (head: 'From' | 'To', key: 'from' | 'to', placeholder: string) =>
    field({ head }, TextInput, (row, place) => ({
      placeholder,
      disabled: !isWorking,
      'aria-invalid': isHalfTyped(row),
      value: row[key],
      onChange: (text) => type(place, { [key]: text }),
    }));
  return (
    <div className="work-weeks">
      <div className="stack">
        <span>Select day(s):</span>
        {weekdayNames.map((name, day) => (
          <CheckBox
            key={name}
            label={name}
            hint={formatWorkingSpans(week[day], '–') || 'Nonworking'}
            checked={days.has(day)}
            onChange={(isSelected) => select(day, isSelected)}
          />
        ))}
      </div>
      <div className="stack">
        <Radio
          group={group}
          label="Use the default times for these days"
          checked={false}
          onChoose={() => set(standardWeek()[first])}
        />
        <Radio group={group} label="Set days to nonworking time" checked={!isWorking} onChoose={() => set([])} />
        <Radio
          group={group}
          label="Set day(s) to these specific working times:"
          checked={isWorking}
          onChoose={() => isWorking || set(standardWeek()[1])}
        />
        <Grid
          label="Working times"
          columns={[
            { id: 'number', head: '', width: 28, align: 'right', cell: (_, place) => place + 1 },
            timeColumn('From', 'from', '08:00'),
            timeColumn('To', 'to', '17:00'),
          ]}
          rows={rows}
        />
      </div>
    </div>
  );
}

/**
 * Made once for the module. It can stand below the component because it is first used when that
 * renders, after the module has been evaluated.
 */
const field = fieldsNamedBy<TimeRow>();
