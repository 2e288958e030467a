import {
  ChartNoAxesCombined,
  CircleAlert,
  ClipboardList,
  Files,
  FolderOpen,
  Gauge,
  ListTree,
  type LucideIcon,
  Network,
  Receipt,
  ShieldAlert,
  Users,
} from 'lucide-react';
import type { ReactElement } from 'react';
import { type Command, hasProject } from '../../commands/command';
import { registerKinds } from '../../core/schedule/registers';
import type { RegisterKind } from '../../core/schedule/schedule';
import { ProjectsWindow } from '../../enterprise/projects/projects-window';
import { TrackingWindow } from '../../enterprise/tracking/tracking-window';
import { OfProject } from '../../panes/of-project';
import { type P6WindowId, p6UiStore } from '../../state/p6-ui-store';
import { prefsStore } from '../../state/prefs-store';
import { AssignmentsWindow } from '../assignments/assignments-window';
import { RegisterWindow } from '../registers/register-window';
import { ResourcesWindow } from '../resources/resources-window';
import { WbsWindow } from '../wbs/wbs-window';
import { ActivitiesWindow } from './activities-window';

interface P6Window {
  title: string;
  icon: LucideIcon;
  /**
   * Drawn only while a project is open, unless it can do without. Made anew each time: React leaves the very same element
   * alone, also when the preferences have changed.
   */
  content: () => ReactElement;
  needsNoProject?: boolean;
}

const windows: Partial<Record<P6WindowId, P6Window>> & { activities: P6Window } = {
  activities: { title: 'Activities', icon: ListTree, content: () => <ActivitiesWindow /> },
  wbs: { title: 'WBS', icon: Network, content: () => <OfProject view={WbsWindow} /> },
  resources: { title: 'Resources', icon: Users, content: () => <OfProject view={ResourcesWindow} /> },
  assignments: { title: 'Assignments', icon: ClipboardList, content: () => <OfProject view={AssignmentsWindow} /> },
  projects: { title: 'Projects', icon: FolderOpen, content: () => <ProjectsWindow />, needsNoProject: true },
  tracking: { title: 'Tracking', icon: ChartNoAxesCombined, content: () => <TrackingWindow />, needsNoProject: true },
  documents: registerWindow('documents', Files),
  expenses: registerWindow('expenses', Receipt),
  thresholds: registerWindow('thresholds', Gauge),
  issues: registerWindow('issues', CircleAlert),
  risks: registerWindow('risks', ShieldAlert),
};

function registerWindow(kind: RegisterKind, icon: LucideIcon): P6Window {
  return { title: registerKinds[kind].title, icon, content: () => <RegisterWindow kind={kind} /> };
}

/** Whether there is such a window. */
function isP6Window(id: string): id is P6WindowId {
  return Object.hasOwn(windows, id);
}

export function p6Window(id: P6WindowId): P6Window {
  return windows[id] ?? windows.activities;
}

/** The command that brings a window to the front; it is on while that window is the current one. */
export function showWindow(id: P6WindowId): Command {
  const { title, icon, needsNoProject } = p6Window(id);
  return {
    label: title,
    icon,
    ...(!needsNoProject && { enabled: hasProject }),
    checked: () => p6UiStore.getState().window === id,
    action: 'Opening the window',
    run: () => p6UiStore.getState().show(id),
  };
}

/** Shows the window that the user wants to begin with, if there is such a window. */
export function showStartupWindow(): void {
  const { startupWindow } = prefsStore.getState();
  if (isP6Window(startupWindow)) p6UiStore.getState().show(startupWindow);
}
