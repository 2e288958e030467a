/*
 * Edits the grouping and sorting of the current layout on a local copy. The copy is taken once
 * when the dialog opens, goes down to the sections, and comes back from them as a whole new
 * grouping with each change. The layout store is touched only by apply, so leaving without it
 * discards the edits.
 */
import { useState } from 'react';
import { groupingOf, wbsDepth, withOptions } from '../../core/layouts/group-levels';
import type { GroupOptions } from '../../core/layouts/layout';
import { classicLayout } from '../../core/layouts/standard-layouts';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { ApplyAnswers, SideButton, SideGap } from '../../panes/dialog/side-buttons';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { projectStore } from '../../state/project-store';
import { CheckBox, FieldGroup } from '../../ui/controls/choices';
import { BandStyles, GroupLevels, SortLevels } from './grouping-sections';

/** Sets the bands of the activity table and the order within them, on a copy that Apply and OK write. */
export function GroupAndSortDialog() {
  // The function form reads the store on the first render only. Later changes to the layout do not
  // reach the copy, and the next apply writes over the grouping fields with what is held here.
  const [grouping, setGrouping] = useState(() => groupingOf(p6LayoutStore.getState().layout));
  // Without a schedule the depth is taken as 1, so the sections still have a level to offer.
  const depthOfWbs = projectStore.useValue(({ schedule }) => (schedule ? wbsDepth(schedule.wbs) : 1));
  const options = grouping.groupOptions;
  // Starts from the grouping of this render. Two calls in one handler would both begin there and
  // the second would undo the first, so changes that belong together go in one call.
  const setOptions = (change: Partial<GroupOptions>) => setGrouping(withOptions(grouping, change));
  const option = (name: 'grandTotal' | 'summariesOnly' | 'hideEmpty' | 'sortBandsAlpha') => ({
    checked: options[name],
    onChange: (isOn: boolean) => setOptions({ [name]: isOn }),
  });
  // The label parts lie one level deeper than the other options, so the whole label is copied
  // around the changed part.
  const labelPart = (name: keyof GroupOptions['label']) => ({
    checked: options.label[name],
    onChange: (isOn: boolean) => setOptions({ label: { ...options.label, [name]: isOn } }),
  });
  const apply = () => p6LayoutStore.getState().set(grouping);

  // Delete takes the last level off thenBy, so two lower levels become one, and it is disabled
  // once none is left. Default replaces only the copy with the classic grouping and still has to
  // be applied.
  const foot = (
    <>
      <ApplyAnswers onApply={apply} />
      <SideButton
        label="Delete"
        disabled={options.thenBy.length === 0}
        onClick={() => setOptions({ thenBy: options.thenBy.slice(0, -1) })}
      />
      <SideGap />
      <SideButton label="Default" onClick={() => setGrouping(groupingOf(classicLayout))} />
    </>
  );

  // Totals and sort keys sit on the grouping itself and are spread in directly; the check boxes
  // built by option and labelPart go through setOptions instead.
  return (
    <P6DialogFrame title="Group and Sort" wide help="group-sort" foot={foot}>
      <div className="halves narrow-first">
        <FieldGroup label="Display Options">
          <CheckBox
            label="Show Group Totals"
            checked={grouping.groupTotals}
            onChange={(groupTotals) => setGrouping({ ...grouping, groupTotals })}
          />
          <div className="stack indented">
            <CheckBox label="Show Grand Totals" {...option('grandTotal')} />
            <CheckBox label="Show Summaries Only" {...option('summariesOnly')} />
          </div>
        </FieldGroup>
        <GroupLevels grouping={grouping} depthOfWbs={depthOfWbs} onChange={setGrouping} />
      </div>
      <BandStyles grouping={grouping} depthOfWbs={depthOfWbs} onChange={setGrouping} />
      <div className="halves narrow-first">
        <FieldGroup label="Group By Options">
          <CheckBox label="Hide if empty" {...option('hideEmpty')} />
          <CheckBox label="Sort bands alphabetically" {...option('sortBandsAlpha')} />
          <span>Show:</span>
          <div className="stack indented">
            <CheckBox label="Title" {...labelPart('title')} />
            <CheckBox label="ID / Code" {...labelPart('code')} />
            <CheckBox label="Name / Description" {...labelPart('name')} />
          </div>
        </FieldGroup>
        <SortLevels sort={grouping.sort} onChange={(sort) => setGrouping({ ...grouping, sort })} />
      </div>
    </P6DialogFrame>
  );
}
