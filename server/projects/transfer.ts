import type { IncomingMessage } from 'node:http';
import { Readable } from 'node:stream';
import { buffer } from 'node:stream/consumers';
import { pipeline } from 'node:stream/promises';
import { ReadableStream } from 'node:stream/web';
import { createGunzip, createGzip } from 'node:zlib';
import { type HeavyWork, tooLarge } from '../heavy/heavy-work';
import { chunksOf, kilobyte, megabyte } from '../http/body';
import { readUpload, type Upload } from './upload';

/** Well over twice a project of 50,000 activities with its XER tables. */
const largestBody = 600 * megabyte;

/** The database takes and gives a value whole, as a text of twice its length. */
const largestPacked = 100 * megabyte;

/** So little is read as fast as a thread starts, whatever stands in it. */
const smallBody = 64 * kilobyte;

const quickly = { level: 1, chunkSize: megabyte / 4 };

/** Receives the body of a save. */
export async function receiveProject(request: IncomingMessage, heavyWork: HeavyWork): Promise<Upload> {
  const upload = await receiveLarge(request, readUpload, (body) => heavyWork('readUpload', body));
  if (upload.packed.length > largestPacked) throw tooLarge();
  return upload;
}

/**
 * Receives a body that may hold a whole project, and has it read here or in another thread. The server answers others
 * meanwhile, however large it is.
 */
export async function receiveLarge<Result>(
  request: IncomingMessage,
  readHere: (body: Uint8Array) => Result,
  readElsewhere: (body: Uint8Array) => Promise<Result>,
): Promise<Result> {
  // Compressed as it arrives, a body takes little room while it waits for its turn.
  const gzip = createGzip(quickly);
  const body = await pipeline(chunksOf(request, largestBody), gzip, buffer);
  return gzip.bytesWritten <= smallBody ? readHere(body) : readElsewhere(body);
}

/** Answers with the stored text of a project. */
export function sendProject(request: IncomingMessage, packed: Uint8Array, version: number): Response {
  return sendPacked(request, packed, `{"version":${version},"project":`, '}');
}

/** Answers with a compressed JSON text, which is streamed and never parsed, and what stands around it. */
export function sendPacked(request: IncomingMessage, packed: Uint8Array, before = '', after = ''): Response {
  async function* text() {
    yield before;
    yield* createGunzip({ chunkSize: quickly.chunkSize }).end(packed);
    yield after;
  }
  return sendJson(request, text());
}

/** Answers with a JSON text whose parts are made as fast as they are taken, so that it is never whole in memory. */
export function sendJson(request: IncomingMessage, text: AsyncIterable<string | Uint8Array>): Response {
  const compressed = /\bgzip\b/.test(request.headers['accept-encoding'] ?? '');
  const plain = Readable.from(text, { objectMode: false });
  const body = ReadableStream.from(compressed ? plain.compose(createGzip(quickly)) : plain);
  return new Response(body as BodyInit, {
    headers: { 'Content-Type': 'application/json', ...(compressed && { 'Content-Encoding': 'gzip' }) },
  });
}
