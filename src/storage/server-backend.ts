/*
 * Builds a storage backend whose operations are HTTP requests below /api/ on one server. They go
 * through four small helpers that share the address and token: one returns the parsed answer, one
 * drops it, one packs a large body first and reports on that, and one turns a 404 into null.
 * Several operations then hold the answer against a shape, so that JSON from some other host ends
 * in an error and not in odd data. The export of the audit calls fetch itself, since its answer is
 * CSV and not JSON.
 */
import { listOf, recordOf } from '../basics/shapes';
import { compareText } from '../basics/texts';
import { stripTrailingSlashes } from '../basics/web-address';
import { readDashboard } from '../core/reports/dashboard/read-dashboard';
import { projectFileOf } from '../interchange/project-file';
import type { SignedInUser } from '../interchange/team/accounts';
import {
  type ApprovalOutcome,
  aConnectionCheck,
  aP6Connection,
  aP6ProjectRow,
  type SmtpSettings,
} from '../interchange/team/connections';
import { aProjectListEntry, aVersion } from '../interchange/team/project-list';
import type { Administration } from './administration';
import type { OnProgress, OnSaving, StoredProject } from './backend';
import { toJsonBlob } from './large-json';
import { answerOf, type Method, ServerError, serverRequest, unreachableAt } from './server-request';

export interface ServerBackend extends Administration {
  kind: 'server';
  /**
   * The address as it was typed, trailing slashes included; error sentences quote it in this form.
   */
  base: string;
  token: string;
  /**
   * Tells the server and leaves this object as it is, so later calls still send the same token.
   */
  signOut: () => Promise<void>;
}

/**
 * The version is required, so a save that is answered with other JSON fails and does not count as
 * stored.
 */
const aReceipt = recordOf<{ version: number }>({ version: aVersion }, ['version']);

/**
 * Written by serverPlace and looked for by isServerPlace. With another prefix, a place that was
 * recorded earlier would no longer be recognised.
 */
const placePrefix = 'server:';

/** The place for which a server stands, by its address. */
export const serverPlace = (base: string) => placePrefix + stripTrailingSlashes(base);

export const isServerPlace = (place: string) => place.startsWith(placePrefix);

