/*
 * Shows a strip of tabs and the content of the one that is open. Which one that is stands in the
 * project store, so code elsewhere can open a tab too. The body is keyed by the tab, so each
 * change mounts it afresh, and neither the state of a tab nor a failure caught around it carries
 * over to the next.
 */
import { type ComponentType, Suspense } from 'react';
import { GuardedPart } from '../../panes/guarded-part';
import { projectStore, type SideTab } from '../../state/project-store';
import { TabStrip } from '../../ui/controls/tabs';
import { latePart } from '../../ui/late-part';
import { CheckTab } from './check-tab';
import { DisplayTab } from './display-tab';
import { ProfilesTab } from './profiles-tab';
import { RulesTab } from './rules-tab';
import { SelectionTab } from './selection-tab';
import './side-panel.css';

/**
 * Loaded on demand, apart from the other tabs. Until it is there, Suspense shows an empty body.
 */
const ToolsTab = latePart(async () => (await import('./tools/tools-tab')).ToolsTab);

const tabs: readonly (readonly [id: SideTab, label: string, content: ComponentType])[] = [
  ['selection', 'Selection', SelectionTab],
  ['rules', 'Rules', RulesTab],
  ['tools', 'Tools', ToolsTab],
  ['profiles', 'Profiles', ProfilesTab],
  ['display', 'Display', DisplayTab],
  ['check', 'Check', CheckTab],
];

/** The tabs beside the 3D view, in which the model is linked to the schedule and given its looks. */
export function SidePanel() {
  const open = projectStore.useValue((state) => state.sideTab);
  // An id that is not in the list opens the first tab. The id is taken from the entry found, so
  // that the strip, the label and the body agree even then.
  const [current, name, Content] = tabs.find(([id]) => id === open) ?? tabs[0];
  return (
    <>
      <TabStrip
        tabs={tabs.map(([id, label]) => [id, label])}
        current={current}
        onChange={projectStore.getState().setSideTab}
        className="side-tabs"
        currentClassName="active"
      />
      <div key={current} className="side-body" role="tabpanel" aria-label={name}>
        <GuardedPart>
          <Suspense>
            <Content />
          </Suspense>
        </GuardedPart>
      </div>
    </>
  );
}
