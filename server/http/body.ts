import type { IncomingMessage } from 'node:http';
import { z } from 'zod';
import { Refusal } from './route';

export const kilobyte = 1024;
export const megabyte = 1024 * kilobyte;

/** A text that a `text` column keeps as it is: without control characters and halves of characters. */
export const aPlainText = z.string().regex(/^[^\p{Cc}\p{Cs}]*$/u, 'must not hold control characters');

export const anId = aPlainText.min(1).max(400);

/** Checking takes time and memory for each value: millions of short ones would end the server. */
const mostValues = 200_000;

/** The JSON body of a request, as a schema takes it. Refuses one that is larger than the limit, or damaged. */
export async function bodyOf<Body>(request: IncomingMessage, schema: z.ZodType<Body>, limit = megabyte): Promise<Body> {
  const chunks: Buffer[] = [];
  for await (const chunk of chunksOf(request, limit)) chunks.push(chunk);
  let json: unknown;
  let values = 0;
  try {
    // Parsing takes any depth of brackets, but what cannot be written again could not be stored or answered.
    json = JSON.parse(Buffer.concat(chunks).toString(), (_, value) => {
      if (++values > mostValues) throw new Refusal(413, 'The server cannot take this: it holds too many values.');
      return value;
    });
  } catch (error) {
    throw error instanceof Refusal ? error : damaged();
  }
  return checked(json, schema);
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
