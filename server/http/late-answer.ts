import { ReadableStream } from 'node:stream/web';
import { setTimeout as delay } from 'node:timers/promises';

const signOfLifeEveryMs = 15_000;

/**
 * Answers with what takes minutes and never fails. Some browsers and proxies give up on a server that says nothing for a
 * minute, so blanks go ahead, which JSON allows.
 */
export function lateAnswer(coming: Promise<object>): Response {
  async function* text() {
    let result: object | undefined;
    const arrival = coming.then((value) => {
      result = value;
    });
    while (!result) {
      yield Buffer.from(' ');
      await Promise.race([arrival, delay(signOfLifeEveryMs, undefined, { ref: false })]);
    }
    yield Buffer.from(JSON.stringify(result));
  }
  const body = ReadableStream.from(text());
  return new Response(body as BodyInit, { headers: { 'Content-Type': 'application/json' } });
}
