/*
 * Lists the baselines stored in the project and lets the user add, rename, update, delete and
 * assign them, and choose two more for comparison. Edits go through commit functions that are
 * given the current project, so the handlers pass on ids and not the schedule of their render.
 * Updating and deleting ask for confirmation first. After an assignment or update the store is
 * read again, to report how many activities matched if the baseline is in force.
 */
import { useState } from 'react';
import { formatDay, formatLocalDateTime } from '../../basics/dates';
import { sum } from '../../basics/numbers';
import { remembered } from '../../basics/remembered';
import { counted, firstFree } from '../../basics/texts';
import { runCommand } from '../../commands/command';
import { commitResult, commitSchedule, commitTyping, setStatusText } from '../../commands/commit-schedule';
import { assignBaseline as assignBaselineFromFile } from '../../commands/files/assign-baseline';
import { scheduleIfConfirmed } from '../../commands/questions';
import {
  assignBaseline,
  createBaseline,
  deleteBaseline,
  projectBaselineName,
  refreshBaseline,
  renameBaseline,
} from '../../core/edits/baselines';
import { formatNumber } from '../../core/fields/display';
import { commonBaseline } from '../../core/schedule/assigned-baseline';
import { openProjects } from '../../core/schedule/own-project';
import type { Schedule, StoredBaseline } from '../../core/schedule/schedule';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { SideButton } from '../../panes/dialog/side-buttons';
import { fieldColumns } from '../../panes/field-columns';
import { closeP6Dialog } from '../../state/p6-ui-store';
import { projectStore } from '../../state/project-store';
import { AddRow } from '../../ui/controls/add-row';
import { choicesByName } from '../../ui/controls/choice-lists';
import { Select } from '../../ui/controls/choices';
import { noneYet } from '../../ui/controls/empty-list';
import { Field, TextInput } from '../../ui/controls/fields';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { ToolButton } from '../../ui/controls/tool-button';

/** Keeps copies of the plan in the project, and chooses those that it is compared with. */
export function MaintainBaselinesDialog({ schedule }: { schedule: Schedule }) {
  const { baselines = [], projectCode } = schedule;
  const common = commonBaseline(schedule);
  const [selected, setSelected] = useState<string | null>(null);
  // Looked up by id on every render, so a rename or update shows at once. After a deletion it is
  // undefined, and the buttons below then get no click handler.
  const baseline = baselines.find(({ id }) => id === selected);
  const names = baselines.map(({ name }) => name);
  // The count alone can hit a name in use: if Baseline 2 of three is deleted, two remain and the
  // start number is 3, which is taken. The existing names are passed along for that reason.
  const proposal = firstFree(`${projectCode} – Baseline `, baselines.length + 1, names);
  const foot = (
    <>
      <SideButton label="Assign from file…" onClick={assignFromFile} />
      <SideButton label="Close" primary onClick={closeP6Dialog} />
    </>
  );
  return (
    <P6DialogFrame title={`Maintain Baselines – ${projectCode}`} wide foot={foot}>
      <p>
        Project baseline now: <b>{projectBaselineName(schedule)}</b>
        {common && ` (data date ${formatDay(common.dataDate) || '—'})`}
      </p>
      <div className="halves">
        <ComparisonField label="Baseline 2 (comparison)" slot="bl2" schedule={schedule} />
        <ComparisonField label="Baseline 3 (comparison)" slot="bl3" schedule={schedule} />
      </div>
      <p className="muted">
        BL2 and BL3 add columns (BL2 Start / Finish…) and can be drawn as bars from Bar Chart Options → Add bar.
      </p>
      <Grid
        label="Stored baselines"
        columns={columns}
        rows={baselines}
        keyOf={({ id }) => id}
        isSelected={({ id }) => id === selected}
        onSelect={({ id }) => setSelected(id)}
        empty={noneYet('stored baselines', 'Add one to keep a copy of the current plan.')}
        height={200}
      />
      <NewBaselineForm proposal={proposal} onAdd={setSelected} />
      <div className="inline">
        <ToolButton label="Assign as Project Baseline" primary onClick={baseline && (() => assign(baseline))} />
        <ToolButton label="Update" onClick={baseline && (() => void askToUpdate(baseline))} />
        <ToolButton label="Delete" onClick={baseline && (() => void askToDelete(baseline))} />
      </div>
    </P6DialogFrame>
  );
}

/**
 * Closes this dialog before the command starts, and does not wait for the command to end.
 */
function assignFromFile(): void {
  closeP6Dialog();
  void runCommand(assignBaselineFromFile);
}

/**
 * Typing in the name column renames the baseline in the project directly. The last argument
 * includes the id, so it differs between baselines while the label stays the same. A change
 * without a name is taken as an empty one.
 */
