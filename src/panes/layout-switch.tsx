import { Box, ChartGantt, type LucideIcon } from 'lucide-react';
import { useEffect } from 'react';
import type { LayoutMode } from '../state/app-config';
import { configStore, useShownLayout } from '../state/config-store';
import { projectStore } from '../state/project-store';
import './layout-switch.css';

interface LayoutChoice {
  id: LayoutMode;
  short: string;
  icon: LucideIcon;
  title: string;
  /** Chooses it, with Ctrl and Alt. */
  key: string;
}

/** The layouts on offer, wherever one is chosen. */
export const layoutChoices: readonly LayoutChoice[] = [
  { id: 'p6', short: 'P6', icon: ChartGantt, title: 'P6 style layout', key: '1' },
  { id: '4d', short: '4D', icon: Box, title: '4D style layout', key: '3' },
];

/** Chooses the layout of the main window. The project, its selection and its undo history stay as they are. */
export function LayoutSwitch() {
  const shown = useShownLayout();
  useEffect(() => {
    window.addEventListener('keydown', chooseByKey);
    return () => window.removeEventListener('keydown', chooseByKey);
  }, []);
  return (
    <div className="mode-switch" role="radiogroup" aria-label="Interface layout">
      {layoutChoices.map(({ id, short, icon: Icon, title, key }) => (
        // biome-ignore lint/a11y/useSemanticElements: arrows in a native group would swap the whole screen at each step
        <button
          key={id}
          type="button"
          role="radio"
          className={id === shown ? 'on' : undefined}
          title={`${title} (Ctrl+Alt+${key})`}
          aria-checked={id === shown}
          onClick={() => showLayout(id)}
        >
          <Icon size={14} aria-hidden />
          {short}
        </button>
      ))}
    </div>
  );
}

/** Changes the main window to a layout. */
export function showLayout(mode: LayoutMode): void {
  // Only the 4D layout has the player: elsewhere playback, and a recording of it, would never come to an end.
  if (mode !== '4d') projectStore.getState().setPlaying(false);
  configStore.getState().update({ mode });
  projectStore.getState().setView('workspace');
}

function chooseByKey(event: KeyboardEvent): void {
  const choice = event.ctrlKey && event.altKey && layoutChoices.find(({ key }) => key === event.key);
  // While the setup wizard is up, the choice is made there.
  if (!choice || !configStore.getState().config.configured) return;
  event.preventDefault();
  showLayout(choice.id);
}
