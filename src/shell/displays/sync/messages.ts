import type { ScheduleDifference } from '../../../core/schedule/difference';
import type { Schedule } from '../../../core/schedule/schedule';
import type { DisplayRoute } from '../../../platform/address';
import type { ProjectStoreState } from '../../../state/project-store';

/** The broadcast channel that joins the main window and its display windows. */
export const syncChannelName = 'vantrel-sync-v1';

/** The main window's id. */
export const hostId = 'main';

/** What of the project store all windows share beside the schedule. */
export const sharedFieldKeys = [
  'openedAs',
  'selectedActivity',
  'selectedActivities',
  'collapsedWbs',
  'ganttFilter',
  'ganttTracking',
  'scheduleDirty',
  'scheduleReport',
  'time',
  'copies',
] as const satisfies (keyof ProjectStoreState)[];

type SharedState = Pick<ProjectStoreState, (typeof sharedFieldKeys)[number]>;

export interface SharedFields extends SharedState {
  /** The stored project, for windows of earlier builds, which do not know of its copies. */
  currentProjectId: string | null;
}

/** The same with the schedule, which otherwise goes over as changes. */
export type SyncedState = SharedFields & Pick<ProjectStoreState, 'schedule'>;

interface MessageHead {
  from: string;
  /**
   * Names a display window until it is loaded again; a copy of it, with the same address and id, has another name. Absent
   * from the main window, and from windows that know only whole states.
   */
  page?: string | undefined;
  /** The one window that it is for, by id or page; absent for all. */
  to?: string | undefined;
  /** Tells a main window from others, which are all called "main". Absent from windows that know only one. */
  session?: string | undefined;
}

/** What any window understands. Schedules travel whole. */
type PlainMessage =
  | { t: 'host-up' | 'bye' | 'bounds?' | 'close' | 'focus' }
  /** A window with a `page` asks for the messages below in place of states. */
  | { t: 'hello'; view: string; unsaved?: UnsavedEdits | undefined }
  | { t: 'snapshot' | 'state'; state: Partial<SyncedState> }
  | { t: 'bounds'; view: string; choices?: DisplayRoute['choices']; x: number; y: number; w: number; h: number };

/** What only the main window and windows with a `page` understand. A project is known by `opened` of the main window. */
export type ChangeMessage =
  /** Records of a long list of a project that is being handed over, and what share of all has been. */
  | { t: 'part'; transfer: string; project: number; list: keyof Schedule; records: unknown[]; share: number }
  /** That project, whose long lists are in the parts before it, and what has changed in it since the first of them. */
  | {
      t: 'project';
      transfer: string;
      project: number;
      schedule: Schedule | null;
      since: ScheduleDifference | null;
      fields: Partial<SharedFields>;
      count: number;
    }
  /**
   * What has changed in the main window, where changes are counted; with `by`, at the wish of that page. A scheduling run
   * leaves the history of a window alone.
   */
  | { t: 'change'; project: number; count: number; by?: string | undefined; change: SharedChange; isRun?: boolean }
  /**
   * What has been done in a display window, with the number of its undo step and the last count that it had heard. A
   * scheduling run is no work that could be lost.
   */
  | { t: 'edit'; project: number; heard: number; step: number; change: SharedChange; isRun?: boolean }
  /** The autosave holds what had changed up to this count. */
  | { t: 'autosaved'; count: number };

/** What has changed of all that windows share. */
export interface SharedChange {
  fields: Partial<SharedFields>;
  schedule: ScheduleDifference | null;
}

/** What has been done to a project since it was last autosaved, step by step. */
export interface UnsavedEdits {
  /** The main window that it was done in. Absent from windows of earlier builds. */
  session?: string | undefined;
  projectId: string;
  edits: ScheduleDifference[];
}

export type MessageBody = PlainMessage | ChangeMessage;
export type DisplaySyncMessage = MessageHead & MessageBody;
