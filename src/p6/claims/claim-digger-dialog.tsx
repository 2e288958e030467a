/*
 * Runs a comparison of the open schedule with a chosen file or baseline, shows the result and
 * exports it as CSV. Comparing and exporting share one action, which supplies the progress text,
 * the busy state and the message. The comparison in the state feeds both the view and the export,
 * so there is nothing to export before the first one succeeds.
 */
import { useState } from 'react';
import { messageOf } from '../../basics/errors';
import { parseScheduleBytes } from '../../commands/files/read-schedule-file';
import { byId } from '../../core/schedule/lookups';
import type { Schedule, StoredBaseline } from '../../core/schedule/schedule';
import { compareWithBaselineInSteps, compareWithIssueInSteps } from '../../interchange/update/compare-open-project';
import type { ScheduleComparison } from '../../interchange/update/compare-schedules';
import { writeClaimDiggerCsvInSteps } from '../../interchange/update/comparison-csv';
import { FileField } from '../../panes/dialog/file-field';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { SideButton, SideGap } from '../../panes/dialog/side-buttons';
import { fileParts, saveBlob } from '../../platform/files';
import { closeP6Dialog } from '../../state/p6-ui-store';
import { choicesByName } from '../../ui/controls/choice-lists';
import { Select } from '../../ui/controls/choices';
import { Field } from '../../ui/controls/fields';
import { ActionMessage, type Running, showing, useAction } from '../../ui/use-action';
import { ComparisonView } from './comparison-view';

/** Compares the open project with an earlier issue of it: a file, or a stored baseline. */
export function ClaimDiggerDialog({ schedule }: { schedule: Schedule }) {
  const [comparison, setComparison] = useState<ScheduleComparison | null>(null);
  const comparing = useAction();

  // Both sources pass through here, so the rule for accepting a result is the same for a file and
  // a baseline.
  const compare = (work: (running: Running) => Promise<ScheduleComparison | null>) =>
    comparing.run(async (running) => {
      const found = await work(running);
      // A slow comparison may end after a newer one has begun, and must not replace its result. A
      // null result also leaves the comparison on show as it is.
      if (found && running.isLatest()) setComparison(found);
    });
  const save = () => {
    if (comparison) void comparing.run((running) => saveComparison(comparison, running));
  };
  const foot = (
    <>
      <SideButton label="Export CSV (Excel)" disabled={!comparison || comparing.busy} onClick={save} />
      <SideGap />
      <SideButton label="Close" primary onClick={closeP6Dialog} />
    </>
  );
  return (
    <P6DialogFrame title="Claim Digger – Schedule Comparison" width={1100} foot={foot}>
      <p className="muted">
        Compares the open project with an earlier version, field by field: activities added, deleted and changed (names,
        durations, dates, status, constraints, calendars, float) and relationships added, deleted or changed.
      </p>
      <FileField
        label="Compare with a file (XER / XML)"
        accept=".xer,.xml"
        onChoose={(file) => void compare((running) => compareWithFile(schedule, file, running))}
      />
      {!!schedule.baselines?.length && (
        <BaselineField
          baselines={schedule.baselines}
          onChoose={(baseline) => void compare((running) => compareWithBaseline(schedule, baseline, running))}
        />
      )}
      <ActionMessage action={comparing} />
      {comparison && <ComparisonView comparison={comparison} />}
    </P6DialogFrame>
  );
}

interface BaselineFieldProps {
  baselines: readonly StoredBaseline[];
  onChoose: (baseline: StoredBaseline) => void;
}

function BaselineField({ baselines, onChoose }: BaselineFieldProps) {
  // An id without a baseline is ignored.
  const choose = (id: string) => {
    const baseline = byId(baselines).get(id);
    if (baseline) onChoose(baseline);
  };
  // The value stays empty, so the field works as a menu: it never shows the choice, and the same
  // baseline can be chosen again.
  return (
    <Field label="or a stored baseline">
      <Select value="" options={choicesByName(baselines, 'Choose…')} onChange={choose} />
    </Field>
  );
}

/**
 * Gives null when the parser gives no schedule, and the dialog then keeps what it shows.
 */
async function compareWithFile(open: Schedule, file: File, { say }: Running): Promise<ScheduleComparison | null> {
  say('Reading…');
  let issue: Schedule | null;
  // The try ends before the comparison starts, so an error in comparing is not reported as a file
  // that could not be read.
  try {
    const bytes = new Uint8Array(await file.arrayBuffer());
    issue = await parseScheduleBytes(file.name, bytes, {
      run: (steps) => showing(say, 'Reading…', steps),
      purpose: 'use',
    });
  } catch (error) {
    throw new Error(`Could not read ${file.name}: ${messageOf(error)}`);
  }
  return issue && showing(say, 'Comparing…', compareWithIssueInSteps(open, issue));
}

/**
 * A baseline belongs to the open schedule, so there is no reading stage and no null result.
 */
function compareWithBaseline(open: Schedule, baseline: StoredBaseline, { say }: Running): Promise<ScheduleComparison> {
  return showing(say, 'Comparing…', compareWithBaselineInSteps(open, baseline));
}

async function saveComparison(comparison: ScheduleComparison, { say }: Running): Promise<void> {
  // Of several projects that are open as one, a file is compared with one only.
  const name = `claim-digger-${comparison.current.code}.csv`;
  // The parts are joined in the order they are added, so the mark has to go in before the first
  // row.
  const file = fileParts();
  // Without the byte-order mark, Excel garbles all but plain English letters.
  file.add('\ufeff');
  // The writer hands its text to file.add piece by piece. The blob is made after the wait, since
  // an earlier one would lack the rows still to come.
  await showing(say, `Writing ${name}…`, writeClaimDiggerCsvInSteps(comparison, file.add));
  saveBlob(name, await file.blob('text/csv'));
}
