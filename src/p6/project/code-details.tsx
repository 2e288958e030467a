/*
 * Shows one row for each project code, with a list to choose its value from. Shared code types and
 * the project's own are merged into the rows, and a choice goes through editProject into the
 * schedule, whose projectCodes then supply the shown value. The name identifies a code throughout:
 * as row key, for looking up the value and for storing it.
 */
import { useMemo, useState } from 'react';
import { textOf } from '../../basics/keyed-texts';
import { unionCodeTypes } from '../../core/edits/code-types';
import { withProjectCode } from '../../core/edits/project-details';
import type { CodeType, Schedule } from '../../core/schedule/schedule';
import { fieldsNamedBy } from '../../panes/field-columns';
import { loadProjectCodeTypes } from '../../state/code-dictionaries';
import { Select } from '../../ui/controls/choices';
import { EmptyList } from '../../ui/controls/empty-list';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { codeValueChoices } from '../codes/code-value-choices';
import { editProject } from './edit-project';

/** Longer lists of values are drawn only when they are asked for. */
const mostDrawn = 100;

/**
 * One constant array, because a new `[]` at each render would make the memo below merge the types
 * again.
 */
const noTypes: readonly CodeType[] = [];

/** Classifies the project by the codes of the organisation and its own. */
export function CodeDetails({ project }: { project: Schedule }) {
  const { projectCodes } = project;
  const own = project.projectCodeTypes ?? noTypes;
  // Passed as an initialiser, so it runs once when the component mounts; types that are added
  // later show up after the next mount.
  const [shared] = useState(loadProjectCodeTypes);
  const codes = useMemo(() => unionCodeTypes(shared, own), [shared, own]);
  // A code with 100 values does not count as one of many, one with 101 does.
  const columns: GridColumn<CodeType>[] = [
    { head: 'Project Code', width: 210, cell: ({ name }) => name },
    field({ head: 'Code Value' }, Select<string>, ({ name, values }) => ({
      isOneOfMany: values.length > mostDrawn,
      value: textOf(projectCodes, name),
      options: codeValueChoices(values),
      onChange: (value) => editProject(`code ${name}`, (current) => withProjectCode(current, name, value)),
    })),
  ];
  if (codes.length === 0) {
    return <EmptyList of="project codes">Create them in Enterprise › Project Codes.</EmptyList>;
  }
  return <Grid label="Project codes" columns={columns} rows={codes} keyOf={({ name }) => name} height={300} />;
}

const field = fieldsNamedBy(({ name }: CodeType) => name);
