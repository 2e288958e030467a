/*
 * Checks, against a stubbed fetch, how backend operations turn into HTTP requests and how the
 * answers turn into results or errors. `answering` replaces the global fetch, records what is sent
 * and gives one fixed answer, so a test first sets the answer, then runs an operation, then looks
 * at the recorded request or the outcome. One backend serves most of the tests, which works
 * because it keeps no state between calls. The first group looks at method, path, headers and
 * body, the second at refusals, web pages and empty answers.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import type { Schedule } from '../core/schedule/schedule';
import type { P6Connection, SmtpSettings } from '../interchange/team/connections';
import { type OnSaving, VersionConflictError } from './backend';
import { projectNamed } from './contract.fixture';
import { serverBackend } from './server-backend';
import { serverLogin, serverStatus } from './server-request';

/**
 * Ends in two slashes, so that a test can tell the stripped address, which requests and the label
 * use, from the typed one, which error sentences quote.
 */
const address = 'https://plans.example//';
const backend = serverBackend(address, 'secret', null);
const webPage = '<!doctype html><title>Welcome</title>';

/** Lets every request get this answer. The result lists what has been sent. */
function answering(text: string | null, status = 200): Request[] {
  // Still empty when it is handed back; it fills as fetch is called, so read it after the
  // operation has run.
  const sent: Request[] = [];
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
    // A full URL ignores the base given here. A relative path would resolve against the page's
    // host, as it does in a browser.
    sent.push(new Request(new URL(url, 'https://page.example'), init));
    // Built anew for each request, because the body of a Response can be read just once.
    return new Response(text, { status });
  });
  return sent;
}

afterEach(() => vi.unstubAllGlobals());

describe('requests', () => {
  const smtp = { host: 'mail' } as SmtpSettings;
  const connection = { id: 'c' } as P6Connection;
  const schedule = { projectCode: 'P' } as Schedule;

  // The third member is the expected body. Where it is left out, the request must have neither a
  // body nor a content type.
  it.each<[string, () => Promise<unknown>, unknown?]>([
    ['GET projects/p?without=tables', () => backend.getSchedule!('p')],
    ['DELETE projects/a%20b%2Fc', () => backend.deleteProject('a b/c')],
    ['POST logout', () => backend.signOut()],
    ['POST schedules/s/run', () => backend.runScheduleNow('s')],
    ['GET schedules/s/runs', () => backend.listRuns('s')],
    ['GET runs', () => backend.listRuns()],
    ['PUT settings/smtp', () => backend.setSmtp(smtp), smtp],
    ['POST settings/smtp/test', () => backend.testSmtp(smtp, 'me'), { smtp, to: 'me' }],
    ['PUT settings/p6', () => backend.setP6([]), []],
    ['POST p6/test', () => backend.p6Test(connection), { connection }],
    ['GET p6/c/projects', () => backend.p6Projects('c')],
    ['POST p6/c/import', () => backend.p6Import('c', 7), { objectId: 7 }],
    ['POST p6/c/push', () => backend.p6Push('c', schedule), { schedule }],
    ['GET approvals?status=pending', () => backend.listApprovals('pending')],
    ['POST approvals/a/reject', () => backend.decideApproval('a', false, 'No'), { reason: 'No' }],
    ['GET audit', () => backend.listAudit({ action: '', before: undefined })],
    ['GET audit?action=login&before=9&limit=50', () => backend.listAudit({ action: 'login', before: 9, limit: 50 })],
    ['GET audit/export.csv', () => backend.exportAudit()],
  ])('sends %s', async (line, operation, body) => {
    const sent = answering('{}');
    // Some want more in an answer, which is no matter here.
    await operation().catch(() => {});
    const [request] = sent;
    expect(`${request.method} ${request.url}`).toBe(line.replace(' ', ' https://plans.example/api/'));
    expect(Object.fromEntries(request.headers)).toEqual({
      authorization: 'Bearer secret',
      ...(body !== undefined && { 'content-type': 'application/json' }),
    });
    // JSON.stringify(undefined) gives undefined, which becomes the empty text of a request without
    // a body. The empty list of setP6 still counts as a body, "[]".
    expect(await request.text()).toBe(JSON.stringify(body) ?? '');
  });

  it.each<[string, (hear: OnSaving) => Promise<unknown>]>([
    ['save', (hear) => backend.saveProject('p', projectNamed('P'), 1, hear)],
    ['push to P6', (hear) => backend.p6Push('c', schedule, hear)],
  ])('a %s is on its way once it is packed, until the answer has come', async (_, send) => {
    const heard: unknown[] = [];
    vi.stubGlobal('fetch', async () => {
      // Runs when the request goes out: packing must be over by then and have been reported as
      // such.
      expect(heard.at(-1)).toBe('sending');
      return new Response('{"version":2}');
    });
    await send((share) => heard.push(share));
    expect(heard.filter((share) => typeof share !== 'number')).toEqual(['sending']);
    // No number may follow, so reading the answer must not report to the same listener.
    expect(heard.at(-1)).toBe('sending');
  });

  it('asks for the status without a token, and takes PDF for granted', async () => {
    // Leaves out pdf, which then has to come out as true.
    const sent = answering('{"needsSetup":true}');
    expect(await serverStatus(address)).toEqual({ needsSetup: true, pdf: true });
    expect([...sent[0].headers]).toEqual([]);
    expect(backend.label).toBe('Vantrel Server (https://plans.example)');
  });

  it.each(['plans.example', 'localhost:4280', '', '/', '//plans.example', 'https://', 'https:plans.example'])(
    'sends neither password nor token to the address "%s"',
    async (typed) => {
      const sent = answering('[]');
      await expect(serverLogin(typed, 'me', 'password')).rejects.toThrow('begins with https://');
      await expect(serverBackend(typed, 'secret', null).listProjects()).rejects.toThrow('Cannot reach');
      expect(sent).toEqual([]);
    },
  );
});

