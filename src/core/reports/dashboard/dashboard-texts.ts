import type { Time } from '../../../basics/time';
import { noBaselineText } from '../../schedule/assigned-baseline';
import { projectTitle } from '../../schedule/project-title';
import type { Schedule } from '../../schedule/schedule';
import { slicesText } from '../progress/slices';
import { reportDay } from '../texts';
import type { Dashboard } from './dashboard';

type NamedProject = Pick<Schedule, 'projectCode' | 'projectName' | 'dataDate'> & Partial<Schedule>;

/** A text of a dashboard with what it says of the project in place of "{project}" and the like. */
export function fillPlaceholders(text: string, schedule: NamedProject | null, dayText = reportDay): string {
  const { dataDate = null, baselineInfo } = schedule ?? {};
  // As functions, since "$&" in a name means itself.
  return text
    .replaceAll('{datadate}', () => dayText(dataDate))
    .replaceAll('{project}', () => (schedule ? projectTitle(schedule) : ''))
    .replaceAll('{baseline}', () => (schedule && noBaselineText(schedule)) || baselineInfo?.name || 'project baseline')
    .replaceAll('{baselinedate}', () => dayText(baselineInfo?.dataDate ?? dataDate));
}

/** The filter of a dashboard as it stands under its project's name wherever its figures go; empty without one. */
export function filterText(schedule: Schedule | null, slices: Dashboard['slices']): string {
  return withFilterName(slicesText(schedule, slices));
}

/** The same for the foot of each page or slide, which has a line for it. */
export function shortFilterText(schedule: Schedule | null, slices: Dashboard['slices']): string {
  return withFilterName(slicesText(schedule, slices, 60));
}

const withFilterName = (part: string) => part && `Filter: ${part}`;

interface PageHeadTexts {
  header: string;
  subtitle: string;
  /** Which part of the project the figures are about; empty when they are about all of it. */
  filter: string;
  /** Set apart from the others; empty when it is not to be shown, or there is none. */
  dataDate: string;
}

/** What stands over a dashboard. On paper it always says which project, part of it and dashboard this is. */
export function pageHeadTexts(
  { name, page = {}, slices }: Pick<Dashboard, 'name' | 'page' | 'slices'>,
  schedule: Schedule | null,
  isPrinted: boolean,
): PageHeadTexts {
  const dataDate = schedule?.dataDate ?? null;
  const [project, dashboard] = isPrinted
    ? [fillPlaceholders('{project}', schedule) || name, `${name} · Data date ${reportDay(dataDate)}`]
    : ['', ''];
  return {
    header: fillPlaceholders(page.header ?? '', schedule) || project,
    subtitle: fillPlaceholders(page.subtitle ?? '', schedule) || dashboard,
    filter: isPrinted ? filterText(schedule, slices) : '',
    dataDate: page.showDataDate && dataDate !== null ? reportDay(dataDate) : '',
  };
}

/** The line at the end of a printed dashboard. It writes dates as the cards do, since a server's browser knows no reader's way. */
export function pageFooterText(
  { page, slices }: Pick<Dashboard, 'page' | 'slices'>,
  schedule: Schedule | null,
  now: Time,
): string {
  const clock = new Date(now).toISOString().slice(11, 16);
  return [page?.footer, shortFilterText(schedule, slices), 'Vantrel 4D', `${reportDay(now)} ${clock}`]
    .filter(Boolean)
    .join(' · ');
}
