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

/** The workbook of a dashboard, from its project as it is stored. */
export function reportWorkbook(
  packed: Uint8Array,
  dashboard: Dashboard,
  portfolio: readonly PortfolioRow[],
): Uint8Array {
  const schedule = applyDashboardBaseline(scheduleIn(packed), dashboard.baselineId);
  const parts: Uint8Array[] = [];
  resultOf(buildWorkbook(schedule, { dashboard, portfolio }, (part) => parts.push(part)));
  return Buffer.concat(parts);
}

/** Which part of its project a dashboard is about, and against which baseline, in one line. */
export function reportFacts(packed: Uint8Array, dashboard: Dashboard): string {
  return pageFactsText(pageFacts(dashboard, scheduleIn(packed)));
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