describe('answers', () => {
  it.each([
    [409, '{"error":"Ann saved it.","version":4}', { message: 'Ann saved it.', version: 4 }],
    [409, '{"error":"Taken."}', { message: 'Taken.', status: 409 }],
    [500, null, { message: 'Server error 500', status: 500 }],
    [502, webPage, { message: 'Server error 502', status: 502 }],
    [413, webPage, { message: 'Server error 413', status: 413 }],
    [200, webPage, { message: expect.stringContaining('There is no Vantrel Server') }],
    [200, null, { message: expect.stringContaining('There is no Vantrel Server') }],
  ])('fails a save that gets %i %s', async (status, text, expected) => {
    answering(text, status);
    // Makes the error the value under test. A save that went through would give its version
    // number, which matches no row.
    const failure = await backend.saveProject('p', projectNamed('P')).catch((error) => error);
    expect(failure).toMatchObject(expected);
    // A 409 is a version conflict just when a numeric version comes with it; "Taken." remains an
    // ordinary refusal.
    expect(failure instanceof VersionConflictError).toBe('version' in expected);
  });

  it('takes only 404 for a missing project, and an empty record for no mail account', async () => {
    answering('{"error":"No."}', 404);
    expect(await backend.getProject('p')).toBeNull();
    // A refused sign-in must not look like a project that does not exist, so it is thrown and not
    // turned into null.
    answering('{"error":"No."}', 401);
    await expect(backend.getProject('p')).rejects.toThrow('No.');
    answering('{}');
    expect(await backend.getSmtp()).toBeNull();
    await expect(backend.listProjects()).rejects.toThrow('There is no Vantrel Server');
  });

  it.each([
    [200, webPage],
    [404, webPage],
    [200, '{"status":"ok"}'],
    [200, null],
  ])('sees no Vantrel Server in a host that answers %i %s', async (status, text) => {
    answering(text, status);
    const sentence = `There is no Vantrel Server at ${address}, or it cannot answer.`;
    await expect(serverStatus(address)).rejects.toThrow(sentence);
    // Login is left out for 404, as it reports that as a server error with its status, while the
    // status question takes it for a host without a server.
    if (status === 200) await expect(serverLogin(address, 'me', 'password')).rejects.toThrow(sentence);
  });

  it('names the address as it was typed when nothing answers', async () => {
    vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')));
    await expect(serverStatus(address)).rejects.toThrow(
      `Cannot reach the Vantrel Server at ${address}. Check the address and your network.`,
    );
  });
});
