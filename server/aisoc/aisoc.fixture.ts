import { createServer, type IncomingHttpHeaders } from 'node:http';
import type { AddressInfo } from 'node:net';
import { json } from 'node:stream/consumers';

interface Batch {
  headers: IncomingHttpHeaders;
  body: { connector_id: string; events: { title: string; severity: string; raw_event: { action: string } }[] };
}

/** Stands in for AiSOC, and answers each batch with a status and a body that can be changed. */
export async function standInForAisoc() {
  const batches: Batch[] = [];
  const answer = { status: 200, body: (count: number): object => ({ accepted: count, rejected: 0 }) };
  const http = createServer(async (request, response) => {
    const body = (await json(request)) as Batch['body'];
    if (answer.status === 200) batches.push({ headers: request.headers, body });
    response.writeHead(answer.status).end(JSON.stringify(answer.body(body.events.length)));
  });
  await new Promise<void>((listening) => http.listen(0, '127.0.0.1', listening));
  // It must not keep the tests from ending.
  http.unref();
  const ingestUrl = `http://127.0.0.1:${(http.address() as AddressInfo).port}`;
  return { batches, answer, ingestUrl, titles: () => batches.flatMap(({ body }) => body.events.map((e) => e.title)) };
}
