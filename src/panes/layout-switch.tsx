import { Box, ChartGantt, type LucideIcon, Table2 } from 'lucide-react';
import { useLayoutEffect } from 'react';
import { runCommand } from '../commands/command';
import { openReports } from '../commands/reports';
import type { LayoutMode } from '../state/app-config';
import { configStore, useShownLayout } from '../state/config-store';
import { projectStore } from '../state/project-store';
import { classNames } from '../ui/class-names';
import { useToolbarKeys } from '../ui/controls/toolbar-keys';
import { hasOpenDialog } from '../ui/dialogs/dialog';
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
  { id: 'msp', short: 'Project', icon: Table2, title: 'MS Project style layout', key: '2' },
  { id: '4d', short: '4D', icon: Box, title: '4D style layout', key: '3' },
];

/**
 * Chooses the layout of the main window, or the reports over it. The project, its selection and its undo history stay
 * as they are.
 */
export function LayoutSwitch() {
  const layout = useShownLayout();
  const hasReports = projectStore.useValue(({ view }) => view === 'dashboards');
  const { ref, onKeyDown, onFocus } = useToolbarKeys<HTMLDivElement>('horizontal');
  // The keys work as soon as the switch can be seen.
  useLayoutEffect(() => {
    // A listener of its own: the reports have a second switch, and take only theirs away when they close.
    const listen = (event: KeyboardEvent) => chooseByKey(event);
    window.addEventListener('keydown', listen);
    return () => window.removeEventListener('keydown', listen);
  }, []);
  return (
    <div
      ref={ref}
      className="mode-switch"
      role="radiogroup"
      aria-label="Interface layout"
      onKeyDown={onKeyDown}
      onFocus={onFocus}
    >
      {layoutChoices.map((choice) => (
        <SwitchButton
          key={choice.id}
          face={choice}
          isOn={!hasReports && choice.id === layout}
          onChoose={() => showLayout(choice.id)}
        />
      ))}
      <SwitchButton
        className="mode-reports"
        face={reports}
        isOn={hasReports}
        onChoose={() => void runCommand(openReports)}
      />
    </div>
  );
}

const reports = { short: 'Reports', icon: openReports.icon, title: 'Reports and dashboards', key: '4' };

interface SwitchButtonProps {
  face: Omit<LayoutChoice, 'id'>;
  className?: string;
  isOn: boolean;
  onChoose: () => void;
}

function SwitchButton({ face: { short, icon: Icon, title, key }, className, isOn, onChoose }: SwitchButtonProps) {
  return (
    // biome-ignore lint/a11y/useSemanticElements: arrows in a native group would swap the whole screen at each step
    <button
      type="button"
      role="radio"
      className={classNames(className, isOn && 'on')}
      title={`${title} (Ctrl+Alt+${key})`}
      aria-checked={isOn}
      onClick={onChoose}
    >
      <Icon size={14} aria-hidden />
      <span>{short}</span>
    </button>
  );
}

/** Changes the main window to a layout. */
export function showLayout(mode: LayoutMode): void {
  changeLayout(mode);
  projectStore.getState().setView('workspace');
}

/** Changes the layout that lies under the reports, if they are open. */
function changeLayout(mode: LayoutMode): void {
  const { busy, setPlaying, setStatus } = projectStore.getState();
  // Only the 4D layout has the player: elsewhere playback, and a recording of it, would never come to an end.
  if (mode !== '4d') setPlaying(false);
  // What has been said there is in words that the other layout does not use.
  if (mode !== configStore.getState().config.mode && !busy) setStatus('');
  configStore.getState().update({ mode });
}

function chooseByKey(event: KeyboardEvent): void {
  const layout = layoutChoices.find(({ key }) => key === event.key);
  const isChoice = event.ctrlKey && event.altKey && (layout || event.key === reports.key);
  // While the setup wizard is up, the choice is made there.
  if (!isChoice || event.defaultPrevented || !configStore.getState().config.configured) return;
  event.preventDefault();
  // It would go with its layout, and with it what has been typed.
  if (hasOpenDialog()) return;
  if (layout) showLayout(layout.id);
  else void runCommand(openReports);
}
