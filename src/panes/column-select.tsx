import type { ColumnDef } from '../core/fields/column';
import { columnsBeside, columnsFor } from '../core/fields/columns';
import { projectStore } from '../state/project-store';
import { type Choice, Select } from '../ui/controls/choices';

/** All columns of the open project to choose from, beside those that are chosen; without one, those that every project has. */
export function useColumns(chosen: readonly string[]): readonly ColumnDef[] {
  return columnsBeside(
    projectStore.useValue(({ schedule }) => columnsFor(schedule)),
    chosen,
  );
}

interface ColumnSelectProps {
  /** The id of a column. One that the project does not have stays chosen. */
  value: string;
  onChange: (id: string) => void;
  title?: string;
  /** The words for choosing no column, which is the empty id. */
  none?: string;
}

/** Chooses a column of the activities by its label. */
export function ColumnSelect({ none, ...select }: ColumnSelectProps) {
  const options = useColumns([select.value]).map(({ id, label }): Choice<string> => [id, label]);
  return <Select {...select} options={none === undefined ? options : [['', none], ...options]} />;
}
