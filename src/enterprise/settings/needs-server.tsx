import { Server } from 'lucide-react';
import type { SettingsTab } from '../../state/overlay-store';
import { ToolButton } from '../../ui/controls/tool-button';

export interface SettingsTabProps {
  showTab: (tab: SettingsTab) => void;
}

/** Fills a tab that has nothing to set without a server, and leads to where one is connected. */
export function NeedsServer({ showTab, children }: SettingsTabProps & { children: string }) {
  return (
    <div className="needs-server">
      <Server size={32} strokeWidth={1.5} aria-hidden />
      <p>{children}</p>
      <ToolButton label="Data & sign-in" primary onClick={() => showTab('data')} />
    </div>
  );
}
