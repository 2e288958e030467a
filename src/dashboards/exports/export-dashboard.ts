/*
 * Turns a dashboard into an Excel workbook or a PowerPoint deck and saves it for the user. Both
 * exports first ask `projectFor` for the schedule and stop on null, by which time the reason has
 * been put in the reports store. The building then runs inside `exporting`, which hands its
 * callback a `run` that works through the builder's steps and publishes progress in the store's
 * `exporting` field. That field doubles as the lock against a second export.
 */
import { messageOf } from '../../basics/errors';
import type { AsyncSteps, Steps } from '../../basics/steps';
import { withProgress } from '../../basics/texts';
import type { Schedule } from '../../core/schedule/schedule';
import { reportFileName } from '../../interchange/dashboard-file';
import { fileParts, saveBlob } from '../../platform/files';
import { runInSteps } from '../../ui/timing';
import type { DashboardData } from '../data/use-dashboard-data';
import { reportsStore, sayInReports } from '../state/reports-store';

/**
 * The common start of both MIME types; each export appends its own ending.
 */
const office = 'application/vnd.openxmlformats-officedocument';

/** Offers the tables behind a dashboard as a workbook. */
export async function exportReportWorkbook(data: DashboardData): Promise<void> {
  const schedule = projectFor(data);
  if (!schedule) return;
  await exporting('Building the Excel workbook…', async (run) => {
    // Loaded on demand, and within the callback, so that a failed import is reported by
    // `exporting` like any other error.
    const { buildWorkbook } = await import('../../interchange/sheets/report-workbook');
    const { add, blob } = fileParts();
    await run(buildWorkbook(schedule, data, add));
    // Asked for only once `run` is through, because the builder delivers its parts through `add`
    // until then.
    const file = await blob(`${office}.spreadsheetml.sheet`);
    saveBlob(reportFileName(`${schedule.projectCode}_${data.dashboard.name}`, '.xlsx'), file);
  });
}

/** Offers a dashboard as slides. */
export async function exportSlideDeck(data: DashboardData): Promise<void> {
  const schedule = projectFor(data);
  if (!schedule) return;
  await exporting('Building the PowerPoint…', async (run) => {
    const { dashboardToPptx } = await import('../../interchange/slides/dashboard-deck');
    const bytes = await run(dashboardToPptx({ ...data, project: schedule }));
    const name = reportFileName(`${schedule.projectCode}_${data.dashboard.name}`, '.pptx');
    saveBlob(name, bytes, `${office}.presentationml.presentation`);
    sayInReports('PowerPoint saved: charts and tables are native, so you can edit them and their data in PowerPoint.');
  });
}

/** The whole of the dashboard's own project; says so when there is none, or when something is still being read. */
function projectFor(data: DashboardData): Schedule | null {
  const { projectId, widgets } = data.dashboard;
  // The empty object asks about the dashboard's own project, so that is checked even without
  // widgets. Missing portfolio data counts only if a portfolio widget needs it.
  const isLoading =
    [{}, ...widgets].some(data.isLoading) || (!data.portfolio && widgets.some(({ kind }) => kind === 'portfolio'));
  const schedule = data.rawFor({});
  // Loading comes first: a schedule still being read would otherwise be reported as gone.
  if (isLoading) sayInReports('The projects of this dashboard are still being read. Try again in a moment.', true);
  else if (!schedule && projectId === null) sayInReports('Open or pick a project first.', true);
  else if (!schedule) sayInReports('The project of this dashboard is gone or cannot be read. Pick another one.', true);
  return isLoading ? null : schedule;
}

type Run = <Result>(steps: Steps<Result> | AsyncSteps<Result>) => Promise<Result>;

/** Writes a file, says how far it is, and says what went wrong. One is written at a time. */
async function exporting(text: string, write: (run: Run) => Promise<void>): Promise<void> {
  // Checked and set with no await between, so two quick clicks cannot both get through.
  if (reportsStore.getState().exporting !== null) return;
  const say = (exporting: string | null) => reportsStore.setState({ exporting });
  sayInReports('');
  say(text);
  try {
    await write((steps) => runInSteps(steps, (share) => say(withProgress(text, share))));
  } catch (error) {
    sayInReports(messageOf(error), true);
  }
  // Reached after a failure too, since the catch does not rethrow; otherwise the lock would block
  // later exports.
  say(null);
}
