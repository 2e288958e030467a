/*
 * Reads a chosen spreadsheet, previews its effect on the project and commits that preview as one
 * edit. The file goes through readTable into the table state, useImportPreview compares it with
 * the schedule, and Import stores the schedule the preview already holds instead of comparing
 * again. Two separate actions report to the user: one for reading the file, one for the
 * comparison.
 */
import { useState } from 'react';
import { messageOf } from '../../basics/errors';
import { counted } from '../../basics/texts';
import { runCommand } from '../../commands/command';
import { commitSchedule, setStatusText } from '../../commands/commit-schedule';
import { exportLayoutToExcel } from '../../commands/files/export-to-excel';
import type { Schedule } from '../../core/schedule/schedule';
import { FileField } from '../../panes/dialog/file-field';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { SideAnswers, SideButton, SideGap } from '../../panes/dialog/side-buttons';
import { closeP6Dialog } from '../../state/p6-ui-store';
import { CheckBox } from '../../ui/controls/choices';
import { ActionMessage, type Running, showing, useAction } from '../../ui/use-action';
import { ImportPreviewTable } from './import-preview-table';
import { type ChosenTable, useImportPreview } from './use-import-preview';

/** Shows what a spreadsheet would change in the open project, and takes it in as one edit. */
export function ExcelImportDialog({ schedule }: { schedule: Schedule }) {
  const [table, setTable] = useState<ChosenTable | null>(null);
  const [addNew, setAddNew] = useState(false);
  const reading = useAction();
  const { preview, isCurrent, comparing } = useImportPreview(schedule, table, addNew);
  // An older preview stays on screen while a newer one is made, so isCurrent keeps an outdated
  // result from being imported. The sum blocks an import without effect: 0 changes and 0 added
  // leave the button disabled.
  const canImport = isCurrent && preview !== null && preview.changes + preview.added > 0;

  const choose = (file: File) =>
    reading.run(async (running) => {
      const read = await readTable(file, running);
      // If another file is chosen while this one is still being read, the late result must not
      // replace the newer choice.
      if (running.isLatest()) setTable(read);
    });
  const importTable = () => {
    if (!canImport) return;
    const { table: source, updated, added, changes, moved } = preview;
    // The edit ignores the project it could be given and returns the finished schedule, so it must
    // have been made from the current project; canImport ensures that. If the commit does not
    // succeed, the dialog stays open with its preview.
    if (!commitSchedule(() => preview.schedule, `Import ${source.name}`)) return;
    const counts = `${counted(updated, 'activity')} updated, ${added} added, ${counted(changes, 'value')} changed`;
    setStatusText(`Imported ${source.name}: ${counts}. ${moved && `${moved} `}Press F9 to reschedule.`);
    closeP6Dialog();
  };

  const foot = (
    <>
      <SideAnswers label="Import" kind="ok" disabled={!canImport} onClick={importTable} />
      <SideGap />
      <SideButton label="Export current layout…" onClick={() => void runCommand(exportLayoutToExcel)} />
    </>
  );
  return (
    <P6DialogFrame title="Import from Excel" wide foot={foot}>
      <p>
        Updates activities from a spreadsheet, matched by <b>Activity ID</b>, as P6's Excel import does. The first row
        holds column titles as they appear in Columns (Activity Name, Original Duration, Actual Start…). Export the
        current layout, edit it in Excel and import it back.
      </p>
      <FileField label="Spreadsheet (.xlsx, .csv)" accept=".xlsx,.csv,.txt" onChoose={(file) => void choose(file)} />
      <CheckBox label="Add activities whose Activity ID is not in the project" checked={addNew} onChange={setAddNew} />
      <ActionMessage action={reading} />
      <ActionMessage action={comparing} />
      {preview && <ImportPreviewTable preview={preview} />}
    </P6DialogFrame>
  );
}

async function readTable(file: File, { say }: Running): Promise<ChosenTable> {
  try {
    // The reader is loaded on demand, when a file is first chosen. As the import stands inside the
    // try, a failed load is also reported with the file's name.
    const { readSpreadsheetInSteps } = await import('../../interchange/sheets/read-spreadsheet');
    const bytes = new Uint8Array(await file.arrayBuffer());
    const table = await showing(say, 'Reading…', readSpreadsheetInSteps(file.name, bytes));
    // The name goes with the table because the preview's caption, the edit's title and the status
    // text use it.
    return { ...table, name: file.name };
  } catch (cause) {
    throw new Error(`Could not read ${file.name}: ${messageOf(cause)}`, { cause });
  }
}
