/*
 * Lets the percentage, cost and units that a stored period holds for each activity be searched and
 * corrected. The search text is the only state: it narrows the activities to those the period
 * knows, and the rows read their figures from the period's actuals. Whatever is typed goes through
 * one function, which commits a single figure of a single activity, and the new figures come back
 * with the next period in the props.
 */
import { useMemo, useState } from 'react';
import { clamp, roundTo } from '../../basics/numbers';
import { commitField } from '../../commands/commit-schedule';
import { editPeriodActuals, type PeriodSums } from '../../core/edits/periods';
import type { Activity } from '../../core/schedule/activity';
import { searchActivities } from '../../core/schedule/activity-search';
import type { StoredPeriod } from '../../core/schedule/schedule';
import { AmountInput } from '../../panes/amount-input';
import { fieldsNamedBy } from '../../panes/field-columns';
import { codeColumn, type FittedColumn, useFittedColumns } from '../../panes/fitted-columns';
import { UnitsInput } from '../../panes/units-input';
import { NumberInput } from '../../ui/controls/fields';
import { Grid } from '../../ui/controls/grid';
import { SearchInput } from '../../ui/controls/search-input';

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
  // Only activities with an entry of their own in the actuals are let through. The columns rely on
  // this, as they read actuals[activity.id] without a check. The search runs again only when the
  // activities, the text or the actuals change.
  const found = useMemo(
    () => searchActivities(activities, search, mostListed, ({ id }) => Object.hasOwn(actuals, id)),
    [activities, search, actuals],
  );
  // Only the named figure is passed on, so the other two stay out of the edit. The id is made of
  // period, activity and field, such as "P1 A7 pct", so no two cells share one.
  const correct = ({ id, code }: Activity, field: keyof PeriodSums, value: number) =>
    commitField((project) => editPeriodActuals(project, period.id, id, { [field]: value }), 'Past period', {
      id: `${period.id} ${id} ${field}`,
      name: `${period.name} ${code}`,
    });
  const field = fieldsNamedBy(({ code }: Activity) => code);
  // Figures are rounded for display alone: a stored 33.3333 shows as 33.33 and keeps its digits
  // until somebody types over it.
  const columns: FittedColumn<Activity>[] = [
    codeColumn('Activity ID', 100),
    { head: 'Activity Name', cell: ({ name }) => name },
    field({ head: '% Complete', width: 98, align: 'right' }, NumberInput, (activity) => ({
      min: 0,
      max: 100,
      value: roundTo(actuals[activity.id].pct, 2),
      // Holds the value within the range even if the input lets more through: 120 becomes 100 and
      // -5 becomes 0.
      onChange: (typed) => correct(activity, 'pct', clamp(typed, 0, 100)),
    })),
    field({ head: 'Actual Cost', width: 104, align: 'right' }, AmountInput, (activity) => ({
      value: roundTo(actuals[activity.id].actualCost, 2),
      // Cost and units have no upper or lower limit here, unlike the percentage.
      onChange: (typed) => correct(activity, 'actualCost', typed),
    })),
    field({ head: 'Actual Units', width: 98, align: 'right' }, UnitsInput, (activity) => ({
      value: roundTo(actuals[activity.id].actualUnits, 2),
      onChange: (typed) => correct(activity, 'actualUnits', typed),
    })),
  ];
  // The hint below the table appears once the list is full, at 500 rows. The two texts for an
  // empty table tell a search without a match from a period without activities; blanks alone do
  // not count as a search.
  return (
    // A form of its own: Enter in a field must not store the period anew over its corrections.
    <form className="stack" onSubmit={(event) => event.preventDefault()}>
      <SearchInput title="Find activity" value={search} onChange={setSearch} />
      <Grid
        // Another search is another list, to be read from its top.
        key={search}
        label="Past period actuals"
        columns={useFittedColumns(columns, activities, activities)}
        rows={found}
        keyOf={({ id }) => id}
        isLong
        height={264}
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
