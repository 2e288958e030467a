/*
 * Divides a total of units over the top-level WBS elements by weight and commits the result as an
 * estimate for one resource or role. The target, the total and the weights are local state, from
 * which every render derives the shares that the grid shows. Elements for which `closedElements`
 * gives a reason keep their share in the division, but the dialog reports that share as not
 * booked. Apply is disabled for as long as `missingFor` returns a text, and once the commit
 * succeeds the dialog closes and the status bar says what was booked and what was left.
 */
import { useState } from 'react';
import { sum } from '../../basics/numbers';
import { rememberedTogether } from '../../basics/remembered';
import { andMore, codeAndName, counted } from '../../basics/texts';
import { commitResult, setStatusText } from '../../commands/commit-schedule';
import { closedElements, topDownEstimate } from '../../core/cost/top-down';
import { formatNumber } from '../../core/fields/display';
import { distinctResources } from '../../core/merged-projects/same-resource';
import { wbsTree } from '../../core/schedule/lookups';
import type { Resource, Role } from '../../core/schedule/resources';
import type { Schedule, WbsNode } from '../../core/schedule/schedule';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { SideAnswers } from '../../panes/dialog/side-buttons';
import { fieldsNamedBy } from '../../panes/field-columns';
import { UnitsInput } from '../../panes/units-input';
import { closeP6Dialog } from '../../state/p6-ui-store';
import { type Choice, Select } from '../../ui/controls/choices';
import { noneYet } from '../../ui/controls/empty-list';
import { Field } from '../../ui/controls/fields';
import { Grid, type GridColumn } from '../../ui/controls/grid';

/** Spreads the units that a resource or role is thought to need over the project, from the top of the WBS down. */
export function TopDownEstimationDialog({ schedule }: { schedule: Schedule }) {
  // `targets[0][0]` below relies on the list never being empty, which `targetChoices` ensures with
  // a placeholder entry.
  const targets = targetChoices(distinctResources(schedule), schedule.roles ?? noRoles);
  const [target, setTarget] = useState(targets[0][0]);
  const [total, setTotal] = useState(1000);
  // Holds only the weights that have been edited; an element without an entry weighs 1.
  const [weights, setWeights] = useState<Readonly<Record<string, number>>>({});
  // Only elements without a parent get a row and a weight.
  const elements = wbsTree(schedule.wbs).childrenOf.get(null) ?? [];
  const weightOf = ({ id }: WbsNode) => weights[id] ?? 1;
  const totalWeight = sum(elements.map(weightOf));
  // With a total of 1000 and weights 1, 1 and 2, the shares are 250, 250 and 500. When all weights
  // are 0 the share is 0, which avoids a division by zero.
  const unitsOf = (element: WbsNode) => (totalWeight > 0 ? (total * weightOf(element)) / totalWeight : 0);
  const weighted = elements.filter((element) => weightOf(element) > 0);
  const reasons = closedElements(schedule);
  // Only weighted elements count here, so `closed` is a subset of `weighted`, and equal lengths
  // mean that no weighted element can take units.
  const closed = weighted.filter(({ id }) => reasons.has(id));
  const missing = missingFor(target, total, weighted.length, closed.length);

  const apply = () => {
    // The target is a two-character prefix and an id, so `slice(2)` gives the id for either kind.
    // The weights are written out for every top-level element, because the default of 1 is known
    // only to this dialog.
    const spec = {
      ...(target.startsWith(ofResource) ? { resourceId: target.slice(2) } : { roleId: target.slice(2) }),
      totalUnits: total,
      weights: Object.fromEntries(elements.map((element) => [element.id, weightOf(element)])),
    };
    // Without a result the dialog stays open and keeps its entries.
    const result = commitResult((project) => topDownEstimate(project, spec), 'Top-down estimation');
    if (!result) return;
    // The share of closed elements is not handed to the others: of 1000 units with a closed
    // element weighing 1 out of 4, the message reports 750 booked and 250 not booked.
    const left = sum(closed.map(unitsOf));
    const reached = counted(weighted.length - closed.length, 'WBS element');
    const booked = `${counted(formatNumber(total - left), 'unit')} over ${reached} and ${counted(result.activities, 'activity')}`;
    const names = closed.map((element) => `${element.code} ${element.name} (${reasons.get(element.id)})`);
    const rest = left > 0 ? ` Not booked: ${counted(formatNumber(left), 'unit')} of ${firstOf(names)}.` : '';
    closeP6Dialog();
    setStatusText(`Top-down estimate: ${booked}.${rest}`);
  };
  const foot = (
    <>
      <SideAnswers label="Apply" disabled={missing !== undefined} title={missing} onClick={apply} />
    </>
  );
  const columns: GridColumn<WbsNode>[] = [
    { head: 'WBS', cell: ({ code, name }) => `${code} ${name}` },
    field({ head: 'Weight', width: 72, align: 'right' }, UnitsInput, (element) => ({
      value: weightOf(element),
      // Builds a new record instead of changing the old one, so that React renders again and all
      // shares follow the new total weight.
      onChange: (weight) => setWeights({ ...weights, [element.id]: weight }),
    })),
    {
      head: 'Units',
      width: 84,
      align: 'right',
      // Rounded for display only. Three equal shares of 1000 show as 333 each, though the estimate
      // is still made with the full 1000.
      cell: (element) => formatNumber(Math.round(unitsOf(element))),
    },
  ];
  // Elsewhere the units are what is booked, and the names need the room.
  if (reasons.size > 0) {
    // The array is built anew on each render, so this push cannot add the column twice.
    columns.push({
      head: 'Booked',
      width: 150,
      align: 'right',
      cell: (element) =>
        reasons.has(element.id) ? `0 (${reasons.get(element.id)})` : formatNumber(Math.round(unitsOf(element))),
    });
  }
  return (
    <P6DialogFrame title="Top-Down Estimation" width={760} help="top-down" foot={foot}>
      <div className="form-lines wide">
        <Field label="Estimate for">
          <Select isOneOfMany disabled={target === ''} value={target} options={targets} onChange={setTarget} />
        </Field>
        <Field label="Total units to spread">
          <UnitsInput value={total} onChange={setTotal} />
        </Field>
      </div>
      <Grid
        label="Weights"
        columns={columns}
        rows={elements}
        keyOf={({ id }) => id}
        {...(elements.length > mostInFull && { isLong: true, height: 320 })}
        empty={noneYet('WBS elements', 'Add them in the WBS window (Directory bar).')}
      />
      <p className="muted">
        Each WBS element's share is spread over its unfinished activities by remaining duration. Existing assignments of
        the same resource are updated; others are added. Weight 0 leaves a WBS element out.
      </p>
    </P6DialogFrame>
  );
}

