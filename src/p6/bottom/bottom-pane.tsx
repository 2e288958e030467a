import { useEffect } from 'react';
import { activityProjectCode } from '../../core/merged-projects/members';
import { findActivity } from '../../core/schedule/lookups';
import { GuardedPart } from '../../panes/guarded-part';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { type ProjectStoreState, projectStore } from '../../state/project-store';
import { Select } from '../../ui/controls/choices';
import { Splitter } from '../../ui/controls/splitter';
import './bottom-pane.css';
import { bottomPaneViews, bottomProfileStore, bottomViewOf, showOnBottom } from './bottom-views';

/** The lower part of the Activities window. Its height and its view belong to the layout, unless that is a profile. */
export function BottomPane() {
  const profile = bottomProfileStore.useValue((state) => state.profile);
  const lower = p6LayoutStore.useValue(({ layout }) => layout.lower);
  const isOpen = bottomViewOf(lower).Body !== undefined;
  useEffect(() => {
    if (!isOpen) return;
    // Hiding the pane ends a profile too, as leaving the window does.
    return () => bottomProfileStore.setState({ profile: null });
  }, [isOpen]);
  const { id, label, Body, Caption } = bottomViewOf((isOpen && profile) || lower);
  const height = p6LayoutStore.useValue(({ layout }) => layout.lowerHeight);
  const projectCode = projectStore.useValue(selectedProjectCode);
  const { set } = p6LayoutStore.getState();
  if (!Body) return null;
  return (
    <aside className="p6-lower" style={{ height }} aria-label={label}>
      <Splitter
        label="Height of the bottom pane"
        className="p6-lowergrip"
        pane="below"
        size={height}
        least={90}
        spare={220}
        onChange={(lowerHeight) => set({ lowerHeight })}
      />
      <div className="p6-lowerhead">
        <Select
          className="p6-lowersel"
          title="Show on Bottom"
          value={id}
          options={bottomPaneViews.map((view) => [view.id, view.label])}
          onChange={showOnBottom}
        />
        {Caption && <Caption />}
        <div className="spacer" />
        <span>
          Project <b>{projectCode || '—'}</b>
        </span>
      </div>
      <GuardedPart key={id}>
        <Body />
      </GuardedPart>
    </aside>
  );
}

/** The Project ID of the open project; of several that are open as one, that of the selected activity. */
function selectedProjectCode({ schedule, selectedActivity }: ProjectStoreState): string | undefined {
  const activity = schedule?.projects && selectedActivity && findActivity(schedule.activities, selectedActivity);
  return activity ? activityProjectCode(schedule, activity) : schedule?.projectCode;
}
