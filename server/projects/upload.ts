import { gunzipSync, gzipSync } from 'node:zlib';
import { z } from 'zod';
import { messageOf } from '../../src/basics/errors';
import { resultOf } from '../../src/basics/steps';
import { projectFileOf } from '../../src/interchange/project-file';
import { readJsonInSteps } from '../../src/interchange/read-json';
import { type ProjectSummary, summaryOf } from '../../src/interchange/team/project-list';
import { writeJsonInSteps } from '../../src/interchange/write-json';
import { checked, damaged, megabyte } from '../http/body';
import { Refusal } from '../http/route';

/** The body of a save, ready to be stored. */
export interface Upload {
  /** The JSON text of the project, compressed with gzip. */
  packed: Uint8Array;
  summary: ProjectSummary;
  expectedVersion: number | null;
}

const aSave = z.object({ project: z.unknown(), expectedVersion: z.int32().nullish() });

/** Everybody's list carries a project's code and name, so there they are cut. */
const longestListed = 500;

/** Checks the body of a save, given in gzip, and packs its project. For a large one that takes seconds. */
export function readUpload(body: Uint8Array): Upload {
  const { project, expectedVersion = null } = checked(unpackedJson(body), aSave);
  return {
    packed: orDamaged(() => pack(project as object)),
    summary: listedSummary(openable(project)),
    expectedVersion,
  };
}

/** The value in a large body, given in gzip. */
export function unpackedJson(body: Uint8Array): unknown {
  return orDamaged(() => resultOf(readJsonInSteps(gunzipSync(body, { chunkSize: megabyte }))));
}

/** What lists show of a project. */
export function listedSummary(project: Parameters<typeof summaryOf>[0]): ProjectSummary {
  const { code, name, dataDate } = summaryOf(project);
  return { code: code.slice(0, longestListed), name: name.slice(0, longestListed), dataDate };
}

/** What the application could not open must not take the place of what it can. */
function openable(project: unknown) {
  try {
    return projectFileOf(project);
  } catch (error) {
    throw new Refusal(400, `The server cannot store this project: ${messageOf(error)}.`);
  }
}

/**
 * The JSON text of a value, compressed. It is made part by part, so that it is never whole in memory: gzip files that
 * follow each other unpack as one.
 */
export function pack(project: object): Buffer {
  const parts: Buffer[] = [];
  resultOf(writeJsonInSteps(project, (text) => parts.push(gzipSync(text, { level: 3 })), { compact: true }));
  return Buffer.concat(parts);
}

function orDamaged<Result>(work: () => Result): Result {
  try {
    return work();
  } catch (error) {
    // A `RangeError` tells of brackets too deep to follow.
    throw error instanceof SyntaxError || error instanceof RangeError ? damaged() : error;
  }
}
