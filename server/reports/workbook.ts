import { gunzipSync } from 'node:zlib';
import { messageOf } from '../../src/basics/errors';
import { resultOf } from '../../src/basics/steps';
import type { Dashboard } from '../../src/core/reports/dashboard/dashboard';
import { pageFacts, pageFactsText } from '../../src/core/reports/dashboard/dashboard-texts';
import { type PortfolioRow, portfolioRow } from '../../src/core/reports/metrics/portfolio-row';
import { applyDashboardBaseline } from '../../src/core/reports/setup/baseline-choices';
import type { Schedule } from '../../src/core/schedule/schedule';
import { readJsonInSteps } from '../../src/interchange/read-json';
import { buildWorkbook } from '../../src/interchange/sheets/report-workbook';
import { openStoredSchedule } from '../../src/interchange/stored-schedule';
import { megabyte } from '../http/body';
import { Refusal } from '../refusal';

interface ReportTexts {
  /** Which part of its project a dashboard is about, and against which baseline, in one line. */
  facts: string;
  workbook: Uint8Array | null;
}

/**
 * What a mail says of a dashboard, from its project as it is stored. The workbook is made only with the lines of the
 * portfolio, which may be none.
 */
export function reportTexts(
  packed: Uint8Array,
  dashboard: Dashboard,
  portfolio: readonly PortfolioRow[] | null,
): ReportTexts {
  const schedule = applyDashboardBaseline(scheduleIn(packed), dashboard.baselineId);
  return {
    facts: pageFactsText(pageFacts(dashboard, schedule)),
    workbook: portfolio && workbookOf(schedule, dashboard, portfolio),
  };
}

function workbookOf(schedule: Schedule, dashboard: Dashboard, portfolio: readonly PortfolioRow[]): Uint8Array {
  const parts: Uint8Array[] = [];
  resultOf(buildWorkbook(schedule, { dashboard, portfolio }, (part) => parts.push(part)));
  return Buffer.concat(parts);
}

/** What the portfolio says of a stored project. */
export function portfolioLine(id: string, packed: Uint8Array): PortfolioRow {
  return portfolioRow(id, scheduleIn(packed));
}

function scheduleIn(packed: Uint8Array): Schedule {
  try {
    const project = resultOf(readJsonInSteps(gunzipSync(packed, { chunkSize: megabyte })));
    return openStoredSchedule(Object(project).schedule);
  } catch (error) {
    throw new Refusal(424, `The project of this report cannot be read: ${messageOf(error)}`);
  }
}
