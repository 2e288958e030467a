import { gunzipSync, gzipSync } from 'node:zlib';
import { z } from 'zod';
import { sameJson } from '../../src/basics/unchanged';
import type { Activity } from '../../src/core/schedule/activity';
import { byId } from '../../src/core/schedule/lookups';
import type { XerRow, XerTables } from '../../src/core/schedule/schedule';
import type { ProgressSummary } from '../../src/interchange/team/administration';
import type { P6Connection } from '../../src/interchange/team/connections';
import { readXerSchedule } from '../../src/interchange/xer/read-schedule';
import { numberOf, parseXerDate, parseXerNumber, rowsOf } from '../../src/interchange/xer/rows';
import { headerTable } from '../../src/interchange/xer/tables';
import { xerSourceOf } from '../../src/interchange/xer/write-schedule';
import { checked } from '../http/body';
import type { Progress, ProgressRow } from '../p6/eppm/send-progress';
import { listedSummary, unpackedJson } from '../projects/upload';
import { sha256 } from '../secrets/sha256';

/** The progress of a project, ready to be sent to P6 or to wait for approval. */
export interface PackedProgress extends SealedProgress {
  summary: ProgressSummary;
  /** The same for all progress of one project in one P6. It is a hash, as the address may hold a password. */
  target: string;
}

interface SealedProgress {
  /** A `Payload` as JSON, compressed with gzip. */
  packed: Uint8Array;
  /** The SHA-256 of the payload and of the address that it goes to. */
  payloadHash: string;
}

export interface Payload {
  /** The `ObjectId` of the project in P6. */
  projectObjectId: string;
  /** The import that the project goes back to, where that is known. */
  importId?: string;
  rows: ProgressRow[];
}

/** The fields of an activity that tell its progress. */
type ActivityProgress = Pick<
  Activity,
  | 'id'
  | 'code'
  | 'status'
  | 'percentComplete'
  | 'actualStart'
  | 'actualFinish'
  | 'originalDurationHours'
  | 'remainingDurationHours'
>;

const aTime = z.number().min(-8.64e15).max(8.64e15).nullable();

const anActivity: z.ZodType<ActivityProgress> = z.object({
  id: z.string().default(''),
  code: z.string(),
  status: z.enum(['not-started', 'in-progress', 'complete']),
  percentComplete: z.number(),
  actualStart: aTime,
  actualFinish: aTime,
  originalDurationHours: z.number().nullable().default(null),
  remainingDurationHours: z.number().nullable(),
});

const someRows = z.array(z.record(z.string(), z.string())).default([]);

const aPush = z.object({
  schedule: z.object({
    projectId: z.string().regex(/^\d+$/, 'must be the number of a project in P6: import the project from P6 again'),
    projectCode: z.string(),
    projectName: z.string(),
    dataDate: aTime,
    activities: z.array(anActivity),
    sourceXer: z
      .object({ [headerTable]: someRows, PROJECT: someRows, TASK: someRows })
      .nullable()
      .default(null),
  }),
});

type PushedProject = z.infer<typeof aPush>['schedule'];

/** Takes the progress out of a project that was sent in gzip. For a large one that takes seconds. */
export function readProgress(body: Uint8Array, address: string): PackedProgress {
  const { schedule } = checked(unpackedJson(body), aPush);
  const { projectId, projectCode, projectName, dataDate, activities } = schedule;
  const source = xerSourceOf(schedule);
  const payload = JSON.stringify({
    projectObjectId: projectId,
    importId: rowsOf(source ?? {}, headerTable)[0]?.import ?? '',
    rows: source ? progressSince(source, schedule) : progressOf(activities),
  } satisfies Payload);
  const listed = listedSummary({ schedule: { projectCode, projectName, dataDate } });
  return {
    packed: gzipSync(payload),
    summary: {
      projectCode: listed.code,
      projectName: listed.name,
      activities: activities.length,
      started: activities.filter(({ status }) => status !== 'not-started').length,
      finished: activities.filter(({ status }) => status === 'complete').length,
      ...(listed.dataDate !== null && { dataDate: listed.dataDate }),
    },
    target: hashOf(projectId, address),
    payloadHash: hashOf(payload, address),
  };
}

/** Activities that have not started are in it too: one whose progress was taken back here would stay started in P6. */
export function progressOf(activities: readonly ActivityProgress[]): ProgressRow[] {
  return activities.map((activity) => ({ code: activity.code, ...progressIn(activity) }));
}

function progressIn(activity: ActivityProgress): Progress {
  const { status, percentComplete, actualStart, actualFinish, remainingDurationHours } = activity;
  return {
    actualStart,
    actualFinish,
    remainingHours: status === 'complete' ? 0 : remainingDurationHours,
    percent: percentComplete,
  };
}

/** The same with what P6 had at the import, as the tables of that tell. */
function progressSince(source: XerTables, { projectId, activities }: PushedProject): ProgressRow[] {
  const asRead = byId(readXerSchedule(source, { projectId }).activities);
  const rows = new Map(rowsOf(source, 'TASK').map((row) => [row.task_id, row]));
  return activities.map((activity) => {
    const own = progressIn(activity);
    const before = asRead.get(activity.id);
    if (!before) return { code: activity.code, ...own, known: notBegun(activity) };
    // Here it may have got another Activity ID.
    return {
      code: before.code,
      ...own,
      known: sameJson(own, progressIn(before)) ? own : progressInRow(rows.get(before.id)),
    };
  });
}

const notBegun = ({ originalDurationHours }: ActivityProgress): Progress => ({
  actualStart: null,
  actualFinish: null,
  remainingHours: originalDurationHours,
  percent: 0,
});

/** As P6 has it. What the application makes of that can differ, such as the percentage of complete work. */
function progressInRow(row: XerRow | undefined): Progress {
  return {
    actualStart: parseXerDate(row?.act_start_date),
    actualFinish: parseXerDate(row?.act_end_date),
    remainingHours: parseXerNumber(row?.remain_drtn_hr_cnt),
    percent: numberOf(row, 'phys_complete_pct'),
  };
}

/** Which P6 a connection leads to. */
export function addressOf({ url = '', database = '' }: P6Connection): string {
  return JSON.stringify([url, database]);
}

/** What was packed; null when it, or the address that it was for, is no longer what the hash was made of. */
export function unpackProgress({ packed, payloadHash }: SealedProgress, address: string): Payload | null {
  const payload = unzipped(packed);
  return hashOf(payload, address) === payloadHash ? JSON.parse(payload) : null;
}

function unzipped(packed: Uint8Array): string {
  try {
    return gunzipSync(packed).toString();
  } catch {
    return '';
  }
}

function hashOf(payload: string, address: string): string {
  return sha256(address + payload);
}
