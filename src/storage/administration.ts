import type {
  AisocSettings,
  ApprovalRequest,
  SecurityPolicy,
  ServerUser,
  ServerUserChange,
} from '../interchange/team/administration';
import type { AuditEntry, AuditVerification } from '../interchange/team/audit';
import type { ApprovalOutcome } from '../interchange/team/connections';
import type { StorageBackend } from './backend';

/** What only a Vantrel Server offers, and only to its administrators. */
export interface Administration extends StorageBackend {
  listUsers: () => Promise<ServerUser[]>;
  saveUser: (id: string, user: ServerUserChange) => Promise<void>;
  deleteUser: (id: string) => Promise<void>;
  getSecurity: () => Promise<SecurityPolicy>;
  /** Takes the changed field alone, and tells the whole policy. */
  setSecurity: (change: Partial<SecurityPolicy>) => Promise<SecurityPolicy>;
  listApprovals: (status?: string) => Promise<ApprovalRequest[]>;
  getApproval: (id: string) => Promise<ApprovalRequest>;
  /** After an approval, the result tells how many activities have been sent. */
  decideApproval: (id: string, approve: boolean, reason: string) => Promise<ApprovalOutcome>;
  /** Newest first. */
  listAudit: (filters?: AuditFilters) => Promise<AuditEntry[]>;
  verifyAudit: () => Promise<AuditVerification>;
  exportAudit: () => Promise<Blob>;
  getAisoc: () => Promise<AisocSettings>;
  setAisoc: (settings: AisocSettings) => Promise<void>;
  testAisoc: (settings: AisocSettings) => Promise<{ message: string }>;
  flushAisoc: () => Promise<{ queued: number; lastError?: string }>;
}

interface AuditFilters {
  /** What the action begins with. */
  action?: string | undefined;
  /** Only entries with a lower number. */
  before?: number | undefined;
  limit?: number | undefined;
}

/** The Vantrel Server that the signed-in user administers; null for everybody else and for every other place. */
export function administeredServer(backend: StorageBackend): Administration | null {
  return backend.kind === 'server' && backend.user?.role === 'admin' ? (backend as Administration) : null;
}

/** Whether the signed-in user may look at what a place keeps, and change none of it. */
export function mayOnlyRead({ user }: StorageBackend): boolean {
  return user?.role === 'viewer';
}

/** Whether the mail account and the P6 connections of a place are the signed-in user's to change. */
export function mayEditConnections(backend: StorageBackend): boolean {
  return backend.kind !== 'server' || backend.user?.role === 'admin';
}
