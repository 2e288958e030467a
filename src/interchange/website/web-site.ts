import { resultOf, type Steps, stages } from '../../basics/steps';
import { formatDate } from '../../core/fields/display';
import type { Schedule } from '../../core/schedule/schedule';
import { activitiesContent } from './activities';
import { ganttContent } from './gantt';
import { html, type Markup } from './html';
import { overviewContent } from './overview';
import { registerContent } from './registers';
import { resourcesContent } from './resources';
import { webSiteStylesheet } from './stylesheet';
import { type WebSiteOptions, type WebSiteTopic, webSiteTopics } from './topics';

/** The files of a web site about a project, by their names: a style sheet, the overview, and a page for each topic. */
export function buildWebSite(schedule: Schedule, options: WebSiteOptions): Map<string, string> {
  return resultOf(buildWebSiteInSteps(schedule, options));
}

/** The same in short steps. */
export function* buildWebSiteInSteps(schedule: Schedule, options: WebSiteOptions): Steps<Map<string, string>> {
  // Summary activities only repeat what stands below them.
  const shown = { ...schedule, activities: schedule.activities.filter(({ type }) => type !== 'wbs-summary') };
  const site = { publishedAt: Date.now(), ...options };
  const files = new Map([['style.css', webSiteStylesheet(site.theme)]]);
  const addPage = (file: string, heading: string, content: Markup) =>
    files.set(file, webPage(schedule, site, file, heading, content));
  addPage('index.html', 'Project overview', overviewContent(shown, site.description ?? ''));
  const topics = chosenTopics(site);
  const parts = stages(topics.map(() => 1));
  for (const [place, { id, heading }] of topics.entries()) {
    addPage(`${id}.html`, heading, yield* parts[place](topicContent(id, shown, site)));
  }
  return files;
}

/** One page of a site, with the head and the tabs that all of its pages share. */
export function webPage(
  { projectCode, projectName, dataDate }: Schedule,
  options: WebSiteOptions,
  file: string,
  heading: string,
  content: Markup,
): string {
  const { title, publishedBy, publishedAt = Date.now() } = options;
  const tabs = [{ id: 'index', tab: 'Overview' }, ...chosenTopics(options)].map(({ id, tab }) => {
    const isCurrent = `${id}.html` === file;
    return html`<a href="${id}.html"${isCurrent ? html` class="on" aria-current="page"` : null}>${tab}</a>`;
  });
  const time = new Date(publishedAt).toISOString().slice(0, 16).replace('T', ' ');
  return html`<!doctype html>
<html lang="en"><head><meta charset="utf-8"><meta name="viewport" content="width=device-width, initial-scale=1, minimum-scale=1"><title>${heading} – ${title}</title><link rel="stylesheet" href="style.css"></head>
<body><header><h1>${title}</h1><p>${projectCode} · ${projectName} · Data date ${formatDate(dataDate)}</p></header>
<nav>${tabs}</nav>
<main><h2>${heading}</h2>${content}</main>
<footer>Published ${time} UTC${publishedBy ? ` by ${publishedBy}` : ''} with Vantrel 4D.</footer></body></html>
`.markup;
}

function chosenTopics({ topics }: WebSiteOptions) {
  return webSiteTopics.filter(({ id }) => topics.includes(id));
}

function* topicContent(topic: WebSiteTopic, schedule: Schedule, { topics }: WebSiteOptions): Steps<Markup> {
  switch (topic) {
    case 'activities':
      return yield* activitiesContent(schedule);
    case 'gantt':
      return yield* ganttContent(schedule);
    case 'resources':
      return resourcesContent(schedule);
    default:
      return registerContent(schedule, topic, topics.includes('activities'));
  }
}
