import type { Time } from '../../../basics/time';
import { assignedBaseline, noBaselineText } from '../../schedule/assigned-baseline';
import { projectTitle } from '../../schedule/project-title';
import type { Schedule } from '../../schedule/schedule';
import { applySlices, slicesText } from '../progress/slices';
import { reportDay } from '../texts';
import type { Dashboard } from './dashboard';

type NamedProject = Pick<Schedule, 'projectCode' | 'projectName' | 'dataDate'> & Partial<Schedule>;

/** A text of a dashboard with what it says of the project in place of "{project}" and the like. */
export function fillPlaceholders(text: string, schedule: NamedProject | null, dayText = reportDay): string {
  const { dataDate = null } = schedule ?? {};
  const baseline = schedule && assignedBaseline(schedule);
  // As functions, since "$&" in a name means itself.
  return text
    .replaceAll('{datadate}', () => dayText(dataDate))
    .replaceAll('{project}', () => (schedule ? projectTitle(schedule) : ''))
    .replaceAll('{baseline}', () => (schedule && noBaselineText(schedule)) || baseline?.name || 'project baseline')
    .replaceAll('{baselinedate}', () => dayText(baseline?.dataDate ?? dataDate));
}

/** What the figures of a page depend on besides its project. */
interface PageFact {
  label: 'Filter' | 'Baseline';
  value: string;
}

type Reported = Pick<Dashboard, 'slices' | 'baselineId'>;

/**
 * Which part of its project a dashboard is about, and what it compares that with where this is not the assigned baseline.
 * It is told the whole project. The foot of pages and slides has room only for what was chosen, in few words.
 */
export function pageFacts({ slices, baselineId }: Reported, project: Schedule | null, isFoot = false): PageFact[] {
  const chosen = project?.baselines?.find(({ id }) => id === baselineId);
  const unchosen = project && !isFoot && noBaselineText(project);
  const facts: PageFact[] = [
    { label: 'Filter', value: slicesText(project, slices, isFoot ? 60 : undefined) },
    { label: 'Baseline', value: chosen?.name ?? (unchosen || '') },
  ];
  return facts.filter(({ value }) => value);
}

/** The same in one line. A typed text beside it can name the baseline already, by its placeholder. */
export function pageFactsText(facts: readonly PageFact[], beside = ''): string {
  return facts
    .filter(({ label }) => label !== 'Baseline' || !beside.includes('{baseline}'))
    .map(({ label, value }) => `${label}: ${value}`)
    .join(' · ');
}

/** The project of a page, where the texts over it do not name it. */
export function unnamedProject(project: Schedule | null, ...texts: readonly string[]): string {
  const name = project?.projectName || project?.projectCode || '';
  return project && !texts.some((text) => text.includes(name)) ? projectTitle(project) : '';
}

interface PageHeadTexts {
  header: string;
  subtitle: string;
  /** What the figures depend on; the screen shows it elsewhere. */
  facts: string;
  /** Set apart from the others; empty when it is not to be shown, or there is none. */
  dataDate: string;
}

/** What stands over a dashboard. On paper it always says which project, part of it and dashboard this is. */
export function pageHeadTexts(
  dashboard: Pick<Dashboard, 'name' | 'page'> & Reported,
  project: Schedule | null,
  isPrinted: boolean,
): PageHeadTexts {
  const { name, page = {}, slices } = dashboard;
  // Of several open projects, a filter may leave one with another data date.
  const dataDate = project && applySlices(project, slices).dataDate;
  const shown = project && (dataDate === project.dataDate ? project : { ...project, dataDate });
  const [ownTitle, ownSubtitle] = isPrinted
    ? [fillPlaceholders('{project}', project) || name, `${name} · Data date ${reportDay(dataDate)}`]
    : ['', ''];
  const header = fillPlaceholders(page.header ?? '', shown) || ownTitle;
  const subtitle = fillPlaceholders(page.subtitle ?? '', shown) || ownSubtitle;
  const facts = [
    unnamedProject(project, header, subtitle),
    pageFactsText(pageFacts(dashboard, project), page.subtitle),
  ];
  return {
    header,
    subtitle,
    facts: isPrinted ? facts.filter(Boolean).join(' · ') : '',
    dataDate: page.showDataDate && dataDate !== null ? reportDay(dataDate) : '',
  };
}

/** The line at the end of a printed dashboard. It writes dates as the cards do, since a server's browser knows no reader's way. */
export function pageFooterText(
  dashboard: Pick<Dashboard, 'page'> & Reported,
  project: Schedule | null,
  now: Time,
): string {
  const clock = new Date(now).toISOString().slice(11, 16);
  const { footer = '' } = dashboard.page ?? {};
  const facts = pageFactsText(pageFacts(dashboard, project, true), footer);
  return [fillPlaceholders(footer, project), facts, 'Vantrel 4D', `${reportDay(now)} ${clock}`]
    .filter(Boolean)
    .join(' · ');
}
