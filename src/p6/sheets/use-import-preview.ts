import { useEffect, useEffectEvent, useState } from 'react';
import { movedStarts } from '../../commands/activities/moved-starts';
import { type ActivityImportResult, importActivityRowsInSteps } from '../../core/fields/import-cells';
import type { Schedule } from '../../core/schedule/schedule';
import type { SpreadsheetTable } from '../../interchange/sheets/read-spreadsheet';
import { type ActionState, showing, useAction } from '../../ui/use-action';

/** A table with the name of its file. */
export interface ChosenTable extends SpreadsheetTable {
  name: string;
}

/** What an import would come to, with all that it was worked out from. */
export interface ImportPreview extends ActivityImportResult {
  project: Schedule;
  table: ChosenTable;
  addNew: boolean;
  /** What it would do to starts. */
  moved: string;
}

interface PreviewState {
  preview: ImportPreview | null;
  /** False while the project, the table or the choice has changed and the new preview is still being made. */
  isCurrent: boolean;
  comparing: ActionState;
}

/** Makes the preview anew whenever the project, the table or the choice changes. */
export function useImportPreview(project: Schedule, table: ChosenTable | null, addNew: boolean): PreviewState {
  const [preview, setPreview] = useState<ImportPreview | null>(null);
  const comparing = useAction();
  const compare = useEffectEvent((basis: Pick<ImportPreview, 'project' | 'table' | 'addNew'>) => {
    const { header, rows, hasDecimalCommas } = basis.table;
    void comparing.run(async ({ say, isLatest }) => {
      const steps = importActivityRowsInSteps(basis.project, header, rows, { addNew: basis.addNew, hasDecimalCommas });
      const result = await showing(say, 'Comparing with the project…', steps);
      if (isLatest()) setPreview({ ...basis, ...result, moved: movedStarts(basis.project, result.schedule) });
    });
  });
  useEffect(() => {
    if (table) compare({ project, table, addNew });
  }, [project, table, addNew]);
  const isCurrent = preview?.project === project && preview.table === table && preview.addNew === addNew;
  return { preview, isCurrent, comparing };
}
