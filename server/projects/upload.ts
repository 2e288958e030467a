import { gunzipSync, gzipSync } from 'node:zlib';
import { z } from 'zod';
import { messageOf } from '../../src/basics/errors';
import { makeId } from '../../src/basics/ids';
import { sum } from '../../src/basics/numbers';
import { resultOf } from '../../src/basics/steps';
import { fileTablesOf, withoutFileTables } from '../../src/core/schedule/xer-source';
import { type ProjectFile, projectFileOf } from '../../src/interchange/project-file';
import { readJsonInSteps } from '../../src/interchange/read-json';
import { openStoredSchedule } from '../../src/interchange/stored-schedule';
import { type ProjectSummary, summaryOf } from '../../src/interchange/team/project-list';
import { writeJsonInSteps } from '../../src/interchange/write-json';
import { isOfToday } from '../../src/interchange/xer/catch-up';
import { checked, damaged, megabyte } from '../http/body';
import { Refusal } from '../refusal';

/** The body of a save, ready to be stored. */
export interface Upload extends PackedProject {
  summary: ProjectSummary;
  /** When the page made this version, and the one that it goes on from; null when not known. */
  savedAt: string | null;
  expectedSavedAt: string | null;
  expectedVersion: number | null;
}

interface PackedProject {
  /** The JSON text of the project, compressed with gzip. */
  packed: Uint8Array;
  /**
   * The bytes of the tables of files in it, which are the larger half. The rest with `noTables` in their place unpacks as well.
   * Null when there are none, or when the schedule needs them to be understood as today.
   */
  tables: { from: number; length: number } | null;
}

const aMoment = z.iso.datetime().nullable().catch(null);
const aSave = z.object({ project: z.unknown(), expectedVersion: z.int32().nullish(), expectedSavedAt: aMoment });

/** Everybody's list carries a project's code and name, so there they are cut. */
const longestListed = 500;

/** Checks the body of a save, given in gzip, and packs its project. For a large one that takes seconds. */
export function readUpload(body: Uint8Array): Upload {
  const { project, expectedVersion = null, expectedSavedAt } = checked(unpackedJson(body), aSave);
  const file = openable(project);
  const about = {
    summary: listedSummary(file),
    savedAt: aMoment.parse(file.savedAt),
    expectedVersion,
    expectedSavedAt,
  };
  return { ...orDamaged(() => packProject(project as ProjectFile)), ...about };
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
    const file = projectFileOf(project);
    if (file.schedule) openStoredSchedule(file.schedule);
    return file;
  } catch (error) {
    throw new Refusal(400, `The server cannot store this project: ${messageOf(error).replace(/\.?$/, '.')}`);
  }
}

/** The JSON text of a value, compressed. */
export function pack(value: object): Buffer {
  const parts: Buffer[] = [];
  writeText(value, (text) => parts.push(packText(text)));
  return Buffer.concat(parts);
}

/** Stands for the tables of a packed project. */
export const noTables = packText('null');

function packProject(project: ProjectFile): PackedProject {
  const { sourceXer, ...sent } = fileTablesOf(project.schedule ?? {});
  const isApart = (sourceXer || sent.sentXer) && isOfToday(sourceXer);
  if (!project.schedule || !isApart) return { packed: pack(project), tables: null };
  const mark = makeId('tables');
  const parts: Buffer[] = [];
  let tables: PackedProject['tables'] = null;
  const schedule = { ...withoutFileTables(project.schedule), sourceXer: mark };
  writeText({ ...project, schedule }, (text) => {
    const [before, after] = text.split(`"${mark}"`);
    parts.push(packText(before));
    if (after === undefined) return;
    const packed = [
      sourceXer ? pack(sourceXer) : noTables,
      ...Object.entries(sent).flatMap(([name, value]) => [packText(`,"${name}":`), pack(value)]),
    ];
    tables = { from: lengthOf(parts), length: lengthOf(packed) };
    parts.push(...packed, packText(after));
  });
  return { packed: Buffer.concat(parts), tables };
}

const lengthOf = (parts: readonly Buffer[]) => sum(parts.map(({ length }) => length));

/** Part by part, so that it is never whole in memory. */
function writeText(value: object, onPart: (text: string) => void): void {
  resultOf(writeJsonInSteps(value, onPart, { compact: true }));
}

/** Texts that are packed one by one and put together unpack as one. */
function packText(text: string): Buffer {
  return gzipSync(text, { level: 3 });
}

function orDamaged<Result>(work: () => Result): Result {
  try {
    return work();
  } catch (error) {
    // A `RangeError` tells of brackets too deep to follow.
    throw error instanceof SyntaxError || error instanceof RangeError ? damaged() : error;
  }
}
