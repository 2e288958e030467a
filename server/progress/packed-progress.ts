import { gunzipSync, gzipSync } from 'node:zlib';
import { z } from 'zod';
import { resultOf } from '../../src/basics/steps';
import { byId } from '../../src/core/schedule/lookups';
import type { ProgressSummary } from '../../src/interchange/team/administration';
import type { P6Connection } from '../../src/interchange/team/connections';
import {
  type ActivityProgress,
  type ImportedProgress,
  importedProgress,
  progressIn,
} from '../../src/interchange/xer/imported-progress';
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

export interface Payload {
  /** The `ObjectId` of the project in P6. */
  projectObjectId: string;
  /** The import that the project goes back to, where that is known. */
  importId?: string;
  rows: ProgressRow[];
}

const aTime = z.number().min(-8.64e15).max(8.64e15).nullable();

const anActivity: z.ZodType<ActivityProgress> = z.object({
  id: z.string().default(''),
  code: z.string(),
  status: z.enum(['not-started', 'in-progress', 'complete']),
  percentComplete: z.number(),
  physicalPercent: z.number().exactOptional(),
  actualStart: aTime,
  actualFinish: aTime,
  originalDurationHours: z.number().nullable().default(null),
  remainingDurationHours: z.number().nullable(),
});

const anImportedProgress: z.ZodType<ImportedProgress> = z.object({
  importId: z.string(),
  changed: z.array(
    z.object({
      id: z.string(),
      progress: z.object({
        actualStart: aTime,
        actualFinish: aTime,
        remainingHours: z.number().nullable(),
        percent: z.number(),
      }),
    }),
  ),
});

const aPush = z.object({
  schedule: z.object({
    projectId: z.string().regex(/^\d+$/, 'must be the number of a project in P6: import the project from P6 again'),
    projectCode: z.string(),
    projectName: z.string(),
    dataDate: aTime,
    activities: z.array(anActivity),
    // The application reads the tables of the import itself. Others may send these.
    importedProgress: anImportedProgress.nullish(),
    sourceXer: z
      .record(z.string(), z.array(z.record(z.string(), z.string())))
      .nullable()
      .default(null),
  }),
});

/** Takes the progress out of a project that was sent in gzip. For a large one that takes seconds. */
export function readProgress(body: Uint8Array, address: string): PackedProgress {
  const { schedule } = checked(unpackedJson(body), aPush);
  const { projectId, projectCode, projectName, dataDate, activities } = schedule;
  const imported = schedule.importedProgress ?? resultOf(importedProgress(schedule));
  const payload = JSON.stringify({
    projectObjectId: projectId,
    ...(imported && { importId: imported.importId }),
    rows: progressOf(activities, imported),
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

/**
 * Beside what P6 had at the import, where that is known. Activities that have not started are in it too: one whose progress
 * was taken back here would stay started in P6.
 */
export function progressOf(
  activities: readonly ActivityProgress[],
  imported: ImportedProgress | null = null,
): ProgressRow[] {
  const before = byId(imported?.changed ?? []);
  return activities.map((activity) => {
    const { id, code } = activity;
    const progress = progressIn(activity);
    return { id, code, ...progress, ...(imported && { known: before.get(id)?.progress ?? progress }) };
  });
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
