import { type ComponentType, useLayoutEffect, useRef, useState } from 'react';
import { configStore } from '../../state/config-store';
import type { SettingsTab } from '../../state/overlay-store';
import { administeredServer } from '../../storage/administration';
import { TabStrip } from '../../ui/controls/tabs';
import { TitledDialog } from '../../ui/dialogs/titled-dialog';
import { takeFreeFocus } from '../../ui/focus';
import { AisocTab } from './aisoc/aisoc-tab';
import { DataSignInTab } from './data-sign-in-tab';
import { EmailTab } from './email-tab';
import { InterfaceTab } from './interface-tab';
import { NeedsServer, type SettingsTabProps } from './needs-server';
import { P6ConnectionsTab } from './p6-connections/p6-connections-tab';
import { SecurityTab } from './security/security-tab';
import { UsersTab } from './users/users-tab';
import './settings.css';

interface Tab {
  id: SettingsTab;
  label: string;
  Content: ComponentType<SettingsTabProps>;
  /** It administers a Vantrel Server, so only an administrator of one sees it. */
  administersServer?: true;
}

const allTabs: readonly Tab[] = [
  { id: 'interface', label: 'Interface', Content: InterfaceTab },
  { id: 'data', label: 'Data & sign-in', Content: DataSignInTab },
  { id: 'p6', label: 'Primavera P6', Content: P6ConnectionsTab },
  { id: 'email', label: 'Email', Content: EmailTab },
  { id: 'users', label: 'Users', Content: UsersTab, administersServer: true },
  { id: 'security', label: 'Security', Content: SecurityTab, administersServer: true },
  { id: 'aisoc', label: 'AiSOC', Content: AisocTab, administersServer: true },
];

/** The settings of the application. Each takes effect at once; a tab starts afresh whenever it is shown. */
export function SettingsDialog({ initialTab, onClose }: { initialTab: SettingsTab; onClose: () => void }) {
  const [chosen, setChosen] = useState(initialTab);
  const page = useRef<HTMLDivElement>(null);
  const backend = configStore.useValue((state) => state.backend);
  // A button that leads to another tab goes with its own, and one that signs in or out with the place that is left.
  // biome-ignore lint/correctness/useExhaustiveDependencies: only another tab or place takes a button away
  useLayoutEffect(() => takeFreeFocus(page.current), [chosen, backend]);
  const isAdministrator = administeredServer(backend) !== null;
  const tabs = allTabs.filter((tab) => isAdministrator || !tab.administersServer);
  // The menus offer the users to everybody.
  const { label, Content } = tabs.find((tab) => tab.id === chosen) ?? { label: 'Users', Content: UsersElsewhere };
  return (
    // Escape dismisses the browser's list of saved passwords, and must not take a half-filled form with it.
    <TitledDialog title="Settings" width={960} className="settings" sparesFields onClose={onClose}>
      <TabStrip
        tabs={tabs.map((tab) => [tab.id, tab.label])}
        current={chosen}
        onChange={setChosen}
        className="settings-tabs"
        currentClassName="active"
      />
      <div ref={page} key={chosen} className="settings-body" role="tabpanel" aria-label={label} tabIndex={-1}>
        <Content showTab={setChosen} />
      </div>
    </TitledDialog>
  );
}

function UsersElsewhere(props: SettingsTabProps) {
  return <NeedsServer {...props}>Users are managed on a Vantrel Server by an administrator.</NeedsServer>;
}
