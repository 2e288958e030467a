import type { AsyncSteps } from '../basics/steps';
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

/**
 * A value as compressed JSON. A project shrinks to a twentieth or less, and its text is never in memory as a whole:
 * a browser has only so much room for blobs, and clears them away when it pleases.
 */
export function packJson(value: object, onProgress?: OnProgress): Promise<ArrayBuffer> {
  return runInSteps(packInSteps(value), onProgress);
}

/** The value that was packed. Throws when the bytes are damaged. */
export async function unpackJson(packed: ArrayBuffer, onProgress?: OnProgress): Promise<unknown> {
  const json = await runInSteps(inflateInSteps(packed), (share) => onProgress?.(share * inflatingShare));
  return runInSteps(readJsonInSteps(json), (share) => onProgress?.(inflatingShare + share * (1 - inflatingShare)));
}

/** The same as a text, which a value can hold that is written as JSON itself. */
export async function packAsText(value: object, onProgress?: OnProgress): Promise<string> {
  const bytes = new Uint8Array(await packJson(value, onProgress));
  const parts: string[] = [];
  // A multiple of three bytes has no padding at its end. A call takes only so many arguments.
  for (let from = 0; from < bytes.length; from += 30_000) {
    parts.push(btoa(String.fromCharCode(...bytes.subarray(from, from + 30_000))));
  }
  return parts.join('');
}

/** The value in such a text. Throws when it is damaged. */
export function unpackText(text: string, onProgress?: OnProgress): Promise<unknown> {
  return unpackJson(Uint8Array.from(atob(text), (character) => character.charCodeAt(0)).buffer, onProgress);
}

/** Of the time that unpacking takes. */
const inflatingShare = 0.2;

/** So many packed bytes give about a megabyte. The browser inflates whatever it is handed in one go. */
const inflatedAtOnce = 50_000;

async function* packInSteps(value: object): AsyncSteps<ArrayBuffer> {
  const { readable, writable } = new CompressionStream('gzip');
  const packed = new Response(readable).arrayBuffer();
  const writer = writable.getWriter();
  const encoder = new TextEncoder();
  let written = Promise.resolve();
  const write = (text: string) => {
    written = writer.write(encoder.encode(text));
  };
  for (const share of writeJsonInSteps(value, write, { compact: true })) {
    await written;
    yield share;
  }
  await writer.close();
  return packed;
}

async function* inflateInSteps(packed: ArrayBuffer): AsyncSteps<Uint8Array> {
  // The last bytes tell the length. Joining the pieces afterwards would be one long step, and need twice the memory.
  const bytes = new Uint8Array(new DataView(packed).getUint32(packed.byteLength - 4, true));
  let taken = 0;
  const source = new ReadableStream<BufferSource>({
    pull: (pieces) => {
      pieces.enqueue(new Uint8Array(packed).subarray(taken, taken + inflatedAtOnce));
      taken += inflatedAtOnce;
      if (taken >= packed.byteLength) pieces.close();
    },
  });
  const reader = source.pipeThrough(new DecompressionStream('gzip')).getReader();
  let filled = 0;
  for (let piece = await reader.read(); !piece.done; piece = await reader.read()) {
    bytes.set(piece.value, filled);
    filled += piece.value.length;
    yield filled / bytes.length;
  }
  return bytes;
}
