/*
 * Runs an HTTP or HTTPS server on this machine that answers the REST requests of a P6 client from
 * a copy of XER tables. A request is noted first, then may be silenced, and must pass the sign-in
 * before it can export, update or read objects. The copy, the open sessions, the progress received
 * and the count of batches live as long as the server. The switches are looked up anew for each
 * request, so a test can change the behaviour between two of them.
 */
import { randomUUID } from 'node:crypto';
import { once } from 'node:events';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import { createServer as createSecureServer } from 'node:https';
import type { AddressInfo } from 'node:net';
import { text } from 'node:stream/consumers';
import { resultOf } from '../../../src/basics/steps';
import type { XerTables } from '../../../src/core/schedule/schedule';
import { rowsOf } from '../../../src/core/schedule/xer-source';
import type { P6Connection } from '../../../src/interchange/team/connections';
import { writeXerText } from '../../../src/interchange/xer/write-text';
import { throwAwayCertificate } from '../../certificate.fixture';
import { type P6Object, p6Objects, takeProgress } from './objects.fixture';

/** How a stand-in behaves. All of it can be changed while it runs. */
interface StandInSwitches {
  /** Whether the user may export whole projects. */
  mayExport: boolean;
  /** Whether the user may change activities. */
  mayUpdate: boolean;
  /** The most records in one answer. */
  pageSize: number;
  /**
   * Whether numbers in JSON answers are sent as texts, so that 7 arrives as "7".
   */
  numbersAsTexts: boolean;
  /** Requests whose path holds this text are never answered; '/' silences all. */
  silentAt: string | null;
  /** The batch of progress that is refused, counted from 1. */
  refusedBatch: number | null;
}

/** A small stand-in for Primavera P6 EPPM on this machine. */
export interface StandInP6 {
  /** Leads to it. */
  connection: P6Connection;
  /**
   * The very object the server reads: set its fields, as replacing the object has no effect.
   */
  switches: StandInSwitches;
  /** What was sent of each activity, in the order of arrival. `Id` is the Activity ID. */
  progress: () => P6Object[];
  /** The requests that have arrived, such as "GET /project". */
  requests: string[];
  /**
   * Ends open requests too, and resolves once the port is free.
   */
  close: () => Promise<void>;
}

