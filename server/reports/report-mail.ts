/*
 * Builds the mail that a report schedule sends: its subject, its text and the attached files. The
 * schedule leads to its dashboard, which takes on the schedule's own project id, and that id leads
 * to the project. The PDF is printed first; then heavyWork makes the facts for the text and the
 * workbook from the packed project. A dashboard or project that is gone ends the work with a
 * Refusal, so a half-made mail is not returned.
 */
import { minuteMs } from '../../src/basics/time';
import type { Dashboard } from '../../src/core/reports/dashboard/dashboard';
import { fillPlaceholders } from '../../src/core/reports/dashboard/dashboard-texts';
import type { PortfolioRow } from '../../src/core/reports/metrics/portfolio-row';
import { reportDay } from '../../src/core/reports/texts';
import { reportFileName } from '../../src/interchange/dashboard-file';
import type { ProjectSummary } from '../../src/interchange/team/project-list';
import type { Sql } from '../database/database';
import type { Mail } from '../mail/mail';
import { listProjects } from '../projects/projects';
import { Refusal } from '../refusal';
import type { Services } from '../services';
import { reportedDashboard, type SentSchedule } from './schedules';

/** The mail of a report schedule at a moment, with the files that are attached to it. */
export async function reportMail(services: Services, schedule: SentSchedule, at: Date): Promise<Mail> {
  const { to, cc, subject, body, formats, utcOffsetMinutes } = schedule;
  const dashboard = await dashboardOf(services.database, schedule);
  // Asked before the printing, so that a report without its project is refused ahead of the costly
  // steps.
  const { code, name, dataDate } = await projectOf(services.database, dashboard);

  const project = { projectCode: code, projectName: name, dataDate };
  // The schedule's offset is added before the day is taken: 23:30 UTC with an offset of 60 becomes
  // 00:30 of the next day.
  const today = reportDay(at.getTime() + utcOffsetMinutes * minuteMs);
  // {date} goes first. The other way round, a project with {date} in its name would have that
  // replaced too.
  const filled = (text: string) => fillPlaceholders(text.replaceAll('{date}', today), project);
  const nameOf = (extension: string) => reportFileName(`${code}_${dashboard.name}`, extension);

  const attachments: Mail['attachments'] = [];
  if (formats.includes('pdf')) {
    const content = await services.printer.print(dashboard, utcOffsetMinutes);
    attachments.push({ filename: nameOf('.pdf'), content, contentType: 'application/pdf' });
  }
  // Null where no workbook is asked for, so that the stored projects are not read for nothing.
  const portfolio = formats.includes('xlsx') ? await portfolioOf(services, dashboard) : null;
  // Read after the printing, during which the project may have been deleted; reportedProject
  // refuses then.
  const packed = await reportedProject(services.database, dashboard);
  const { facts, workbook } = await services.heavyWork('reportTexts', packed, dashboard, portfolio);
  if (workbook) {
    const contentType = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';
    attachments.push({ filename: nameOf('.xlsx'), content: Buffer.from(workbook), contentType });
  }
  // An empty body or empty facts drop out, and leave no stray blank lines.
  const text = [filled(body), facts].filter(Boolean).join('\n\n');
  return { to, cc, subject: filled(subject), text, attachments };
}

/** The dashboard of a schedule, on the project that this names. What the dashboard itself shows by now may be another's. */
async function dashboardOf(sql: Sql, schedule: SentSchedule): Promise<Dashboard> {
  const dashboard = await reportedDashboard(sql, schedule);
  if (!dashboard) throw new Refusal(404, 'The dashboard of this report is gone or cannot be read.');
  // A null project id passes here and is refused by projectOf.
  return { ...dashboard, projectId: schedule.projectId };
}

async function projectOf(sql: Sql, { projectId }: Dashboard): Promise<ProjectSummary> {
  if (projectId === null) throw new Refusal(404, 'This report has no project. Choose one in its schedule.');
  const [row] = await sql.query<{ summary: ProjectSummary }>('select summary from projects where id = $1', [projectId]);
  if (!row) throw new Refusal(404, 'The project of this report is no longer on the server. Choose another one.');
  return row.summary;
}

/** A line for every stored project, if a card of the dashboard asks for them. */
async function portfolioOf(services: Services, dashboard: Dashboard): Promise<PortfolioRow[]> {
  if (!dashboard.widgets.some(({ kind }) => kind === 'portfolio')) return [];
  const rows: PortfolioRow[] = [];
  // One after the other: there may be hundreds of large ones.
  for (const { id } of await listProjects(services)) {
    // A project deleted since the list was read gives undefined and is skipped.
    const packed = await packedProject(services.database, id);
    // The dashboard, too, leaves out what cannot be read.
    const row = packed && (await services.heavyWork('portfolioLine', id, packed).catch(() => null));
    if (row) rows.push(row);
  }
  return rows;
}

async function reportedProject(sql: Sql, { projectId }: Dashboard): Promise<Uint8Array> {
  // Not null here: reportMail has been through projectOf, which refuses null.
  const packed = await packedProject(sql, projectId!);
  if (!packed) throw new Refusal(404, 'The project of this report was deleted while it was being made.');
  return packed;
}

async function packedProject(sql: Sql, id: string): Promise<Uint8Array | undefined> {
  const [row] = await sql.query<{ packed: Uint8Array }>('select packed from projects where id = $1', [id]);
  return row?.packed;
}
