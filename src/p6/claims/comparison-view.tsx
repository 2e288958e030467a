/*
 * Lays out a finished comparison: a small table of the two issues on top, then a tab for each kind
 * of difference. The changes of an activity are flattened into one row per field before they reach
 * the grid. The tabs share one generic list, which differs by its columns, rows and empty text.
 * Nothing is compared here and nothing is changed.
 */
import { useMemo } from 'react';
import { formatDay, withShownDays } from '../../basics/dates';
import { counted } from '../../basics/texts';
import { formatDayShift } from '../../basics/time';
import type { RelationshipChange } from '../../interchange/update/compare-relationships';
import type {
  ChangedActivity,
  ComparedActivity,
  ComparedField,
  ComparedIssue,
  ScheduleComparison,
} from '../../interchange/update/compare-schedules';
import { type FittedColumn, useFittedColumns } from '../../panes/fitted-columns';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { DetailTabs } from '../../ui/controls/tabs';

/** What sets two issues of a schedule apart: the dates of the whole, and lists of all that differs. */
export function ComparisonView({ comparison }: { comparison: ScheduleComparison }) {
  // Relationships that are missing leave out their tab, while an empty list keeps the tab with a
  // count of 0. When unknown has a text, the deleted activities show their ID alone.
  const { current, added, deleted, changed, relationships, unknown } = comparison;
  // The flattening makes new objects, so it is repeated only when the list of changes is another
  // one. Other renders hand the same rows to the column fitting.
  const fields = useMemo(() => fieldsOf(changed), [changed]);
  return (
    <>
      <IssuesTable {...comparison} />
      {unknown && <p>{unknown}</p>}
      <DetailTabs
        tabs={[
          [
            `Changed (${changed.length})`,
            <Findings
              key="changed"
              columns={fieldColumns}
              rows={fields}
              empty={added.length === current.activities ? nothingInCommon : undefined}
            />,
          ],
          [`Added (${added.length})`, <Findings key="added" columns={activityColumns} rows={added} />],
          [
            `Deleted (${deleted.length})`,
            <Findings key="deleted" columns={unknown ? activityColumns.slice(0, 1) : activityColumns} rows={deleted} />,
          ],
          ...(relationships
            ? [
                [
                  `Relationships (${relationships.length})`,
                  <Findings key="relationships" columns={relationshipColumns} rows={relationships} />,
                ] as const,
              ]
            : []),
        ]}
      />
    </>
  );
}

/**
 * A missing finish shift is treated as 0, which shows no shift at all.
 */
function IssuesTable({ base, current, finishShiftDays }: ScheduleComparison) {
  return (
    <div className="grid">
      <table aria-label="Compared schedules">
        <tbody>
          <IssueRow label="Base" {...base} />
          <IssueRow label="Current" {...current} shift={finishShiftDays ?? 0} />
        </tbody>
      </table>
    </div>
  );
}

interface IssueRowProps extends ComparedIssue {
  label: string;
  shift?: number;
}

/**
 * A shift above 0 is marked bad and one below 0 good: 5 is bad, -3 is good, and 0 prints nothing.
 * The base row passes no shift and so relies on the default.
 */
function IssueRow({ label, code, dataDate, finish, activities, shift = 0 }: IssueRowProps) {
  return (
    <tr>
      <th scope="row" style={{ width: 80 }}>
        {label}
      </th>
      <td title={code}>{code}</td>
      <td style={{ width: 115 }}>DD {formatDay(dataDate)}</td>
      <td style={{ width: 190 }}>
        Finish {formatDay(finish)}{' '}
        {shift !== 0 && <b className={shift > 0 ? 'bad' : 'good'}>({formatDayShift(shift)})</b>}
      </td>
      <td style={{ width: 130 }}>{counted(activities, 'activity')}</td>
    </tr>
  );
}

/** One changed field. Only the first one of an activity names it. */
type ChangedField = ChangedActivity['changes'][0] & { activity: ComparedActivity | null };

/**
 * An activity with three changes gives three rows: the first carries the activity, the other two
 * carry null and leave the ID and name cells blank. An activity without changes gives no row.
 */
function fieldsOf(changed: readonly ChangedActivity[]): ChangedField[] {
  return changed.flatMap((activity) =>
    activity.changes.map((change, place) => ({ ...change, activity: place === 0 ? activity : null })),
  );
}

const fieldColumns: readonly FittedColumn<ChangedField>[] = [
  {
    head: 'Activity ID',
    width: 105,
    text: ({ activity }) => activity?.code ?? '',
    holder: 'strong',
    cell: ({ activity }) => activity && <b>{activity.code}</b>,
  },
  {
    head: 'Activity Name',
    cell: ({ activity }) =>
      activity && (
        <span className="muted" title={activity.name}>
          {activity.name}
        </span>
      ),
  },
  { head: 'Field', width: 145, cell: ({ field }) => field },
  { head: 'Base', cell: ({ field, before }) => shownValue(field, before) },
  {
    head: 'Current',
    // The title repeats the value, so a text cut off by the column can still be read on hover.
    cell: ({ field, after }) => {
      const text = shownValue(field, after);
      return <b title={text}>{text}</b>;
    },
  },
];

/**
 * Only the values of these fields are searched for dates. A name or a calendar that happens to
 * contain something like a date is shown as it is.
 */
const datedFields: ReadonlySet<ComparedField> = new Set([
  'Start',
  'Finish',
  'Actual Start',
  'Actual Finish',
  'Primary Constraint',
] as const);

function shownValue(field: ComparedField, text: string): string {
  return datedFields.has(field) ? withShownDays(text) : text;
}

/**
 * The ID has to stay first, because the Deleted tab takes the first column alone when the rest is
 * unknown.
 */
const activityColumns: readonly FittedColumn<ComparedActivity>[] = [
  { head: 'Activity ID', width: 180, text: ({ code }) => code, holder: 'strong', cell: ({ code }) => <b>{code}</b> },
  { head: 'Activity Name', cell: ({ name }) => name },
];

/**
 * These are plain grid columns, yet Findings takes fitted ones, so whatever a fitted column has
 * beyond them must stay optional.
 */
const relationshipColumns: readonly GridColumn<RelationshipChange>[] = [
  { head: 'Change', width: 90, cell: ({ kind }) => kind },
  { head: 'Relationship', cell: ({ pred, succ }) => `${pred} → ${succ}` },
  { head: 'Base', width: 125, cell: ({ before }) => before },
  { head: 'Current', width: 125, cell: ({ after }) => <b>{after}</b> },
];

/**
 * Shown when the count of added activities equals that of the current schedule, as with 120 added
 * out of 120: no activity was matched.
 */
const nothingInCommon = 'The two schedules have no Activity ID in common. Are they issues of the same project?';

interface FindingsProps<Row> {
  columns: readonly FittedColumn<Row>[];
  rows: readonly Row[];
  empty?: string | undefined;
}

/**
 * The default text applies when empty is undefined, which is why the Changed tab passes undefined
 * and not an empty text.
 */
function Findings<Row>({ columns, rows, empty = 'None. The two schedules agree in this.' }: FindingsProps<Row>) {
  const fitted = useFittedColumns(columns, rows, rows);
  return <Grid label="Findings" columns={fitted} rows={rows} isLong height={300} empty={empty} />;
}
