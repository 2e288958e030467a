import { FileCode, FileOutput, FileSpreadsheet } from 'lucide-react';
import type { Schedule } from '../core/schedule/schedule';
import { writeScheduleCsv } from '../interchange/csv';
import { writeMspXml } from '../interchange/mspdi/write-schedule';
import { exportXer as xerFileOf, xerSourceOf } from '../interchange/xer/write-schedule';
import { saveBlob } from '../platform/files';
import { projectStore } from '../state/project-store';
import { afterNextPaint } from '../ui/timing';
import type { Command } from './command';

export const exportXer = exportSchedule({ label: 'P6 XER', icon: FileOutput }, '-vantrel.xer', (schedule) => {
  const { bytes, lostCharacters } = xerFileOf(schedule);
  const done = xerSourceOf(schedule)
    ? "XER exported. In P6 use File > Import > XER and choose 'Update Existing Project' to bring the dates back."
    : 'XER exported as a new P6 project.';
  const loss = ` ${lostCharacters} character(s) that an XER file cannot hold were written as "?".`;
  return { content: bytes, type: 'application/octet-stream', status: lostCharacters > 0 ? done + loss : done };
});

export const exportCsv = exportSchedule({ label: 'CSV (Excel)', icon: FileSpreadsheet }, '.csv', (schedule) => ({
  // Without the byte-order mark, Excel garbles all but plain English letters.
  content: `\ufeff${writeScheduleCsv(schedule)}`,
  type: 'text/csv',
  status: 'CSV exported.',
}));

export const exportMspdi = exportSchedule({ label: 'MS Project XML', icon: FileCode }, '.xml', (schedule) => ({
  content: writeMspXml(schedule),
  type: 'application/xml',
  status:
    'Saved as Microsoft Project XML. In MS Project use File › Open, choose XML Format, and open it as a new project.',
}));

interface ExportedFile {
  content: BlobPart;
  type: string;
  status: string;
}

/** The command that offers the open schedule as a file, which is named after the project. */
function exportSchedule(
  face: Pick<Command, 'label' | 'icon'>,
  ending: string,
  write: (schedule: Schedule) => ExportedFile,
): Command {
  return {
    ...face,
    enabled: ({ schedule }) => schedule !== null,
    action: 'Export',
    run: async () => {
      const { schedule, setStatus } = projectStore.getState();
      if (!schedule) return;
      const name = `${schedule.projectCode || 'project'}${ending}`;
      setStatus(`Writing ${name}…`, true);
      await afterNextPaint();
      const { content, type, status } = write(schedule);
      saveBlob(name, content, type);
      setStatus(status);
    },
  };
}
