import { once } from 'node:events';
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { getRequestListener } from '@hono/node-server';
import { Hono } from 'hono';
import { minuteMs } from '../src/basics/time';
import { signInRoutes } from './accounts/sign-in';
import { userRoutes } from './accounts/users';
import { aisocRoutes } from './aisoc/aisoc';
import { forwardingJob } from './aisoc/delivery';
import { recordAlone } from './audit/audit-log';
import { auditRoutes } from './audit/audit-routes';
import { retentionJob } from './audit/retention';
import { openEmbedded } from './database/embedded';
import { migrate } from './database/migrations';
import { openPostgres } from './database/postgres';
import { heavyWork } from './heavy/heavy-work';
import { api } from './http/api';
import { applicationFiles } from './http/application-files';
import type { Route } from './http/route';
import { type Job, startJobs } from './jobs/jobs';
import { codeOf, reasonOf } from './log';
import { mailRoutes } from './mail/mail-settings';
import { p6ConnectionRoutes } from './p6/connections';
import { p6ImportRoutes } from './p6/imports';
import { approvalRoutes } from './progress/approvals';
import { pushRoutes } from './progress/push';
import { projectRoutes } from './projects/projects';
import { dashboardRoutes } from './reports/dashboards';
import { openPrinter } from './reports/printer';
import { scheduleRoutes } from './reports/schedules';
import { reportJobs, runRoutes } from './reports/send-report';
import { openVault } from './secrets/key';
import { securityRoutes } from './security/policy';
import type { Services } from './services';
import type { Settings } from './settings';

/** What a build has made for the server. */
interface BuiltFiles {
  /** The folder of the application. */
  application: string;
  /** The program of the threads that do heavy work. */
  worker: URL;
  /** What opens the sign-in of the application; empty when it was built without one. */
  signInDigest: string;
}

export interface RunningServer {
  url: string;
  services: Services;
  routes: Route[];
  /** Lets the requests under way end, for some seconds at most, and closes the database. */
  close: () => Promise<void>;
}

const routes: Route[] = [
  ...signInRoutes,
  ...userRoutes,
  ...projectRoutes,
  ...dashboardRoutes,
  ...scheduleRoutes,
  ...runRoutes,
  ...mailRoutes,
  ...p6ConnectionRoutes,
  ...p6ImportRoutes,
  ...pushRoutes,
  ...approvalRoutes,
  ...aisocRoutes,
  ...securityRoutes,
  ...auditRoutes,
];

/** What the server does without being asked. */
function jobsOf(services: Services): Job[] {
  return [...reportJobs(services), forwardingJob(services), retentionJob(services)];
}

/** Opens the database, brings it up to date and listens. Throws one sentence when it cannot. */
export async function startServer(settings: Settings, files: BuiltFiles): Promise<RunningServer> {
  const database = await (settings.databaseUrl
    ? openPostgres(settings.databaseUrl)
    : openEmbedded(settings.dataFolder));
  try {
    const hasNewLog = await migrate(database);
    const vault = await openVault(settings, database, hasNewLog);
    let url = '';
    const readerTokens = new Set<string>();
    const printer = openPrinter(() => url, readerTokens, files.signInDigest);
    const services: Services = { database, vault, heavyWork: heavyWork(files.worker), printer, readerTokens };
    const app = new Hono().route('/api', api(routes, services)).route('/', applicationFiles(files.application));
    const http = createServer(
      // A large project takes its time on a slow line.
      { requestTimeout: 30 * minuteMs },
      // A browser reads a refusal only when it has sent all. Cut off before, it would tell of a network failure.
      getRequestListener(app.fetch, { autoCleanupIncoming: false, overrideGlobalObjects: false }),
    );
    // Longer than a proxy in front keeps a connection, or it would now and then send into one that is just closing.
    http.keepAliveTimeout = 2.5 * minuteMs;
    url = await listen(http, settings);
    await recordAlone(database, vault, { actor: 'server', action: 'server.start' });
    const stopJobs = startJobs(jobsOf(services));
    let closing: Promise<void> | undefined;
    const close = async () => {
      await Promise.all([stop(http), stopJobs(), printer.close()]);
      await database.close();
    };
    return { url, services, routes, close: () => (closing ??= close()) };
  } catch (error) {
    await database.close();
    throw error;
  }
}

async function listen(http: Server, { host, port }: Settings): Promise<string> {
  await once(http.listen(port, host), 'listening').catch((error) => {
    throw new Error(
      codeOf(error) === 'EADDRINUSE'
        ? `Port ${port} is in use: stop the program that has it, or choose another with PORT.`
        : `Cannot listen on ${host}, port ${port} (${reasonOf(error)}).`,
    );
  });
  const name = ['0.0.0.0', '::'].includes(host) ? 'localhost' : host.includes(':') ? `[${host}]` : host;
  return `http://${name}:${(http.address() as AddressInfo).port}`;
}

async function stop(http: Server): Promise<void> {
  // A browser keeps its connection after the answer, and that is nothing to wait for.
  http.keepAliveTimeout = 1;
  const patience = setTimeout(() => http.closeAllConnections(), 8000);
  await once(http.close(), 'close');
  clearTimeout(patience);
}
