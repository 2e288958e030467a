import { useMemo, useState } from 'react';
import { clamp, roundTo } from '../../basics/numbers';
import { commitField } from '../../commands/commit-schedule';
import { editPeriodActuals, type PeriodActuals } from '../../core/edits/periods';
import type { Activity } from '../../core/schedule/activity';
import { searchActivities } from '../../core/schedule/activity-search';
import type { StoredPeriod } from '../../core/schedule/schedule';
import { NumberInput, TextInput } from '../../ui/controls/fields';
import { Grid, type GridColumn } from '../../ui/controls/grid';

/** As many rows as somebody may look through. */
const mostListed = 500;

interface PeriodCorrectionsProps {
  activities: readonly Activity[];
  period: StoredPeriod;
}

/** What a stored period says of each activity, to be corrected there. */
export function PeriodCorrections({ activities, period }: PeriodCorrectionsProps) {
  const { actuals } = period;
  const [search, setSearch] = useState('');
  const found = useMemo(
    () => searchActivities(activities, search, mostListed, ({ id }) => Object.hasOwn(actuals, id)),
    [activities, search, actuals],
  );
  const figure = (head: string, width: number, field: keyof PeriodActuals, most?: number): GridColumn<Activity> => ({
    head,
    width,
    align: 'right',
    cell: ({ id, code }) => (
      <NumberInput
        min={0}
        {...(most && { max: most })}
        title={`${head} of ${code}`}
        value={roundTo(actuals[id][field], 2)}
        onChange={(typed) => {
          const change = { [field]: clamp(typed, 0, most ?? Number.POSITIVE_INFINITY) };
          commitField((project) => editPeriodActuals(project, period.id, id, change), 'Past period', {
            id: `${period.id} ${id} ${field}`,
            name: `${period.name} ${code}`,
          });
        }}
      />
    ),
  });
  const columns: GridColumn<Activity>[] = [
    { head: 'Activity ID', width: 110, cell: ({ code }) => code },
    { head: 'Activity Name', cell: ({ name }) => name },
    figure('% Complete', 90, 'pct', 100),
    figure('Actual Cost', 110, 'actualCost'),
    figure('Actual Units', 100, 'actualUnits'),
  ];
  return (
    // A form of its own: Enter in a field must not store the period anew over its corrections.
    <form className="stack" onSubmit={(event) => event.preventDefault()}>
      <TextInput type="search" title="Find activity" placeholder="Find activity" value={search} onChange={setSearch} />
      <Grid
        // Another search is another list, to be read from its top.
        key={search}
        label="Past period actuals"
        columns={columns}
        rows={found}
        keyOf={({ id }) => id}
        isLong
        height={290}
        empty={
          search.trim() ? 'No activity has this in its ID or name.' : 'The period holds no activity of the project.'
        }
      />
      {found.length === mostListed && (
        <p className="muted">The first {mostListed} activities are listed; search for others.</p>
      )}
    </form>
  );
}
