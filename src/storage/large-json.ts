import { readJsonInSteps } from '../interchange/read-json';
import { writeJsonInSteps } from '../interchange/write-json';
import { fileParts } from '../platform/files';
import { runInSteps } from '../ui/timing';
import type { OnProgress } from './backend';

/** A value as compact JSON, written in steps: a large project would hold the page up for seconds. */
export async function toJsonBlob(value: object, onProgress?: OnProgress): Promise<Blob> {
  const parts = fileParts();
  await runInSteps(writeJsonInSteps(value, parts.add, { compact: true }), onProgress);
  return parts.blob('application/json');
}

/** The value in a blob or an answer, read in steps. Throws a `SyntaxError` when it is no JSON. */
export async function fromJsonBlob(json: Blob | Response, onProgress?: OnProgress): Promise<unknown> {
  return runInSteps(readJsonInSteps(new Uint8Array(await json.arrayBuffer())), onProgress);
}
