import { gunzipSync, gzipSync } from 'node:zlib';
import { z } from 'zod';
import type { Activity } from '../../src/core/schedule/activity';
import type { ProgressSummary } from '../../src/interchange/team/administration';
import type { P6Connection } from '../../src/interchange/team/connections';
import { checked } from '../http/body';
import type { ProgressRow } from '../p6/eppm/send-progress';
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

interface Payload {
  /** The `ObjectId` of the project in P6. */
  projectObjectId: string;
  rows: ProgressRow[];
}

/** The fields of an activity that tell its progress. */
type ActivityProgress = Pick<
  Activity,
  'code' | 'status' | 'percentComplete' | 'actualStart' | 'actualFinish' | 'remainingDurationHours'
>;

const aTime = z.number().min(-8.64e15).max(8.64e15).nullable();

const anActivity: z.ZodType<ActivityProgress> = z.object({
  code: z.string(),
  status: z.enum(['not-started', 'in-progress', 'complete']),
  percentComplete: z.number(),
  actualStart: aTime,
  actualFinish: aTime,
  remainingDurationHours: z.number().nullable(),
});

const aPush = z.object({
  schedule: z.object({
    projectId: z.string().regex(/^\d+$/, 'must be the number of a project in P6: import the project from P6 again'),
    projectCode: z.string(),
    projectName: z.string(),
    dataDate: aTime,
    activities: z.array(anActivity),
  }),
});

/** Takes the progress out of a project that was sent in gzip. For a large one that takes seconds. */
export function readProgress(body: Uint8Array, address: string): PackedProgress {
  const { schedule } = checked(unpackedJson(body), aPush);
  const { projectId, projectCode, projectName, dataDate, activities } = schedule;
  const payload = JSON.stringify({ projectObjectId: projectId, rows: progressOf(activities) } satisfies Payload);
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
  return activities.map(({ code, status, percentComplete, actualStart, actualFinish, remainingDurationHours }) => ({
    code,
    actualStart,
    actualFinish,
    remainingHours: status === 'complete' ? 0 : remainingDurationHours,
    percent: percentComplete,
  }));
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
