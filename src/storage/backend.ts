import type { Dashboard } from '../core/reports/dashboard/dashboard';
import type { ReportRun, ReportRunResult, ReportSchedule } from '../core/reports/report-schedule';
import type { Schedule } from '../core/schedule/schedule';
import type { ProjectFile } from '../interchange/project-file';
import type { SignedInUser } from '../interchange/team/accounts';
import type {
  ConnectionCheck,
  P6Connection,
  P6ProjectRow,
  P6PushResult,
  SmtpSettings,
} from '../interchange/team/connections';
import type { ProjectListEntry } from '../interchange/team/project-list';

/** A place that keeps projects, dashboards and report schedules. Its operations fail with a sentence for the planner. */
export interface StorageBackend extends ProjectOperations, ReportOperations, HostOperations, Partial<SharedSettings> {
  /** A cloud folder counts as "browser": it is reached without a program in between. */
  kind: 'browser' | 'desktop' | 'server';
  /** Tells this place from all others, whoever is signed in. A stored id and version mean something only here. */
  place: string;
  /** Where the data lives, in words. */
  label: string;
  caps: BackendCaps;
  user: SignedInUser | null;
  /** Ends the session of this user there, where a place keeps one. */
  signOut?: () => Promise<void>;
}

interface BackendCaps {
  /** It sends reports and keeps a mail account. */
  email: boolean;
  /** It reaches Primavera P6. */
  p6: boolean;
  /** It prints reports as PDF. */
  pdf: boolean;
  /** Scheduled reports go out while the application is closed. */
  alwaysOn: boolean;
  /** Several people share its projects. */
  multiUser: boolean;
}

/** Hears what share of a long reading or writing is done. */
export type OnProgress = (share: number) => void;

/** Hears what share of a save is packed, and then that it is on its way over a network: nobody can tell how far. */
export type OnSaving = (share: number | 'sending') => void;

export interface StoredProject {
  project: ProjectFile;
  version: number;
}

export interface ProjectOperations {
  listProjects: () => Promise<ProjectListEntry[]>;
  getProject: (id: string, onProgress?: OnProgress) => Promise<StoredProject | null>;
  /**
   * The schedule alone, without the tables of its file, where these need not be read for it: they are the larger half of
   * a project. It serves to work out figures and is never saved.
   */
  getSchedule?: (id: string) => Promise<Schedule | null>;
  /**
   * Stores the next version and tells its number. With an expected version, it fails with a `VersionConflictError`
   * when another one is stored; without, or when none is stored, it writes in any case. Where versions can come again, as
   * on a server that was set back to a backup, the `savedAt` of the expected one tells whether it is still the same.
   */
  saveProject: (
    id: string,
    project: ProjectFile,
    expectedVersion?: number,
    onProgress?: OnSaving,
    expectedSavedAt?: string,
  ) => Promise<number>;
  deleteProject: (id: string) => Promise<void>;
}

interface ReportOperations {
  listDashboards: () => Promise<Dashboard[]>;
  getDashboard: (id: string) => Promise<Dashboard | null>;
  saveDashboard: (dashboard: Dashboard) => Promise<void>;
  /** Its report schedules go with it. */
  deleteDashboard: (id: string) => Promise<void>;
  listSchedules: () => Promise<ReportSchedule[]>;
  /** The result is the schedule as stored, with its next run. */
  saveSchedule: (schedule: ReportSchedule) => Promise<ReportSchedule>;
  deleteSchedule: (id: string) => Promise<void>;
}

/**
 * What takes a program outside the browser: the desktop host or a Vantrel Server. It never gives away the passwords and
 * tokens that it keeps: they come empty, and one that is handed back empty stays as it is.
 */
export interface HostOperations {
  runScheduleNow: (id: string) => Promise<ReportRunResult>;
  /** Of one schedule or of all, newest first. */
  listRuns: (scheduleId?: string) => Promise<ReportRun[]>;
  getSmtp: () => Promise<SmtpSettings | null>;
  setSmtp: (settings: SmtpSettings) => Promise<void>;
  testSmtp: (settings: SmtpSettings, to?: string) => Promise<string>;
  getP6: () => Promise<P6Connection[]>;
  setP6: (connections: P6Connection[]) => Promise<void>;
  p6Test: (connection: P6Connection) => Promise<ConnectionCheck>;
  p6Projects: (connectionId: string) => Promise<P6ProjectRow[]>;
  p6Import: (connectionId: string, objectId: P6ProjectRow['objectId']) => Promise<Schedule>;
  p6Push: (connectionId: string, schedule: Schedule, onProgress?: OnSaving) => Promise<P6PushResult>;
}

/** Settings of the whole organisation, which only a cloud folder keeps. */
export interface SharedSettings {
  getShared: (key: string) => Promise<unknown>;
  /** Changes the value that is stored at this moment, perhaps in several attempts, and tells what it has become. */
  changeShared: (key: string, change: (stored: unknown) => unknown) => Promise<unknown>;
  /** Resolves once the settings can be read without asking the user to sign in. */
  whenSignedIn: () => Promise<void>;
}

/** A save has met another version than the one that it started from. */
export class VersionConflictError extends Error {
  /** The version that is stored now. */
  readonly version: number;

  constructor(message: string, version: number) {
    super(message);
    this.version = version;
  }
}

export const noCaps: BackendCaps = { email: false, p6: false, pdf: false, alwaysOn: false, multiUser: false };

/** For a place without a host: there is nothing to read, and all else is refused. */
export function withoutHost(refuse: () => Promise<never>): HostOperations {
  return {
    listRuns: async () => [],
    getSmtp: async () => null,
    getP6: async () => [],
    runScheduleNow: refuse,
    setSmtp: refuse,
    testSmtp: refuse,
    setP6: refuse,
    p6Test: refuse,
    p6Projects: refuse,
    p6Import: refuse,
    p6Push: refuse,
  };
}
