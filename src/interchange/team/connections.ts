/** The account through which the desktop host or a Vantrel Server sends mail. */
export interface SmtpSettings {
  host: string;
  port: number;
  /** TLS from the start; otherwise STARTTLS. */
  secure: boolean;
  user: string;
  password: string;
  from: string;
}

/** A way from the desktop host or a Vantrel Server to Primavera P6. Each kind reads the fields that concern it. */
export interface P6Connection {
  id: string;
  name: string;
  kind: 'eppm' | 'p6-sqlserver' | 'p6-oracle' | 'p6-sqlite';
  auth?: 'session' | 'bearer';
  url?: string;
  database?: string;
  user?: string;
  password?: string;
  token?: string;
  /** The PEM text of a company's root certificate. */
  caCert?: string;
  host?: string;
  port?: number;
  /** The database's name in SQL Server, the service's in Oracle. */
  service?: string;
  schema?: string;
  file?: string;
}

/** The result of trying a connection step by step. */
export interface ConnectionCheck {
  ok: boolean;
  summary: string;
  steps: { id: string; status: 'ok' | 'warn' | 'fail' | 'skip'; label: string; detail: string; hint?: string }[];
}

export interface P6ProjectRow {
  objectId: number | string;
  code: string;
  name: string;
  /** ISO text. */
  dataDate: string;
}

/** Progress waits for an administrator, or has been sent but for the Activity IDs that P6 does not know. */
export type P6PushResult = { pendingApproval: true } | { updated: number; skipped: string[] };