const { text } = fieldColumns<StoredBaseline>(
  ({ id }, { name = '' }) =>
    commitTyping((project) => renameBaseline(project, id, name), 'Rename baseline', `Rename baseline ${id}`),
  'name',
);

const columns: readonly GridColumn<StoredBaseline>[] = [
  text('Baseline Name', 'name'),
  { head: 'Data Date', width: 90, cell: ({ dataDate }) => formatDay(dataDate) },
  {
    head: 'Stored',
    width: 170,
    // A date that cannot be parsed gives NaN, which is not greater than 0, so it reads "from a
    // file", as does a date at or before the start of 1970.
    cell: ({ createdAt }) => (Date.parse(createdAt) > 0 ? formatLocalDateTime(createdAt) : 'from a file'),
  },
  { head: 'Activities', width: 86, align: 'right', cell: ({ dates }) => formatNumber(countOf(dates)) },
];

/**
 * Counts the activities that have dates in the baseline, and remembers the count for a `dates`
 * object so that renders need not list its keys again.
 */
const countOf = remembered((dates: StoredBaseline['dates']) => Object.keys(dates).length);

interface ComparisonFieldProps {
  label: string;
  slot: 'bl2' | 'bl3';
  schedule: Schedule;
}

function ComparisonField({ label, slot, schedule: { baselines = [], compareBaselines } }: ComparisonFieldProps) {
  // An assigned id that no stored baseline has any more shows as "(none)".
  const chosen = baselines.find(({ id }) => id === compareBaselines?.[slot]);
  // Spreads the old assignments first, so that setting BL2 keeps BL3 and the other way round.
  // Choosing "(none)" stores null.
  const choose = (id: string) =>
    void commitSchedule(
      (project) => ({ ...project, compareBaselines: { ...project.compareBaselines, [slot]: id || null } }),
      `Assign ${slot.toUpperCase()}`,
    );
  return (
    <Field label={label}>
      <Select value={chosen?.id ?? ''} options={choicesByName(baselines, '(none)')} onChange={choose} />
    </Field>
  );
}

/**
 * The message follows only a commit that went through, because it reads its counts from the store.
 */
function assign({ id, name }: StoredBaseline): void {
  if (commitSchedule((project) => assignBaseline(project, id), `Assign baseline ${name}`)) sayIfInForce(id);
}

/**
 * Nothing is changed unless the question is confirmed. The refresh then works on the project as it
 * is at the commit, which may have changed while the question was open.
 */
async function askToUpdate({ id, name }: StoredBaseline): Promise<void> {
  if (!(await scheduleIfConfirmed(`Overwrite ${name} with the current plan?`))) return;
  if (commitSchedule((project) => refreshBaseline(project, id), 'Update baseline')) sayIfInForce(id);
}

function sayIfInForce(id: string): void {
  // Read from the store and not from the dialog's prop, which still holds the schedule from before
  // the commit.
  const { schedule } = projectStore.getState();
  // Keeps the baseline details of each open project that has this baseline in force. The list is
  // empty when a stored baseline is updated that no open project uses, and then nothing is said.
  const inForce = openProjects(schedule!).flatMap(({ baselineInfo }) =>
    baselineInfo?.baselineId === id ? baselineInfo : [],
  );
  if (inForce.length === 0) return;
  const [{ name }] = inForce;
  // Adds up over the open projects: 40 matched in one and 25 in another are reported as 65.
  const [matched, missing] = [sum(inForce.map((one) => one.matched)), sum(inForce.map((one) => one.missing))];
  const counts = `${counted(formatNumber(matched), 'activity')} matched, ${formatNumber(missing)} without baseline dates`;
  setStatusText(`Project baseline is now ${name}: ${counts}.`);
}

async function askToDelete({ id, name }: StoredBaseline): Promise<void> {
  if (!(await scheduleIfConfirmed(`Delete ${name}?`))) return;
  commitSchedule((project) => deleteBaseline(project, id), 'Delete baseline');
}

interface NewBaselineFormProps {
  /** The name that it gets when none is typed. */
  proposal: string;
  /**
   * Called with the new baseline's id; the dialog selects it, so that it can be assigned right
   * away.
   */
  onAdd: (id: string) => void;
}

function NewBaselineForm({ proposal, onAdd }: NewBaselineFormProps) {
  const [name, setName] = useState('');
  const add = () => {
    // Blanks around the name are dropped, and a name of nothing but blanks falls back to the
    // proposal. If the commit gives no result, the typed name stays in the field.
    const result = commitResult((project) => createBaseline(project, name.trim() || proposal), 'Add baseline');
    if (!result) return;
    setName('');
    onAdd(result.baseline.id);
  };
  return (
    <AddRow className="field-row" action="Add (copy of current project)" canAdd onAdd={add}>
      <Field label="Name of a new baseline">
        <TextInput placeholder={proposal} value={name} onChange={setName} />
      </Field>
    </AddRow>
  );
}
