/*
 * Joins the list of stored projects with figures read from each of them, and puts the progress or
 * failure of that reading into words. Rows appear once the list is there and are rebuilt as
 * figures arrive.
 */
import { useEffect, useState } from 'react';
import { counted } from '../../basics/texts';
import type { ActionState } from '../../ui/use-action';
import { useListedProjects } from '../stored-projects/use-listed-projects';
import { useProjectFigures } from '../stored-projects/use-project-figures';
import { listRows, type ProjectListRow, projectExtras } from './project-extras';

interface ProjectList {
  /** Undefined until the place has answered. */
  rows: readonly ProjectListRow[] | undefined;
  isReading: boolean;
  /** How far the reading is, or what has failed. */
  listing: Pick<ActionState, 'message' | 'failed'>;
  reload: () => void;
}

/** The stored projects as the window shows them. */
export function useProjectList(): ProjectList {
  const [listed, reload] = useListedProjects();
  const read = useProjectFigures(listed?.entries, projectExtras);
  const [rows, setRows] = useState<readonly ProjectListRow[]>();
  useEffect(() => {
    // The rows before are passed on to listRows. They are never set back to undefined, so a reload
    // does not empty the table.
    if (listed) setRows((before) => listRows(listed.entries, read, before));
  }, [listed, read]);

  const failure = listed?.failure ?? '';
  // A failure of the list itself outranks the progress.
  const message = failure || progressOf(listed?.entries.length ?? 0, read);
  return { rows, isReading: read.left > 0, listing: { message, failed: failure !== '' }, reload };
}

function progressOf(count: number, { left, failed }: ReturnType<typeof useProjectFigures>): string {
  // With 12 projects and 5 left, the number read is given as 7.
  if (left > 0) return `Reading ${count - left} of ${counted(count, 'project')}…`;
  return failed > 0 ? `${counted(failed, 'project')} could not be read.` : '';
}
