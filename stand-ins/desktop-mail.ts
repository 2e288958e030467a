/*
 * Plays the mail part of a desktop host without sending anything. The account, the runs and the
 * messages are one JSON value in local storage, which each operation reads afresh, so they outlast
 * a reload. Schedules come from the storage backend that is passed in.
 */
import { messageOf } from '../src/basics/errors';
import { makeId } from '../src/basics/ids';
import type { ReportRun } from '../src/core/reports/report-schedule';
import type { SmtpSettings } from '../src/interchange/team/connections';
import type { HostOperations, StorageBackend } from '../src/storage/backend';

interface MailState {
  account: SmtpSettings | null;
  /** Newest first. */
  runs: ReportRun[];
  /** What would have gone out. */
  sent: { to: string[]; subject: string }[];
}

type MailOperations = Pick<HostOperations, 'getSmtp' | 'setSmtp' | 'testSmtp' | 'runScheduleNow' | 'listRuns'>;

/**
 * The mail account of the desktop host. It sends to nobody: what would have gone out stands in a list, which can be seen
 * in the browser's local storage as "<database name>.mail".
 */
export function desktopMail(databaseName: string, { listSchedules }: StorageBackend): MailOperations {
  const key = `${databaseName}.mail`;
  const read = (): MailState => JSON.parse(localStorage.getItem(key) ?? '{"account":null,"runs":[],"sent":[]}');
  // Merges the change into the state of this moment, so a caller names only the parts it replaces.
  const write = (change: Partial<MailState>) => localStorage.setItem(key, JSON.stringify({ ...read(), ...change }));
  const send = (account: SmtpSettings | null, to: string[], subject: string) => {
    if (!account?.host) throw new Error('No mail server is set up. Enter it in Settings → Email.');
    write({ sent: [{ to, subject }, ...read().sent] });
    return `Sent to ${to.join(', ')}.`;
  };

  return {
    getSmtp: async () => {
      const { account } = read();
      return account && { ...account, password: '' };
    },
    // Keeps only a mark that a password was given, not the password itself.
    setSmtp: async (account) => write({ account: { ...account, password: account.password && 'stored' } }),
    // Without a recipient the test goes to the sender's address, or to the user name if there is
    // none.
    testSmtp: async (account, to = account.from || account.user) => send(account, [to], 'Test from Vantrel 4D'),
    runScheduleNow: async (id) => {
      const schedule = (await listSchedules()).find((one) => one.id === id);
      if (!schedule) throw new Error('This schedule has been deleted.');
      const run: ReportRun = {
        id: makeId('run'),
        scheduleId: id,
        at: new Date().toISOString(),
        status: 'sent',
        message: '',
      };
      // A failed sending is not thrown but recorded as a failed run with its message, so it
      // appears in listRuns. Only a missing schedule rejects, and leaves no run.
      try {
        run.message = send(read().account, [...schedule.to, ...schedule.cc], schedule.subject);
      } catch (error) {
        Object.assign(run, { status: 'failed', message: messageOf(error) });
      }
      // The state is read again here because send has just written to it. Putting the new run in
      // front keeps the newest first.
      write({ runs: [run, ...read().runs] });
      return run;
    },
    // Without an id the runs of all schedules are given.
    listRuns: async (scheduleId) => read().runs.filter((run) => !scheduleId || run.scheduleId === scheduleId),
  };
}