/** Holds the projects of an XER file's tables. With `https`, its certificate is one of the company's own. */
export async function standInP6(
  tables: XerTables,
  { https = false, ...switched }: Partial<StandInSwitches> & { https?: boolean } = {},
): Promise<StandInP6> {
  // Progress is applied to this copy, which leaves the tables of the caller as they were.
  const held = structuredClone(tables);
  const sessions = new Set<string>();
  const progress: P6Object[] = [];
  let batches = 0;

  const certificate = https ? throwAwayCertificate() : null;
  const answer = async (request: IncomingMessage, response: ServerResponse) => {
    // The body is read to its end first, so a request is listed only after it has arrived whole.
    const body = await text(request);
    const { pathname, searchParams } = new URL(request.url!, 'http://p6');
    // "/p6ws/restapi/project" becomes "/project"; a path outside the interface stays as it is and
    // gets a 404 below.
    const path = pathname.replace(/^\/p6ws\/restapi/, '');
    // `standIn`, `switches` and `connection` are declared further down. They are set by the time a
    // client can know the port and send something.
    standIn.requests.push(`${request.method} ${path}`);
    // Leaves the request open until the client gives up or the server is closed, which is how a
    // time limit can be tested.
    if (switches.silentAt !== null && path.includes(switches.silentAt)) return;
    const send = (status: number, content: unknown, headers = {}) => {
      const asJson = JSON.stringify(content, (_, value) =>
        switches.numbersAsTexts && typeof value === 'number' ? String(value) : value,
      );
      response.writeHead(status, { 'Content-Type': 'application/json', ...headers }).end(asJson);
    };
    if (!pathname.startsWith('/p6ws/restapi/')) {
      return void response.writeHead(404, { 'Content-Type': 'text/html' }).end('<html>Not here</html>');
    }

    if (path === '/login') {
      // The bytes are read as UTF-8, so a client that encodes the password's umlauts otherwise is
      // refused.
      const account = Buffer.from(String(request.headers.authtoken), 'base64').toString();
      if (account !== `${connection.user}:${connection.password}`) return send(401, { message: 'Invalid login' });
      if (searchParams.get('DatabaseName') !== connection.database) return send(500, { message: 'Unknown database' });
      const session = randomUUID();
      sessions.add(session);
      // Two cookies, so that a client which keeps only one of them is found out by the next
      // request.
      return send(200, 'true', { 'Set-Cookie': [`JSESSIONID=${session}; Path=/p6ws; HttpOnly`, 'node=1; Path=/'] });
    }
    // The client must return both cookies in this order and without their attributes, as in
    // "JSESSIONID=abc; node=1".
    const session = request.headers.cookie?.match(/^JSESSIONID=([^;]+); node=1$/)?.[1] ?? '';
    // Either an open session or the token will do. After the logout a session no longer counts.
    if (!sessions.has(session) && request.headers.authorization !== `Bearer ${connection.token}`) {
      return send(401, { message: 'Not signed in' });
    }
    if (path === '/logout') return send(200, sessions.delete(session));

    if (path === '/export/exportXERProject') {
      if (!switches.mayExport) return send(403, { message: 'Export Project Data is missing' });
      const [id] = JSON.parse(body).ProjectObjectId;
      // The tables hold ids as texts while the request may bring a number, hence the conversion.
      // The project only has to exist: everything held is exported, not just that project.
      if (!rowsOf(held, 'PROJECT').some((row) => row.proj_id === String(id))) {
        return send(404, { message: 'No project' });
      }
      response.writeHead(200, { 'Content-Type': 'application/octet-stream' });
      resultOf(writeXerText(held, (part) => response.write(part)));
      return response.end();
    }
    if (request.method === 'PUT' && path === '/activity') {
      if (!switches.mayUpdate) return send(403, { message: 'Edit Activities is missing' });
      const sent: P6Object[] = JSON.parse(body);
      // An empty list does not raise the count, so a mere check of the privilege shifts nothing.
      // With `refusedBatch` 2 the first batch is taken, the second is refused whole, and the third
      // is taken again.
      if (sent.length > 0 && ++batches === switches.refusedBatch) return send(500, { message: 'Activity is locked' });
      progress.push(...sent.map((changes) => takeProgress(held, changes)));
      return send(200, true);
    }

    // "/project/fields" asks for the names of the fields, and "/project" for the records.
    const [, object, isFields] = path.match(/^\/(\w+)(\/fields)?$/) ?? [];
    const records = p6Objects(held, object);
    if (!records) return send(404, { message: 'Not found' });
    // The first record stands for all. Without records there are no names to compare with, so
    // unknown fields are then let through.
    const names = Object.keys(records[0] ?? {});
    if (isFields) return void response.writeHead(200, { 'Content-Type': 'text/plain' }).end(names.join(','));
    const fields = searchParams.get('Fields')?.split(',') ?? ['ObjectId'];
    if (records.length > 0 && fields.some((field) => !names.includes(field))) return send(400, { message: 'No field' });
    const order = searchParams.get('OrderBy');
    // Filtering makes a new array, so the sorting below does not reorder the records themselves.
    const found = records.filter(filterOf(searchParams.get('Filter')));
    if (order) found.sort((a, b) => Number(a[order]) - Number(b[order]));
    // Nothing tells the client that more records follow. With a page size of 2 and the ids 3, 5
    // and 9 it gets 3 and 5, and must ask for "ObjectId:gt:5" to get 9.
    const page = found.slice(0, switches.pageSize);
    send(
      200,
      page.map((record) => Object.fromEntries(fields.map((field) => [field, record[field]]))),
    );
  };

  const server = certificate ? createSecureServer(certificate, answer) : createServer(answer);
  // Port 0 lets the system pick a free one, which can be read only once the server is listening.
  await once(server.listen(0, '127.0.0.1'), 'listening');
  const { port } = server.address() as AddressInfo;
  // The server compares sign-ins with this object, whose copy goes to the test.
  const connection: P6Connection = {
    id: 'p6-stand-in',
    name: 'Company P6',
    kind: 'eppm',
    auth: 'session',
    url: `${certificate ? 'https' : 'http'}://127.0.0.1:${port}/p6ws/restapi`,
    database: 'PMDB',
    user: 'planner',
    password: 'Grüße aus P6',
    token: randomUUID(),
    ...(certificate && { caCert: certificate.cert }),
  };
  // The defaults describe a P6 that allows everything and answers in one page; what the caller
  // passed overrides them.
  const switches: StandInSwitches = {
    mayExport: true,
    mayUpdate: true,
    pageSize: Number.POSITIVE_INFINITY,
    numbersAsTexts: false,
    silentAt: null,
    refusedBatch: null,
    ...switched,
  };
  const standIn: StandInP6 = {
    // A copy, so that a test can change it and be refused.
    connection: { ...connection },
    switches,
    progress: () => progress,
    requests: [],
    close: async () => {
      // Closing alone would wait for connections that are kept alive or were never answered, so
      // they are cut.
      server.close().closeAllConnections();
      await once(server, 'close');
    },
  };
  return standIn;
}

/** Tells whether a record passes a filter such as "ProjectObjectId:eq:1 :and: ObjectId:gt:7". */
function filterOf(filter: string | null): (record: P6Object) => boolean {
  // No filter gives no terms, and then every record passes.
  const terms = (filter ?? '').split(' :and: ').filter(Boolean);
  return (record) =>
    terms.every((term) => {
      // Knows only "eq" and "gt": a term of another form does not match and makes this throw.
      const [, name, relation, value] = term.match(/^(\w+):(eq|gt):(.+)$/)!;
      // "eq" compares texts, so 7 equals "7". "gt" compares numbers, as 10 would come before 9 in
      // a comparison of texts.
      return relation === 'eq' ? String(record[name]) === value : Number(record[name]) > Number(value);
    });
}
