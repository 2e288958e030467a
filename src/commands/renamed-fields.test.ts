/*
 * Checks that what is kept outside of a project, such as filters, columns, grouping and sorting,
 * still finds its fields after code types and user fields are renamed. The function seen gathers
 * what the table, the task sheet, levelling and the dashboard make of the project, and its result
 * must stay equal through the renames and their undo. The settings live in two layout stores and
 * keep the old names, while the renames go through commitSchedule, which gives each of them one
 * undo step.
 */
import { expect, test } from 'vitest';
import { renameCodeType, withCodeTypeEdit } from '../core/edits/code-type-edits';
import { collectActivityCodeTypes } from '../core/edits/code-types';
import { levelingComparator } from '../core/engine/leveling-order';
import { cellText } from '../core/fields/column';
import { columnContext } from '../core/fields/column-context';
import { columnsBeside, columnsFor } from '../core/fields/columns';
import { dimensionValues } from '../core/reports/progress/dimensions';
import { applySlices } from '../core/reports/progress/slices';
import { exampleProject } from '../core/schedule/example-project.fixture';
import { applyEditedFields, editedFieldsOf } from '../core/tasks/project/custom-fields';
import { mspUiStore } from '../state/msp-ui-store';
import { p6LayoutStore } from '../state/p6-layout-store';
import { projectStore } from '../state/project-store';
import { tableRows, visibleColumns } from '../state/table-rows';
import { sheetColumns, sheetContext, sheetRows } from '../state/task-sheet';
import { commitSchedule } from './commit-schedule';

/**
 * Area, Crew, Trade and Rank differ enough between the activities that a filter, group or sort
 * which lost its field would change the result. Double tests the name inside a formula: Gate has
 * rank 3 and so shows 6.
 */
const project = exampleProject(
  {
    Gate: { codes: { Area: 'SITE', Crew: 'N' }, userFields: { Trade: 'Steel', Rank: '3' } },
    Wall: { codes: { Area: 'SITE', Crew: 'S' }, userFields: { Trade: 'Masonry', Rank: '1' } },
    Desk: { codes: { Area: 'OFFICE', Crew: 'S' }, userFields: { Trade: 'Masonry', Rank: '2' } },
    Door: { codes: { Area: 'SITE', Crew: 'N' }, userFields: { Trade: 'Masonry', Rank: '2' } },
  },
  [],
  {
    udfDefs: [
      { name: 'Rank', type: 'number' },
      { name: 'Double', type: 'number', formula: '[Rank] * 2' },
    ],
  },
);

const schedule = () => projectStore.getState().schedule!;

/** What a planner sees of a project through all that is kept outside of it. */
function seen() {
  const context = columnContext(schedule());
  const columns = visibleColumns();
  const sheet = sheetContext()!;
  const tasks = sheetRows().filter(({ kind }) => kind === 'task');
  // These keys and the slices below keep the first names on purpose, also when seen is called
  // after a rename. Crew runs downwards, so S comes before N, and Rank settles ties: Wall 1 and
  // Desk 2, then Door 2 and Gate 3.
  const priorities = [{ field: 'code:Crew', desc: true }, { field: 'udf:Rank' }];
  // Three of the four activities lie in SITE. Desk is left out, so the dashboard counts 3.
  const part = applySlices(schedule(), [{ dimension: 'code:Area', values: ['SITE'] }]);
  return {
    table: tableRows().rows.map((row) =>
      row.kind === 'band' ? row.label : columns.map((one) => cellText(one, row.activity, context)).join(' '),
    ),
    sheet: tasks.map((row) => [row.a!.code, sheetColumns().at(-1)!.text(row, sheet)].join(' ')),
    leveled: schedule()
      .activities.toSorted(levelingComparator({ priorities }, schedule()))
      .map(({ code }) => code),
    dashboard: [part.activities.length, ...dimensionValues(part, 'user:Trade')],
  };
}

const renameType = (from: string, to: string) =>
  commitSchedule((now) => {
    // The types are collected from the schedule that is being committed, so a second rename works
    // on the result of the first. A name that no type has would fail here.
    const types = collectActivityCodeTypes(now);
    return withCodeTypeEdit(now, types, renameCodeType(types.find(({ name }) => name === from)!, to));
  }, 'Rename');

