import { useMemo } from 'react';
import { traceSet } from '../../core/layouts/trace-logic';
import type { Relationship } from '../../core/schedule/activity';
import { p6UiStore } from '../../state/p6-ui-store';
import { projectStore } from '../../state/project-store';
import { type Choice, Select } from '../../ui/controls/choices';
import { ActivityNetworkView } from './activity-network-view';

const depths = [1, 2, 3, 4, 5, 8].map((levels): Choice<number> => [levels, `${levels}`]);
const noLinks: readonly Relationship[] = [];

interface TraceLogicPaneProps {
  /** Where it is not one pane among others, this is what is printed. */
  isPrinted?: boolean;
}

/** The network around the selected activity, as far as some levels of links reach on both sides. */
export function TraceLogicPane({ isPrinted = false }: TraceLogicPaneProps) {
  const activityId = projectStore.useValue(({ selectedActivity }) => selectedActivity);
  const relationships = projectStore.useValue(({ schedule }) => schedule?.relationships ?? noLinks);
  const depth = p6UiStore.useValue(({ traceDepth }) => traceDepth);
  const traced = useMemo(
    () => (activityId === null ? null : traceSet({ relationships }, activityId, depth, depth)),
    [relationships, activityId, depth],
  );
  if (!traced) return <p className="p6n-none muted">Select an activity to trace its logic.</p>;
  const heading = (
    <>
      <b>Trace Logic</b>
      {/* biome-ignore lint/a11y/noLabelWithoutControl: the control is the select */}
      <label className="choice">
        Levels each side
        <Select value={depth} options={depths} onChange={p6UiStore.getState().setTraceDepth} />
      </label>
    </>
  );
  return <ActivityNetworkView only={traced} heading={heading} isPrinted={isPrinted} />;
}
