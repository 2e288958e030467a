/*
 * A small form that takes a start, an end and a kind of period, and has the stretch between them
 * divided in one commit. The three inputs are local state and reach the project only when the
 * button is pressed. They are kept afterwards, so a further batch can start from them.
 */
import { useState } from 'react';
import type { Time } from '../../basics/time';
import { commitSchedule } from '../../commands/commit-schedule';
import type { FinancialPeriodKind } from '../../core/cost/financial-periods';
import { divideIntoPeriods } from '../../core/edits/financial-periods';
import { AddRow } from '../../ui/controls/add-row';
import { type Choice, FieldGroup, Select } from '../../ui/controls/choices';
import { DateInput, Field } from '../../ui/controls/fields';
import './period-batch.css';

const kinds: readonly Choice<FinancialPeriodKind>[] = [
  ['week', 'Week (ending Sunday)'],
  ['month', 'Month'],
  ['quarter', 'Quarter'],
];

/** Makes the financial periods of a whole stretch of time at once. */
export function PeriodBatch() {
  const [first, setFirst] = useState<Time | null>(null);
  const [last, setLast] = useState<Time | null>(null);
  const [kind, setKind] = useState<FinancialPeriodKind>('month');
  // Both dates must be set and the end must lie after the start; equal dates do not count. Both
  // begin as null, so the button is disabled at first.
  const canCreate = first !== null && last !== null && last > first;
  const create = () => {
    // Besides stopping an incomplete batch, this check tells the compiler that first and last are
    // not null below.
    if (!canCreate) return;
    commitSchedule((project) => divideIntoPeriods(project, first, last, kind), 'Batch create financial periods');
  };
  return (
    <FieldGroup label="Batch Create">
      <AddRow className="halves period-batch" action="Batch Create" canAdd={canCreate} onAdd={create}>
        <Field label="Start date">
          <DateInput title="Start date" value={first} onChange={setFirst} />
        </Field>
        <Field label="End date">
          <DateInput title="End date" value={last} onChange={setLast} />
        </Field>
        <Field label="Period">
          <Select value={kind} options={kinds} onChange={setKind} />
        </Field>
      </AddRow>
    </FieldGroup>
  );
}