/** Turns every operation into a request to a Vantrel Server. */
export function serverBackend(base: string, token: string, user: SignedInUser | null, pdf = true): ServerBackend {
  const address = stripTrailingSlashes(base);
  // The cast checks nothing at run time; where the form of an answer matters, the caller passes it
  // to answerOf. The base goes in as typed because serverRequest strips it and quotes it in
  // errors. Progress here is that of reading the answer.
  const ask = <Answer>(method: Method, path: string, body?: object, onProgress?: OnProgress) =>
    serverRequest(base, method, path, token, body, onProgress) as Promise<Answer>;
  // Waits for the request, so a refusal still rejects, but lets go of whatever the server answers.
  const tell = async (method: Method, path: string, body?: object) => {
    await ask(method, path, body);
  };
  const send = async <Answer>(method: Method, path: string, body: object, onProgress?: OnSaving) => {
    const json = await toJsonBlob(body, onProgress);
    // Comes between packing and the request, so a listener can tell the two stretches of waiting
    // apart.
    onProgress?.('sending');
    // The listener is not passed on, or the numbers from reading the answer would follow
    // "sending". The body is a Blob by now, so serverRequest does not pack it again.
    return ask<Answer>(method, path, json);
  };
  const find = <Answer>(path: string, onProgress?: OnProgress) =>
    ask<Answer>('GET', path, undefined, onProgress).catch((error) => {
      // Other failures, a 401 or a dead network for instance, go on to the caller, who would
      // otherwise take the project for missing.
      if (error instanceof ServerError && error.status === 404) return null;
      throw error;
    });

  return {
    kind: 'server',
    base,
    token,
    place: serverPlace(base),
    label: `Vantrel Server (${address})`,
    caps: { email: true, p6: true, pdf, alwaysOn: true, multiUser: true },
    user,
    signOut: () => tell('POST', api`logout`),

    listProjects: async () => answerOf(base, listOf(aProjectListEntry), await ask('GET', api`projects`)),
    getProject: async (id, onProgress) => {
      const stored = await find<StoredProject>(api`projects/${id}`, onProgress);
      return stored && { project: projectFileOf(stored.project), version: stored.version };
    },
    getSchedule: async (id) => {
      // A server that does not know this question answers with the whole project.
      const stored = await find<StoredProject>(withQuery(api`projects/${id}`, { without: 'tables' }));
      // Takes the schedule alone, so it makes no difference which of the two answers has come.
      return stored && projectFileOf(stored.project).schedule;
    },
    // Resolves to the version in the server's receipt. A 409 that carries a version rejects with
    // the VersionConflictError that serverRequest throws.
    saveProject: async (id, project, expectedVersion, onProgress, expectedSavedAt) => {
      const save = { project, expectedVersion, expectedSavedAt };
      const answer = await send('PUT', api`projects/${id}`, save, onProgress);
      return answerOf(base, aReceipt, answer).version;
    },
    deleteProject: (id) => tell('DELETE', api`projects/${id}`),

    listDashboards: async () => {
      const listed = answerOf(base, listOf(readDashboard), await ask('GET', api`dashboards`));
      return listed.sort((a, b) => compareText(a.name, b.name));
    },
    getDashboard: async (id) => readDashboard(await find(api`dashboards/${id}`)) ?? null,
    saveDashboard: (dashboard) => tell('PUT', api`dashboards/${dashboard.id}`, dashboard),
    deleteDashboard: (id) => tell('DELETE', api`dashboards/${id}`),

    listSchedules: () => ask('GET', api`schedules`),
    saveSchedule: (schedule) => ask('PUT', api`schedules/${schedule.id}`, schedule),
    deleteSchedule: (id) => tell('DELETE', api`schedules/${id}`),
    runScheduleNow: (id) => ask('POST', api`schedules/${id}/run`),
    listRuns: (id) => ask('GET', id === undefined ? api`runs` : api`schedules/${id}/runs`),

    getSmtp: async () => {
      const settings = await ask<SmtpSettings | null>('GET', api`settings/smtp`);
      // An empty object means that no account is set, and an empty answer, which arrives as null,
      // is treated alike.
      return Object.keys(settings ?? {}).length > 0 ? settings : null;
    },
    setSmtp: (settings) => tell('PUT', api`settings/smtp`, settings),
    testSmtp: async (smtp, to) =>
      (await ask<{ message: string }>('POST', api`settings/smtp/test`, { smtp, to })).message,

    getP6: async () => answerOf(base, listOf(aP6Connection), await ask('GET', api`settings/p6`)),
    setP6: (connections) => tell('PUT', api`settings/p6`, connections),
    p6Test: async (connection) => answerOf(base, aConnectionCheck, await ask('POST', api`p6/test`, { connection })),
    p6Projects: async (id) => answerOf(base, listOf(aP6ProjectRow), await ask('GET', api`p6/${id}/projects`)),
    p6Import: (id, objectId) => ask('POST', api`p6/${id}/import`, { objectId }),
    // Uses send and not ask, so that the listener hears of the packing of the schedule.
    p6Push: (id, schedule, onProgress) => send('POST', api`p6/${id}/push`, { schedule }, onProgress),

    listUsers: () => ask('GET', api`users`),
    saveUser: (id, user) => tell('PUT', api`users/${id}`, user),
    deleteUser: (id) => tell('DELETE', api`users/${id}`),
    getSecurity: () => ask('GET', api`security`),
    setSecurity: (change) => ask('PUT', api`security`, change),
    listApprovals: (status) => ask('GET', status === undefined ? api`approvals` : `${api`approvals`}?status=${status}`),
    getApproval: (id) => ask('GET', api`approvals/${id}`),
    // An empty answer arrives as null and becomes an empty outcome, so callers get an object
    // either way.
    decideApproval: async (id, approve, reason) =>
      (await ask<ApprovalOutcome | null>('POST', decisionPath(id, approve), { reason })) ?? {},
    listAudit: (filters = {}) => ask('GET', withQuery(api`audit`, filters)),
    verifyAudit: () => ask('GET', api`audit/verify`),
    exportAudit: async () => {
      const unreachable = unreachableAt(base);
      const headers = { Authorization: `Bearer ${token}` };
      const response = await fetch(address + api`audit/export.csv`, { headers }).catch(unreachable);
      if (!response.ok) throw new Error(`Export failed (${response.status})`);
      // The connection can still break after the headers have come, so reading the body needs the
      // same handler as the fetch.
      return response.blob().catch(unreachable);
    },
    getAisoc: () => ask('GET', api`aisoc`),
    setAisoc: (settings) => tell('PUT', api`aisoc`, settings),
    testAisoc: (settings) => ask('POST', api`aisoc/test`, settings),
    flushAisoc: () => ask('POST', api`aisoc/flush`),
  };
}

function decisionPath(id: string, approve: boolean): string {
  return approve ? api`approvals/${id}/approve` : api`approvals/${id}/reject`;
}

/** The path with those members that say something. */
function withQuery(path: string, members: object): string {
  // Zero and false are kept. An action of "" and an undefined before leave the bare path, while
  // login, 9 and 50 give "?action=login&before=9&limit=50".
  const given = Object.entries(members).filter(([, value]) => value !== undefined && value !== '');
  return given.length > 0 ? `${path}?${new URLSearchParams(given)}` : path;
}

/** The path of a request; the ids in it may hold any character. */
function api(parts: TemplateStringsArray, ...ids: string[]): string {
  // Encodes the ids but not the literal parts: "a b/c" becomes "a%20b%2Fc", so a slash in an id
  // cannot start another path segment.
  return `/api/${String.raw(parts, ...ids.map(encodeURIComponent))}`;
}
