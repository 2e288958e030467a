/*
 * Shows the units or the cost of a project by period, with rows for resources or for activities.
 * The two exported components differ only in the value of by. UsageSpreadsheet waits for a
 * schedule; ProjectUsage then reads the choices, has usageByPeriod work out the sheet and passes
 * it to UsageTable, or explains why there is nothing to show.
 */
import { useDeferredValue, useMemo } from 'react';
import { oneOf } from '../../basics/shapes';
import { type UsageOptions, usageByPeriod } from '../../core/cost/usage';
import { formatNumber } from '../../core/fields/display';
import type { Schedule } from '../../core/schedule/schedule';
import { WindowPane } from '../../panes/window-pane';
import { prefsStore } from '../../state/prefs-store';
import { projectStore } from '../../state/project-store';
import { useWindowChoice } from '../../state/window-choice';
import { CheckBox, type Choice, Select } from '../../ui/controls/choices';
import './usage.css';
import { noneYet } from '../../ui/controls/empty-list';
import { UsageTable } from './usage-table';

export function ResourceUsageSpreadsheet() {
  return <UsageSpreadsheet by="resource" />;
}

export function ActivityUsageSpreadsheet() {
  return <UsageSpreadsheet by="activity" />;
}

type By = UsageOptions['by'];

/** How the units or the cost of the project fall into periods, by resource or by activity. */
function UsageSpreadsheet({ by }: { by: By }) {
  // An edit shows in the table first: spreading a large project takes longer.
  const schedule = useDeferredValue(projectStore.useValue((state) => state.schedule));
  // Nothing is drawn without a schedule. The split lets ProjectUsage call its hooks
  // unconditionally with a schedule at hand, as React demands the same hooks at each render.
  return schedule && <ProjectUsage by={by} schedule={schedule} />;
}

const titles: Record<By, string> = {
  resource: 'Resource Usage Spreadsheet',
  activity: 'Activity Usage Spreadsheet',
};
const measures: readonly Choice<UsageOptions['measure']>[] = [
  ['units', 'Units'],
  ['cost', 'Cost'],
];
const calendarSteps: readonly Choice<UsageOptions['step']>[] = [
  ['month', 'Month'],
  ['week', 'Week'],
];
const allSteps: typeof calendarSteps = [['financial', 'Financial Period'], ...calendarSteps];
/**
 * The limit given to usageByPeriod. The sheet's rowCount may exceed it: at 1800, a note says that
 * the first 1500 of 1800 rows are shown.
 */
const mostRows = 1500;

function ProjectUsage({ by, schedule }: { by: By; schedule: Schedule }) {
  const [measure, setMeasure] = useWindowChoice('measure', oneOf(measures.map(([id]) => id)), 'units');
  // Accepts the financial step even if this project does not offer it; that is settled below.
  const [wantedStep, setStep] = useWindowChoice('step', oneOf(allSteps.map(([id]) => id)), 'month');
  const [rows, setRows] = useWindowChoice('rows', oneOf(['all', 'selected']), 'all');
  // With the tick set but no activity selected, selected stays undefined and the sheet covers the
  // whole project.
  const isForSelected = rows === 'selected';
  // A missing list of financial periods and an empty one both leave only month and week.
  const steps = schedule.financialPeriods?.length ? allSteps : calendarSteps;
  // A wanted financial step falls back to month where the project has no such periods. The stored
  // choice is not overwritten, so it takes effect again once there are some.
  const step = steps.some(([known]) => known === wantedStep) ? wantedStep : 'month';
  // Without the tick, another selection changes nothing here.
  const selected = useDeferredValue(
    projectStore.useValue(({ selectedActivities }) =>
      isForSelected && selectedActivities.size > 0 ? selectedActivities : undefined,
    ),
  );
  const dateForm = prefsStore.useValue(({ dateFormat }) => dateFormat);
  // Spreading is the costly step, so it is repeated only when an input changes. Schedule and
  // selection both arrive deferred, which lets more urgent drawing go first.
  const sheet = useMemo(() => {
    const options = { by, step, measure, mostRows, dateForm };
    return usageByPeriod(schedule, selected ? { ...options, activityIds: selected } : options);
  }, [schedule, by, step, measure, selected, dateForm]);
  const tools = (
    <>
      <b>{titles[by]}</b>
      <Select title="Figures" value={measure} options={measures} onChange={setMeasure} />
      <Select title="Period" value={step} options={steps} onChange={setStep} />
      <CheckBox
        label="Selected activities only"
        checked={isForSelected}
        onChange={(isOn) => setRows(isOn ? 'selected' : 'all')}
      />
      <div className="spacer" />
      {sheet.isPartial && sheet.periods.length > 0 && (
        <span className="muted">Without what lies outside the financial periods</span>
      )}
      {sheet.rowCount > mostRows && (
        <span className="muted">
          The first {formatNumber(mostRows)} of {formatNumber(sheet.rowCount)} rows; the totals cover all
        </span>
      )}
    </>
  );
  // The hints are tried in order. Rows without periods mean that there is work, but no financial
  // period covers it. Without rows, the measure is asked before by, so both spreadsheets share the
  // hint about costs.
  return (
    <WindowPane tools={tools}>
      {sheet.periods.length > 0 ? (
        <UsageTable
          title={titles[by]}
          rowHead={by === 'resource' ? 'Resource' : 'Activity'}
          sheet={sheet}
          dataDate={schedule.dataDate ?? 0}
        />
      ) : (
        <p className="p6u-none muted">
          {sheet.rowCount > 0
            ? 'No financial period covers any of this work. Choose Month or Week, or add periods under Admin › Financial Period Calendar.'
            : measure === 'cost'
              ? noneYet('costs', 'Assign resources to activities, or add expenses.')
              : by === 'activity'
                ? noneYet('work', 'Assign labour or equipment to activities.')
                : noneYet('assignments', 'Assign resources to activities.')}
        </p>
      )}
    </WindowPane>
  );
}
