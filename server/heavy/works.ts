import { p6Check, p6Import, p6Projects } from '../p6/works';
import { readProgress } from '../progress/packed-progress';
import { readUpload } from '../projects/upload';
import { portfolioLine, reportTexts } from '../reports/workbook';

/** What can be done in a thread of its own. Its arguments and its result are plain values, which are copied. */
export const works = {
  readUpload,
  readProgress,
  portfolioLine,
  reportTexts,
  p6Check,
  p6Projects,
  p6Import,
};

export type Works = typeof works;
