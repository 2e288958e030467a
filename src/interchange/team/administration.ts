import type { SignedInUser } from './accounts';

/** An account on a Vantrel Server. */
export interface ServerUser extends SignedInUser {
  id: string;
}

/** What is sent of an account. Without a password it keeps the one that it has. */
export interface ServerUserChange extends SignedInUser {
  password?: string;
  /** Kept in the audit log. */
  reason?: string;
}

export const p6ApprovalRules = ['admin', 'two-person', 'off'] as const;
/** In days; 0 keeps them for ever. */
export const auditRetentions = [0, 365, 730, 1825, 90] as const;

export interface SecurityPolicy {
  /** Who has to agree before progress goes to Primavera P6. */
  p6Approval: (typeof p6ApprovalRules)[number];
  /** How long audit entries stay. */
  auditDays: (typeof auditRetentions)[number];
}

/** Progress that somebody wants to send to Primavera P6. */
export interface ApprovalRequest {
  id: string;
  title: string;
  /** An e-mail address, as is `decidedBy`. */
  requestedBy: string;
  /** In milliseconds. */
  requestedAt: number;
  /** "pending" while it waits; any other word counts as decided. */
  status: string;
  decidedBy: string | null;
  reason: string;
  summary?: ProgressSummary;
  /** The SHA-256 of what the approval sends, in hexadecimal digits. */
  payloadHash?: string;
}

export interface ProgressSummary {
  projectCode: string;
  projectName: string;
  activities: number;
  started: number;
  finished: number;
  dataDate?: number;
}

/** How a Vantrel Server hands its audit entries on to a security operations center. */
export interface AisocSettings {
  enabled: boolean;
  consoleUrl: string;
  ingestUrl: string;
  /** Only sent: the server never answers with it. */
  token: string;
  tenantId: string;
  /** Only what concerns security, or project and report changes too. */
  forward: 'security' | 'all';
  connectorId: string;
  status?: AisocStatus;
}

/** Times are in milliseconds. */
export interface AisocStatus {
  /** Since the server started. */
  sent?: number;
  queued?: number;
  lastSentAt?: number;
  lastError?: string;
  lastErrorAt?: number;
}
