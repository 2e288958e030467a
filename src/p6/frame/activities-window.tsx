/*
 * Stacks the layout bar, one upper pane chosen by the layout, and the bottom pane.
 */
import { GuardedPart } from '../../panes/guarded-part';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { BottomPane } from '../bottom/bottom-pane';
import { TimescaledLogicDiagram } from '../logic-diagram/logic-diagram';
import { ActivityNetwork } from '../network/activity-network';
import { ActivityTable } from '../table/activity-table';
import { LayoutBar } from './layout-bar';

/** The layout bar, the activity table with its chart, and the bottom pane. */
export function ActivitiesWindow() {
  // The selector returns the component itself. These are fixed module references, so React
  // remounts the pane only when its kind changes. If both flags are set, `tsld` wins over
  // `network`.
  const UpperPane = p6LayoutStore.useValue(({ layout }) => {
    if (layout.tsld) return TimescaledLogicDiagram;
    return layout.network ? ActivityNetwork : ActivityTable;
  });
  return (
    <>
      <LayoutBar />
      <div className="p6-upper">
        <GuardedPart>
          <UpperPane />
        </GuardedPart>
      </div>
      <BottomPane />
    </>
  );
}
