import { findActivity } from '../../core/schedule/lookups';
import { ActivityEditor, type DetailSection } from '../../panes/activity/activity-editor';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { projectStore } from '../../state/project-store';
import { TabStrip } from '../../ui/controls/tabs';

const detailTabs: readonly (readonly [id: string, label: string, sections: readonly DetailSection[]])[] = [
  ['general', 'General', ['general']],
  ['status', 'Status', ['status', 'dates']],
  ['predecessors', 'Predecessors', ['predecessors']],
  ['successors', 'Successors', ['successors']],
  ['relationships', 'Relationships', ['predecessors', 'successors']],
];

/** The details of the focus activity, one tab at a time; the first when the layout names no tab that is there. */
export function ActivityDetails() {
  const wanted = p6LayoutStore.useValue(({ layout }) => layout.lowerTab);
  const [current, currentLabel, sections] = detailTabs.find(([id]) => id === wanted) ?? detailTabs[0];
  return (
    <>
      <TabStrip
        tabs={detailTabs.map(([id, label]) => [id, label])}
        current={current}
        onChange={(lowerTab) => p6LayoutStore.getState().set({ lowerTab })}
        className="p6-tabs"
        currentClassName="active"
      />
      <div className="p6-lowerbody" role="tabpanel" aria-label={currentLabel}>
        <ActivityEditor key={current} bare only={sections} />
      </div>
    </>
  );
}

export function FocusActivityName() {
  const activity = projectStore.useValue(({ schedule, selectedActivity }) =>
    schedule && selectedActivity !== null ? findActivity(schedule.activities, selectedActivity) : undefined,
  );
  return (
    <>
      <span>
        Activity <b>{activity?.code ?? '—'}</b>
      </span>
      <span className="p6-actname" title={activity?.name}>
        {activity?.name ?? 'No activity selected'}
      </span>
    </>
  );
}
