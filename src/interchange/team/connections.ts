import { aFlag, aNumberFrom, aText, listOf, oneOf, recordOf, recordWith, type Shape } from '../../basics/shapes';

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

/** Progress waits for an administrator, or has been sent. */
export type P6PushResult = { pendingApproval: true } | SentProgress;

export interface SentProgress {
  /** The number of activities that P6 was told something new of. */
  updated: number;
  /** The Activity IDs that P6 does not know. */
  skipped: string[];
  /** Those of which P6 has other progress than it had when the planner last knew. There it stays as it is. */
  changedInP6?: string[];
}

/** What has come of the decision on a request; without a result when that was rejected. */
export interface ApprovalOutcome {
  result?: Omit<SentProgress, 'skipped'>;
}

const mostNamed = 8;

/** A sentence on activities that were not sent, or none. */
export function notSentNote(reason: string, codes: readonly string[] = []): string[] {
  const named = codes.slice(0, mostNamed).join(', ') + (codes.length > mostNamed ? '…' : '');
  return named ? [`Not sent (${reason}): ${named}.`] : [];
}

/** Names the activities whose progress stays as it is in P6. */
export const changedInP6Note = ({ changedInP6 }: Partial<SentProgress> = {}) =>
  notSentNote('changed in P6 since, update from there first', changedInP6);

export const aP6Connection = recordOf<P6Connection>(
  {
    id: aText,
    name: aText,
    kind: oneOf(['eppm', 'p6-sqlserver', 'p6-oracle', 'p6-sqlite']),
    auth: oneOf(['session', 'bearer']),
    url: aText,
    database: aText,
    user: aText,
    password: aText,
    token: aText,
    caCert: aText,
    host: aText,
    port: aNumberFrom(0, 65535),
    service: aText,
    schema: aText,
    file: aText,
  },
  ['id', 'name', 'kind'],
);

const anObjectId: Shape<P6ProjectRow['objectId']> = (value) => (typeof value === 'number' ? value : aText(value));

export const aP6ProjectRow = recordWith<P6ProjectRow>(
  { objectId: anObjectId, code: aText, name: aText, dataDate: aText },
  ['objectId'],
  () => ({ code: '', name: '', dataDate: '' }),
);

const aCheckStep = recordOf<ConnectionCheck['steps'][number]>(
  { id: aText, status: oneOf(['ok', 'warn', 'fail', 'skip']), label: aText, detail: aText, hint: aText },
  ['id', 'status', 'label', 'detail'],
);

export const aConnectionCheck = recordOf<ConnectionCheck>({ ok: aFlag, summary: aText, steps: listOf(aCheckStep) }, [
  'ok',
  'summary',
  'steps',
]);
