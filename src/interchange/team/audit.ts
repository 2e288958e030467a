/** What the audit log of a Vantrel Server records, with the words for it. */
export const auditActionLabels = {
  'login.ok': 'Signed in',
  'login.failed': 'Wrong password',
  'login.locked': 'Sign-in locked',
  'setup.admin': 'Server set up',
  'user.create': 'User added',
  'user.update': 'User changed',
  'user.delete': 'User removed',
  'project.save': 'Project saved',
  'project.delete': 'Project deleted',
  'dashboard.save': 'Dashboard saved',
  'dashboard.delete': 'Dashboard deleted',
  'report.save': 'Report saved',
  'report.delete': 'Report deleted',
  'report.run': 'Report sent',
  'settings.smtp': 'Email settings',
  'settings.smtp.test': 'Test mail',
  'aisoc.test': 'AiSOC test event',
  'settings.p6': 'P6 connections',
  'settings.general': 'Setting changed',
  'security.policy': 'Security policy',
  'p6.import': 'Pulled from P6',
  'p6.push': 'Sent to P6',
  'approval.request': 'Approval asked',
  'approval.approve': 'Approved',
  'approval.reject': 'Rejected',
  'approval.failed': 'Approved, push failed',
  'approval.tampered': 'Request changed',
  'audit.verify': 'Log verified',
  'audit.export': 'Log exported',
  'audit.retention': 'Old entries removed',
  'server.start': 'Server started',
  'settings.aisoc': 'AiSOC settings',
  'audit.broken': 'LOG DOES NOT VERIFY',
} as const;

export type AuditAction = keyof typeof auditActionLabels;

export interface AuditEntry {
  /** Its number in the log, from 1. */
  seq: number;
  /** In milliseconds. */
  at: number;
  actor: string;
  /** A key of `auditActionLabels`, unless a newer server has written it. */
  action: string;
  target: string;
  detail: Record<string, unknown>;
}

export interface AuditVerification {
  ok: boolean;
  /** The number of entries that were looked at. */
  checked: number;
  /** The latest of them. */
  head?: { seq: number; hash: string };
  /** What retention has removed; `at` is an ISO text. */
  checkpoints: { removed: number; at: string }[];
  /** Why the log does not verify, as the end of a sentence. */
  reason?: string;
}
