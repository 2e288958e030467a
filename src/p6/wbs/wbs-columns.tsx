/*
 * Builds the columns of the list of WBS elements, where code, name, manager and original budget
 * can be changed in the cell itself. A row is the node and depth that wbsRows gives, and the cells
 * read the rest from the schedule. A change of code, name or manager goes through edit, which
 * commits it to the project under the element's id. The manager column works on organisation
 * nodes: an element without one shows what it inherits from above.
 */
import { entryOf } from '../../basics/grouping';
import { remembered } from '../../basics/remembered';
import { commitField } from '../../commands/commit-schedule';
import { wbsBudgetSummary } from '../../core/cost/budget';
import { changeWbsElement, type WbsPatch, wbsRows } from '../../core/edits/wbs';
import { wbsPaths } from '../../core/schedule/lookups';
import { obsName, obsPath, obsTree, responsibleObs } from '../../core/schedule/obs';
import type { ObsNode, Schedule, WbsNode } from '../../core/schedule/schedule';
import { CellText, fieldsNamedBy } from '../../panes/field-columns';
import { Figure } from '../../panes/figure';
import { type Choice, Select } from '../../ui/controls/choices';
import { TextInput } from '../../ui/controls/fields';
import type { GridColumn } from '../../ui/controls/grid';
import { indentation, TreeCell } from '../../ui/controls/tree-cell';
import { focusToRetype } from '../../ui/focus';
import { OriginalBudgetInput } from '../budgets/original-budget-input';

type WbsRow = ReturnType<typeof wbsRows>[number];

/** The columns of the WBS window. The name of an element that has just been added gets the focus. */
export function wbsColumns(
  schedule: Schedule,
  activityCounts: ReadonlyMap<string | null, number>,
  unnamed: string | null,
): GridColumn<WbsRow>[] {
  const paths = wbsPaths(schedule.wbs);
  const field = fieldsNamedBy(({ node }: WbsRow) => paths.get(node.id));
  const budgetOf = ({ id }: WbsNode) => wbsBudgetSummary(schedule, id);
  // The code column widens with the indentation of the deepest element, but by 170 at most, so it
  // stays within 130 + 170 = 300 however deep the tree is.
  return [
    {
      head: 'WBS Code',
      width: 130 + Math.min(indentation(deepest(schedule.wbs)), 170),
      cell: ({ node, depth }) => (
        <TreeCell depth={depth}>
          <TextInput
            title={paths.get(node.id)}
            aria-label={`WBS Code of ${node.name}`}
            value={node.code}
            onChange={(code) => edit(node, 'WBS code', { code })}
          />
        </TreeCell>
      ),
    },
    field({ head: 'WBS Name' }, CellText, ({ node }) => ({
      ref: node.id === unnamed ? focusToRetype : undefined,
      value: node.name,
      onChange: (name) => edit(node, 'WBS name', { name }),
    })),
    { head: 'Responsible Manager', width: 190, cell: ({ node }) => <Manager schedule={schedule} element={node} /> },
    field({ head: 'Original Budget', width: 124, align: 'right' }, OriginalBudgetInput, ({ node }) => ({
      owner: node,
      budget: node.originalBudget,
    })),
    {
      head: 'Current Budget',
      width: 124,
      align: 'right',
      cell: ({ node }) => <Figure value={budgetOf(node).current} />,
    },
    {
      head: 'Planned Cost',
      width: 100,
      align: 'right',
      cell: ({ node }) => <Figure value={budgetOf(node).plannedCost} />,
    },
    { head: 'Activities', width: 82, align: 'right', cell: ({ node }) => activityCounts.get(node.id) ?? 0 },
  ];
}

/**
 * The reduce starts at 0, so an empty list gives depth 0 instead of failing.
 */
const deepest = remembered((wbs: readonly WbsNode[]) =>
  wbsRows(wbs).reduce((most, { depth }) => Math.max(most, depth), 0),
);

/**
 * The change is a function of the project that commitField hands over, not of the schedule the row
 * was drawn from. The name passed along is the code from before the edit.
 */
function edit({ id, code }: WbsNode, field: string, fields: WbsPatch): void {
  commitField((project) => changeWbsElement(project, id, fields), field, { id, name: code });
}

/** Who answers for an element: an organisation node of its own, or that of the element above it. */
function Manager({ schedule, element }: { schedule: Schedule; element: WbsNode }) {
  const { id, name, obsId } = element;
  const responsible = responsibleObs(schedule, id);
  // An empty value selects the first choice, which stands for inheriting. Its text is a dash when
  // the element has a node of its own, and otherwise the inherited name in brackets. Choosing it
  // turns '' into null, which takes the element's own node away.
  return (
    <Select
      isOneOfMany
      label={`Responsible Manager of ${name}`}
      title={obsId ? obsPath(schedule, obsId) : `Inherited: ${obsPath(schedule, responsible) || 'none'}`}
      value={obsId ?? ''}
      options={managerChoices(schedule.obs ?? noObs)(obsId ? '–' : `(${obsName(schedule, responsible) || '–'})`)}
      onChange={(chosen) => edit(element, 'WBS OBS', { obsId: chosen || null })}
    />
  );
}

/**
 * One shared list, so that managerChoices gets the same argument for each row; a [] written in the
 * cell would be a new array every time.
 */
const noObs: readonly ObsNode[] = [];

/** The choices by the text of the first one, which stands for none of its own. They are made once for all rows. */
const managerChoices = remembered((obs: readonly ObsNode[]) => {
  // Two no-break spaces per level show the tree, four at depth 2; ordinary leading spaces would
  // collapse in HTML.
  const nodes = obsTree({ obs }).map(
    ({ node, depth }): Choice<string> => [node.id, `${'\u00a0\u00a0'.repeat(depth)}${node.name}`],
  );
  // Rows differ just in the text of the first choice, so the lists are kept by that text: '–' and
  // '(Design)' make two lists over the same nodes.
  const made = new Map<string, readonly Choice<string>[]>();
  return (none: string) => entryOf(made, none, (): Choice<string>[] => [['', none], ...nodes]);
});
