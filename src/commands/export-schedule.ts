/*
 * Offers the open schedule as a file in three formats, through commands that share one frame. The
 * frame names the file, announces the work, lets the writer of the format make the parts, saves
 * them and only then shows the status. If a writer throws, nothing is saved and no success is
 * told.
 */
import { FileCode, FileOutput, FileSpreadsheet } from 'lucide-react';
import type { Schedule } from '../core/schedule/schedule';
import { writeScheduleCsv } from '../interchange/csv';
import { writeMspXmlInSteps } from '../interchange/mspdi/write-schedule';
import { unreadableExpenses } from '../interchange/xer/write-costs';
import { exportXer as xerFileOf, xerSourceOf } from '../interchange/xer/write-schedule';
import { saveBlob } from '../platform/files';
import { projectStore } from '../state/project-store';
import type { Command } from './command';
import { announceWork, type RunSteps } from './long-work';

export const exportXer = exportSchedule({ label: 'P6 XER', icon: FileOutput }, '-vantrel.xer', (schedule) => {
  const { bytes, lostCharacters } = xerFileOf(schedule);
  // A schedule that came from an XER file can update the project it came from; any other arrives
  // in P6 as a new one.
  const done = xerSourceOf(schedule)
    ? "XER exported. In P6 use File > Import > XER and choose 'Update Existing Project' to bring the dates back."
    : 'XER exported as a new P6 project.';
  const status = [done];
  if (lostCharacters > 0)
    status.push(`${lostCharacters} character(s) that an XER file cannot hold were written as "?".`);
  const unreadable = unreadableExpenses(schedule);
  if (unreadable.length > 0) {
    // Only the first is named as an example, and without a name the bracket is left out.
    const first = unreadable[0].values['Expense Item'];
    status.push(
      `${unreadable.length} expense(s) have an amount that cannot be read${first ? ` (first: "${first}")` : ''}; ` +
        'the file keeps the amount it had, or 0 for a new expense.',
    );
  }
  return { parts: [bytes], type: 'application/octet-stream', status: status.join(' ') };
});

export const exportCsv = exportSchedule({ label: 'CSV (Excel)', icon: FileSpreadsheet }, '.csv', (schedule) => ({
  // Without the byte-order mark, Excel garbles all but plain English letters.
  parts: ['\ufeff', writeScheduleCsv(schedule)],
  type: 'text/csv',
  status: 'CSV exported.',
}));

export const exportMspdi = exportSchedule(
  { label: 'MS Project XML', icon: FileCode },
  '.xml',
  async (schedule, run) => {
    // Each part is turned into bytes as it comes; all at once would hold up the page for a second.
    const parts: Blob[] = [];
    // The parts are complete only once the run has ended, so it has to be awaited before they are
    // returned.
    await run(writeMspXmlInSteps(schedule, (part) => parts.push(new Blob([part]))));
    return {
      parts,
      type: 'application/xml',
      status:
        'Saved as Microsoft Project XML. In MS Project use File › Open, choose XML Format, and open it as a new project.',
    };
  },
);

interface ExportedFile {
  parts: BlobPart[];
  type: string;
  status: string;
}

/** The command that offers the open schedule as a file, which is named after the project. */
function exportSchedule(
  face: Pick<Command, 'label' | 'icon'>,
  ending: string,
  write: (schedule: Schedule, run: RunSteps) => ExportedFile | Promise<ExportedFile>,
): Command {
  return {
    ...face,
    enabled: ({ schedule }) => schedule !== null,
    action: 'Export',
    run: async () => {
      // The schedule is taken once, before any waiting, so edits made while the file is written do
      // not get into it.
      const { schedule, setStatus } = projectStore.getState();
      if (!schedule) return;
      // Without a project code, the XER file is called project-vantrel.xer.
      const name = `${schedule.projectCode || 'project'}${ending}`;
      // The argument is evaluated first, so the work is announced before the writer starts.
      const { parts, type, status } = await write(schedule, await announceWork(`Writing ${name}…`));
      saveBlob(name, new Blob(parts, { type }));
      setStatus(status);
    },
  };
}
