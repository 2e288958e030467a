import { Server } from 'lucide-react';
import type { SettingsTab } from '../../state/overlay-store';

export interface SettingsTabProps {
  showTab: (tab: SettingsTab) => void;
}

/** Fills a tab that has nothing to set without a server, and leads to where one is connected. */
export function NeedsServer({ showTab, children }: SettingsTabProps & { children: string }) {
  return (
    <div className="needs-server">
      <Server size={32} strokeWidth={1.5} aria-hidden />
      <p>{children}</p>
      <button type="button" className="tb primary" onClick={() => showTab('data')}>
        Data & sign-in
      </button>
    </div>
  );
}