/** A sentence has room for this many WBS elements. */
const mostNamed = 3;

/**
 * Given five names, it joins the first three and passes 2 to `andMore`; with three or fewer
 * nothing is added.
 */
function firstOf(names: readonly string[]): string {
  const rest = names.length - mostNamed;
  return names.slice(0, mostNamed).join(', ') + (rest > 0 ? ` ${andMore(rest)}` : '');
}

const field = fieldsNamedBy(({ code }: WbsNode) => code);

/** More elements than these scroll in a frame of their own. */
const mostInFull = 10;

/**
 * One shared array keeps its identity between renders, which a literal in the component would not;
 * `targetChoices` remembers its result for the arguments it was given.
 */
const noRoles: Role[] = [];
/**
 * Both prefixes must stay two characters long for `slice(2)` in `apply`, and must differ so that a
 * resource and a role with the same id remain separate choices.
 */
const ofResource = 'r:';
const ofRole = 'o:';

/** Everybody who can be estimated for: resources, then roles. There is always an entry, if only to say that nobody can. */
const targetChoices = rememberedTogether((resources: readonly Resource[], roles: Role[]): readonly Choice<string>[] => {
  const targets = [
    ...resources.map((resource): Choice<string> => [ofResource + resource.id, `Resource ${codeAndName(resource)}`]),
    ...roles.map((role): Choice<string> => [ofRole + role.id, `Role ${codeAndName(role)}`]),
  ];
  // The empty value of this placeholder is what disables the select and makes `missingFor` ask for
  // a resource or role.
  return targets.length > 0 ? targets : [['', 'No resources or roles yet']];
});

/** What an estimate still needs. */
function missingFor(target: string, total: number, weighted: number, closed: number): string | undefined {
  // The first need found is the one shown, as the tooltip of Apply. The order matters at the end:
  // with no weighted element both counts are 0, so the equality test would give the wrong advice
  // if it came first.
  if (target === '') return 'Add a resource or a role first';
  if (total === 0) return 'Enter the units to spread';
  if (weighted === 0) return 'Give at least one WBS element a weight';
  return closed === weighted ? 'Give a weight to a WBS element with unfinished activities' : undefined;
}