function renameFields(names: Record<string, string>): void {
  const opened = editedFieldsOf(schedule());
  // Fields that the map does not mention keep their name. The opened list goes along unchanged, as
  // the state against which the edited one is compared.
  const edited = opened.map((one) => ({ ...one, now: { ...one.now, name: names[one.now.name] ?? one.now.name } }));
  commitSchedule((now) => applyEditedFields(now, opened, edited), 'Custom Fields');
}

test('filters, layouts, dashboards, formulas and levelling hold through new names, and through their undo', () => {
  projectStore.getState().setSchedule(project);
  const rules = [{ field: 'code:Area', op: 'eq', value: 'SITE' } as const];
  // The layout below refers to this filter by its id, while the rule inside refers to the code
  // type by name; it is the rule that a rename puts to the test.
  p6LayoutStore.setState({ customFilters: [{ id: 'site', name: 'Site', match: 'all', rules }] });
  p6LayoutStore.getState().set({
    columns: ['code', 'code:Area', 'user:Trade', 'user:Double'].map((id) => ({ id })),
    groupBy: 'code:Crew',
    sort: [{ field: 'user:Rank' }],
    filters: ['site'],
  });
  // The sheet writes udf: where the table writes user:, and both mean the same user field.
  const masonry = { join: 'and', field: 'udf:Trade', test: 'contains', value: 'Masonry' } as const;
  mspUiStore.setState({
    customFilters: [{ name: 'Masonry', rows: [masonry] }],
    customFilter: 'Masonry',
    extraCols: { entry: ['udf:Trade'] },
  });
  const before = seen();
  // Door and Gate stand under N by rank, 2 before 3, and Wall alone under S, since the filter
  // drops Desk. The sheet filters by trade instead, so there Desk stays and Gate goes.
  expect(before).toEqual({
    table: ['N', 'Door SITE Masonry 4', 'Gate SITE Steel 6', 'S', 'Wall SITE Masonry 2'],
    sheet: ['Desk Masonry', 'Door Masonry', 'Wall Masonry'],
    leveled: ['Wall', 'Desk', 'Door', 'Gate'],
    dashboard: [3, 'Masonry', 'Steel'],
  });

  renameType('Area', 'Zone');
  renameType('Crew', 'Team');
  renameFields({ Trade: 'Subcontractor', Rank: 'Order' });
  expect(seen()).toEqual(before);
  // The values are the same but the headings are not: labels follow the new names, even though the
  // layout was set with the old ones.
  expect(visibleColumns().map(({ label }) => label)).toEqual(['Activity ID', 'Zone', 'Subcontractor', 'Double']);
  expect(sheetColumns().at(-1)!.label).toBe('Subcontractor');
  // None is offered a second time beside those that the layout has.
  const kept = p6LayoutStore.getState().layout.columns.map(({ id }) => id);
  const offered = columnsBeside(columnsFor(schedule()), kept).filter(({ id }) => !kept.includes(id));
  expect(offered.filter(({ label }) => ['Zone', 'Subcontractor'].includes(label))).toEqual([]);

  // Three steps, for Area, for Crew, and for Trade and Rank together, which were one commit. The
  // old keys must hold at each stage between, when some fields have their new names and others
  // their old ones.
  for (let steps = 0; steps < 3; steps++) {
    projectStore.getState().undo();
    expect(seen()).toEqual(before);
  }
  expect(schedule()).toEqual(project);
});

test('a layout that knows a field by several names shows it once, where its name of today stands', () => {
  projectStore.getState().setSchedule(project);
  renameType('Area', 'Zone');
  renameFields({ Trade: 'Craft' });
  // After the rename, code:Area and code:Zone mean one field. The entry with the present name
  // keeps its place, so the first of the three columns drops out.
  p6LayoutStore.getState().set({ columns: ['code:Area', 'code', 'code:Zone'].map((id) => ({ id })) });
  mspUiStore.setState({ extraCols: { entry: ['udf:Trade', 'udf:Craft'] } });
  expect(visibleColumns().map(({ id }) => id)).toEqual(['code', 'code:Zone']);
  expect(sheetColumns().filter(({ udf }) => udf === 'Craft')).toHaveLength(1);
  // Two undos take back both renames. Area is the present name again, so now its entry in front is
  // shown and that of Zone drops out.
  projectStore.getState().undo();
  projectStore.getState().undo();
  expect(visibleColumns().map(({ id }) => id)).toEqual(['code:Area', 'code']);
});
