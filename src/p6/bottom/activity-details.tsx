/*
 * Shows the focus activity in tabs, and its code and name in a separate component. The open tab is
 * kept in the layout store, while the activity comes from the project store, so moving the focus
 * leaves the tab as it is. Each tab names the sections that the shared activity editor is to show,
 * except for the documents tab, which has a component of its own.
 */
import { focusedActivity } from '../../commands/activities/selection';
import { ActivityEditor, type DetailSection } from '../../panes/activity/activity-editor';
import { ActivityCode } from '../../panes/activity-code';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { projectStore } from '../../state/project-store';
import { TabStrip } from '../../ui/controls/tabs';
import { ActivityDocumentsTab } from '../documents/activity-documents-tab';

/**
 * The id is what the layout stores as `lowerTab`; if one is renamed, layouts that hold the old id
 * open on General. The sections go to the editor as its `only` list, and two tabs may share a
 * section, as Predecessors and Relationships do.
 */
const detailTabs: readonly (readonly [id: string, label: string, sections: readonly DetailSection[]])[] = [
  ['general', 'General', ['general']],
  ['status', 'Status', ['status', 'dates']],
  ['resources', 'Resources', ['resources']],
  ['predecessors', 'Predecessors', ['predecessors']],
  ['successors', 'Successors', ['successors']],
  ['relationships', 'Relationships', ['predecessors', 'successors']],
  ['codes', 'Codes', ['codes']],
  ['steps', 'Steps', ['steps']],
  ['notebook', 'Notebook', ['notebook']],
  ['udf', 'UDFs', ['udf']],
  ['wpdocs', 'WPs & Docs', []],
];

/** The details of the focus activity, one tab at a time; the first when the layout names no tab that is there. */
export function ActivityDetails() {
  const wanted = p6LayoutStore.useValue(({ layout }) => layout.lowerTab);
  const activity = projectStore.useValue(focusedActivity);
  const [current, currentLabel, sections] = detailTabs.find(([id]) => id === wanted) ?? detailTabs[0];
  // The keys make React build the content afresh, for another activity in the documents tab and
  // for another tab in the editor, so local state does not carry over. Without a focus activity
  // the documents tab falls through to the editor with no sections.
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
        {current === 'wpdocs' && activity ? (
          <ActivityDocumentsTab key={activity.id} activityId={activity.id} />
        ) : (
          <ActivityEditor key={current} bare isLow only={sections} />
        )}
      </div>
    </>
  );
}

export function FocusActivityName() {
  const activity = projectStore.useValue(focusedActivity);
  return (
    <>
      <span>
        Activity <b>{activity ? <ActivityCode id={activity.id} /> : '—'}</b>
      </span>
      <span className="p6-actname" title={activity?.name}>
        {activity?.name ?? 'No activity selected'}
      </span>
    </>
  );
}
