/*
 * Carries reports from their schedules to the mail server and lists the runs they leave behind.
 * The repeating job and a planner's request both begin a run first and then meet in `sendReport`,
 * which makes the mail, hands it over and records the end. A failure on that way becomes a result
 * with the status 'failed' instead of an exception, so the run gets its end recorded all the same.
 */
import { isDeepStrictEqual } from 'node:util';
import { counted } from '../../src/basics/texts';
import type { ReportRunResult } from '../../src/core/reports/report-schedule';
import { lateAnswer } from '../http/late-answer';
import type { Route, SignedInCall } from '../http/route';
import type { Job } from '../jobs/jobs';
import { whileRenewing } from '../jobs/while-renewing';
import { logFailure } from '../log';
import { accountFor, type Mail, MailServerFailure, sendMail } from '../mail/mail';
import { ownFailure, Refusal } from '../refusal';
import type { Services } from '../services';
import { reportMail } from './report-mail';
import { beginDueRun, beginRun, endAbandonedRuns, endRun, keepAlive, listRuns, type Run, scheduleOfRun } from './runs';
import type { SentSchedule } from './schedules';

export const runRoutes: Route[] = [
  { method: 'GET', path: '/runs', access: 'viewer', answer: ({ database }) => listRuns(database, null) },
  {
    method: 'GET',
    path: '/schedules/:id/runs',
    access: 'viewer',
    answer: ({ database, id }) => listRuns(database, id),
  },
  { method: 'POST', path: '/schedules/:id/run', access: 'planner', answer: sendNow },
];

export function reportJobs(services: Services): Job[] {
  return [
    { name: 'Looking for abandoned reports', everyMs: 10_000, work: () => endAbandonedRuns(services) },
    { name: 'Sending reports', everyMs: 10_000, work: (stopping) => sendDueReports(services, stopping) },
  ];
}

/**
 * One report after the other, until none is due. The signal is looked at between two reports only,
 * so one that has begun is carried through.
 */
export async function sendDueReports(services: Services, stopping: AbortSignal): Promise<void> {
  while (!stopping.aborted) {
    const run = await beginDueRun(services.database);
    if (!run) return;
    await sendReport(services, run, 'server');
  }
}

async function sendNow(call: SignedInCall): Promise<Response> {
  const run = await beginRun(call.database, call.id);
  // `sendReport` already turns a failed sending into a result. This catch is for the rest, such as
  // an end that could not be recorded.
  return lateAnswer(sendReport(call, run, call.account.email).catch(failed));
}

/** Sends a report that has begun, and records how that ended. */
export async function sendReport(services: Services, run: Run, actor: string): Promise<ReportRunResult> {
  const sendAndRecord = async () => {
    let isOwed = false;
    const result = await send(services, run).catch((error) => {
      isOwed = error instanceof MailServerFailure;
      return failed(error);
    });
    await endRun(services, run.id, actor, result, isOwed);
    return result;
  };
  return whileRenewing(() => keepAlive(services.database, run), sendAndRecord);
}

async function send(services: Services, run: Run): Promise<ReportRunResult> {
  const current = () => scheduleOfRun(services.database, run);
  let schedule: SentSchedule;
  let mail: Mail;
  // Making it can take minutes, in which somebody may have put right what is sent, and to whom.
  do {
    // Read anew in each round. When its content has changed by the time the mail is made, that
    // mail is dropped and another one made.
    schedule = await current();
    await accountFor(services, schedule);
    mail = await reportMail(services, schedule, run.at);
  } while (!isDeepStrictEqual(schedule, await current()));
  await sendMail(services, mail);
  // Two addresses in `to` and one in `cc` count as three recipients.
  return { status: 'sent', message: `Sent to ${counted(mail.to.length + mail.cc.length, 'recipient')}.` };
}

/**
 * The words of a `Refusal` are passed on as they are. Of other errors the details go to the log
 * alone, and the result has a general sentence.
 */
function failed(error: unknown): ReportRunResult {
  if (error instanceof Refusal) return { status: 'failed', message: error.message };
  logFailure('Sending a report failed', error);
  return { status: 'failed', message: ownFailure };
}
