/*
 * Shows the metrics of checkSchedule in a grid and, for the selected one, the activities behind
 * it. A metric that arrives with pass null gets its verdict from a critical path test, which
 * starts after the dialog has painted and is merged in at render. useCriticalPath ties the verdict
 * to the schedule it was found for, so a changed schedule counts as untested until a new run ends.
 * Findings lists a limited number of activities, while its button hands on the metric's full list.
 */
import { useEffect, useEffectEvent, useMemo, useState } from 'react';
import { andMore, counted, nounFor } from '../../basics/texts';
import { showActivities } from '../../commands/activities/show-activities';
import { testCriticalPath } from '../../core/checks/critical-path';
import { type CheckMetric, checkSchedule, shareText } from '../../core/checks/schedule-check';
import { scheduleProject } from '../../core/engine/schedule-project';
import { formatNumber } from '../../core/fields/display';
import { checkRule } from '../../core/reports/metrics/check-rule';
import type { Activity } from '../../core/schedule/activity';
import { findActivity } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { codeColumn, type FittedColumn, useFittedColumns } from '../../panes/fitted-columns';
import { closeP6Dialog } from '../../state/p6-ui-store';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { ToolButton } from '../../ui/controls/tool-button';
import { afterNextPaint, runInSteps } from '../../ui/timing';
import { ActionMessage, type ActionState, useAction } from '../../ui/use-action';
import './check-schedule.css';

/** Scores the quality of the open project, and leads to the activities behind each finding. */
export function CheckScheduleDialog({ schedule }: { schedule: Schedule }) {
  const { checked, metrics: known } = checkSchedule(schedule);
  const { holds, testing } = useCriticalPath(schedule);
  // A null pass marks a metric that waits for the critical path test. While holds is null, pass
  // stays null and the value 0 is a mere filler that the columns hide. After the test, true gives
  // value 1 and a pass, false gives 0 and a fail.
  const metrics = known.map((one) => (one.pass === null ? { ...one, value: holds ? 1 : 0, pass: holds } : one));
  const untested = testing.failed ? 'Not tested' : 'Testing…';
  // The name column reads its rules from the schedule and the result column shows the waiting
  // text, so a change of either has to rebuild the columns.
  const columns = useMemo(() => [nameColumn(schedule), ...metricColumns, resultColumn(untested)], [schedule, untested]);
  const [selected, setSelected] = useState<string | null>(null);
  const metric = metrics.find(({ id }) => id === selected);
  // A pass of null does not count, so this number can still rise when the test ends.
  const passed = metrics.filter(({ pass }) => pass).length;
  return (
    <P6DialogFrame title="Check Schedule" wide>
      <p>
        {counted(formatNumber(checked), 'open activity')} checked against the 14-point assessment. <b>{passed}</b> of{' '}
        {metrics.length} metrics {nounFor(passed, 'passes', 'pass')}.
      </p>
      <Grid
        label="Metrics"
        columns={columns}
        rows={metrics}
        keyOf={({ id }) => id}
        titleOf={({ description }) => description}
        isSelected={({ id }) => id === selected}
        onSelect={({ id }) => setSelected(id)}
        isList
      />
      <ActionMessage action={testing} />
      {metric && <Findings schedule={schedule} metric={metric} />}
    </P6DialogFrame>
  );
}

/** Whether the critical path leads to the finish; null until two runs, which follow once the dialog is in view, have told. */
function useCriticalPath(schedule: Schedule): { holds: boolean | null; testing: ActionState } {
  const [tested, setTested] = useState<{ project: Schedule; holds: boolean } | null>(null);
  const testing = useAction();
  // As an effect event, this sees the current testing action without being a dependency, so the
  // effect below runs again for a new schedule and not after every render.
  const test = useEffectEvent((project: Schedule) => {
    void testing.run(async ({ isLatest }) => {
      // Without this wait the heavy runs could start before the dialog is on the screen.
      await afterNextPaint();
      const holds = await runInSteps(testCriticalPath(project, (copy) => scheduleProject(copy).schedule));
      // A run that a later one has overtaken drops its result, so it cannot replace the newer
      // verdict.
      if (isLatest()) setTested({ project, holds });
    });
  });
  useEffect(() => test(schedule), [schedule]);
  // On the first render with a new schedule the effect has not run yet and the old verdict is
  // still stored. Comparing the schedules by identity turns it into null at once.
  return { holds: tested?.project === schedule ? tested.holds : null, testing };
}

function nameColumn(schedule: Schedule): GridColumn<CheckMetric> {
  return {
    head: 'Metric',
    cell: ({ id, name }) => (
      <>
        {name} <small className="muted">{checkRule(schedule, id)}</small>
      </>
    ),
  };
}

const metricColumns: readonly GridColumn<CheckMetric>[] = [
  {
    head: 'Count / Index',
    width: 110,
    align: 'right',
    // The cell stays blank while pass is null, because the value is then only the filler 0. A
    // metric without a percentage shows its value as it is, the others show it formatted.
    cell: ({ value, percent, pass }) => (pass === null ? '' : percent === null ? value : formatNumber(value)),
  },
  { head: '%', width: 120, align: 'right', cell: shareText },
  { head: 'Threshold', width: 110, cell: ({ threshold }) => threshold },
];

/**
 * The waiting text is passed in because a null pass alone cannot tell a test that is running from
 * one that failed.
 */
function resultColumn(untested: string): GridColumn<CheckMetric> {
  return {
    head: 'Result',
    width: 90,
    cell: ({ pass }) => {
      if (pass === null) return <span className="muted">{untested}</span>;
      return pass ? <span className="good">✔ Pass</span> : <span className="bad">✖ Fail</span>;
    },
  };
}

/** More would be no list to read. */
const mostListed = 300;

function Findings({ schedule, metric }: { schedule: Schedule; metric: CheckMetric }) {
  const { name, description, activityIds } = metric;
  // An id may occur more than once in a metric, but the grid below uses it as the row key, so
  // repeats are removed first.
  const found = [...new Set(activityIds)];
  // Cutting before the lookup keeps it to mostListed ids at most, and an id that matches no
  // activity drops out. With 320 distinct ids, 300 are looked up and the line below the grid is
  // told of 20 more.
  const listed = found.slice(0, mostListed).flatMap((id) => findActivity(schedule.activities, id) ?? []);
  const columns = useFittedColumns(activityColumns, listed, activityIds);
  // Shows the activities of the whole metric, also those beyond the listed ones.
  const select = () => {
    closeP6Dialog();
    showActivities(activityIds);
  };
  return (
    <>
      <h3>
        {name}: {description}
      </h3>
      {activityIds.length === 0 ? (
        <p className="muted nothing-found">No activities to list.</p>
      ) : (
        <>
          <div className="inline">
            <ToolButton
              label={`Select these ${counted(formatNumber(activityIds.length), 'activity')}`}
              onClick={select}
            />
          </div>
          <Grid label="Activities found" columns={columns} rows={listed} keyOf={({ id }) => id} height={130} />
          {found.length > mostListed && <p className="muted">{andMore(found.length - mostListed)}</p>}
        </>
      )}
    </>
  );
}

const activityColumns: readonly FittedColumn<Activity>[] = [
  codeColumn('Activity ID', 120),
  { head: 'Activity Name', cell: ({ name }) => <span className="muted">{name}</span> },
];
