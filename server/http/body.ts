import type { IncomingMessage } from 'node:http';
import { z } from 'zod';
import { Refusal } from '../refusal';

export const kilobyte = 1024;
export const megabyte = 1024 * kilobyte;

/** A text that a `text` column keeps as it is: without control characters and halves of characters. */
export const aPlainText = z.string().regex(/^[^\p{Cc}\p{Cs}]*$/u, 'must not hold control characters');

export const anId = aPlainText.min(1).max(400);

/** Reading and checking take time and memory for each value: millions of short ones would end the server. */
const mostValues = 200_000;

/** What lies far deeper can be read, but not written again. */
const deepestValue = 1000;

/** The JSON body of a request, as a schema takes it. Refuses one that is larger than the limit, or damaged. */
export async function bodyOf<Body>(request: IncomingMessage, schema: z.ZodType<Body>, limit = megabyte): Promise<Body> {
  const chunks: Buffer[] = [];
  for await (const chunk of chunksOf(request, limit)) chunks.push(chunk);
  const body = Buffer.concat(chunks);
  refuseCrowded(body);
  let json: unknown;
  try {
    json = JSON.parse(body.toString());
  } catch {
    throw damaged();
  }
  return checked(json, schema);
}

const [quote, backslash, comma, bracket, brace, bracketEnd, braceEnd] = Buffer.from('"\\,[{]}');

/** Refuses a JSON text of too many values, or too deep ones, before any of them takes room. */
function refuseCrowded(json: Buffer): void {
  let isInText = false;
  let values = 0;
  let depth = 0;
  for (let at = 0; at < json.length; at++) {
    const sign = json[at];
    if (sign === quote) isInText = !isInText;
    else if (isInText) at += sign === backslash ? 1 : 0;
    else if (sign === comma) values++;
    else if (sign === bracket || sign === brace) {
      values++;
      depth++;
    } else if (sign === bracketEnd || sign === braceEnd) depth--;
    if (depth > deepestValue) throw damaged();
    if (values > mostValues) throw new Refusal(413, 'The server cannot take this: it holds too many values.');
  }
}

/** A value as a schema takes it, or a refusal. That names the field but never its value, which may be a password. */
export function checked<Value>(json: unknown, schema: z.ZodType<Value>): Value {
  const { success, data, error } = schema.safeParse(json);
  if (success) return data;
  const [{ path, message }] = error.issues;
  throw new Refusal(400, `The server cannot use ${path.length > 0 ? `"${path.join('.')}"` : 'this'} (${message}).`);
}

/** The bytes of a body as they arrive, up to a limit. */
export async function* chunksOf(request: IncomingMessage, limit: number): AsyncGenerator<Buffer> {
  if (Number(request.headers['content-length']) > limit) throw tooLarge(limit);
  let size = 0;
  try {
    for await (const chunk of request.iterator({ destroyOnReturn: false })) {
      size += chunk.length;
      if (size > limit) break;
      yield chunk;
    }
  } catch {
    throw damaged();
  } finally {
    // The rest is let through unread, so that the sender gets to hear the refusal.
    request.resume();
  }
  if (size > limit) throw tooLarge(limit);
}

export function damaged(): Refusal {
  return new Refusal(400, 'The server cannot read what was sent: it is damaged or incomplete.');
}

function tooLarge(limit: number): Refusal {
  const size = limit < megabyte ? `${limit / kilobyte} kB` : `${limit / megabyte} MB`;
  return new Refusal(413, `The server cannot take this: it is larger than ${size}.`);
}
