import type { Steps } from '../../basics/steps';
import type { Dashboard } from '../../core/reports/dashboard';
import type { PortfolioRow } from '../../core/reports/metrics/portfolio-row';
import type { Schedule } from '../../core/schedule/schedule';

export interface ReportWorkbookOptions {
  /** Its first progress table tells how progress is grouped and weighted. */
  dashboard?: Dashboard | undefined;
  /** A line for every stored project. */
  portfolio?: readonly PortfolioRow[] | null | undefined;
}

/** Writes the figures of a project as a workbook in short steps, each of which hands on some bytes of the file. */
export function* buildWorkbook(
  _schedule: Schedule,
  _options: ReportWorkbookOptions,
  _onPart: (part: Uint8Array<ArrayBuffer>) => void,
): Steps {
  yield 1;
}
