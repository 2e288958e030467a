/*
 * Writes a project out as linked HTML pages that share one style sheet. The generator does the
 * work in steps and hands pieces of text to a callback; the plain function runs it to its end and
 * joins the pieces by file name. A single page list, derived from the chosen topics, decides both
 * which pages are written and which tabs they show, so no tab leads to a page left out. Each page
 * goes out as top, content and bottom, so its pieces must be joined in the order they arrive.
 */
import { resultOf, type Steps, stages } from '../../basics/steps';
import { formatDate } from '../../core/fields/display';
import { countedSchedule } from '../../core/schedule/counted';
import type { Schedule } from '../../core/schedule/schedule';
import { html, type WriteMarkup } from '../html';
import { writeActivities } from './activities';
import { writeGantt } from './gantt';
import { overview } from './overview';
import { register } from './registers';
import { resources } from './resources';
import { webSiteStylesheet } from './stylesheet';
import { type WebSiteOptions, type WebSiteTopic, webSiteTopics } from './topics';

/** The files of a web site about a project, by their names: a style sheet, the overview, and a page for each topic. */
export function buildWebSite(schedule: Schedule, options: WebSiteOptions): Map<string, string> {
  const files = new Map<string, string>();
  // A page arrives in several pieces, so each is added to what its file holds already; setting it
  // alone would leave just the closing markup.
  resultOf(writeWebSiteInSteps(schedule, options, (file, text) => files.set(file, (files.get(file) ?? '') + text)));
  return files;
}

/** The same in short steps, which hand on the texts of one file after the other. The result is the number of pages. */
export function* writeWebSiteInSteps(
  schedule: Schedule,
  options: WebSiteOptions,
  onText: (file: string, text: string) => void,
): Steps<number> {
  const counted = countedSchedule(schedule);
  // Summary activities only repeat what stands below them.
  const shown = { ...counted, activities: counted.activities.filter(({ type }) => type !== 'wbs-summary') };
  // The time is taken once, before the first page, so that all footers agree however long the
  // writing takes.
  const site = { publishedAt: Date.now(), ...options };
  onText('style.css', webSiteStylesheet(site.theme));
  const pages = pagesOf(site);
  const isLong = (id: string) => id === 'activities' || id === 'gantt';
  // One weight for each page, in page order, because the loop picks its stage by place: the
  // overview and the activities alone give 1 and 20.
  const parts = stages(pages.map(({ id }) => (isLong(id) ? 20 : 1)));
  for (const [place, page] of pages.entries()) {
    const write: WriteMarkup = ({ markup }) => onText(`${page.id}.html`, markup);
    const [top, bottom] = pageFrame(shown, site, page);
    write(top);
    yield* parts[place](writeContent(page.id, shown, site, write));
    write(bottom);
  }
  return pages.length;
}

type PageId = 'index' | WebSiteTopic;

interface Page {
  id: PageId;
  heading: string;
  tab: string;
}

function pagesOf({ topics }: WebSiteOptions): Page[] {
  // Filtering the full list keeps its order whatever order the options name the topics in, and a
  // topic named twice still gives one page.
  const chosen = webSiteTopics.filter(({ id }) => topics.includes(id));
  return [{ id: 'index', heading: 'Project overview', tab: 'Overview' }, ...chosen];
}

/** What stands before and after the content of a page. */
function pageFrame(
  { projectCode, projectName, dataDate }: Schedule,
  site: WebSiteOptions & { publishedAt: number },
  { id, heading }: Page,
) {
  const { title, publishedBy, publishedAt } = site;
  const tabs = pagesOf(site).map(
    (page) =>
      html`<a href="${page.id}.html"${page.id === id ? html` class="on" aria-current="page"` : null}>${page.tab}</a>`,
  );
  // ISO text is in UTC, as the footer says: 2026-03-09T08:00:00.000Z is cut to 16 characters and
  // reads 2026-03-09 08:00.
  const time = new Date(publishedAt).toISOString().slice(0, 16).replace('T', ' ');
  return [
    html`<!doctype html>
<html lang="en"><head><meta charset="utf-8"><meta name="viewport" content="width=device-width, initial-scale=1, minimum-scale=1"><title>${heading} – ${title}</title><link rel="stylesheet" href="style.css"></head>
<body><header><h1>${title}</h1><p>${projectCode} · ${projectName} · Data date ${formatDate(dataDate)}</p></header>
<nav>${tabs}</nav>
<main><h2>${heading}</h2>`,
    html`</main>
<footer>Published ${time} UTC${publishedBy ? ` by ${publishedBy}` : ''} with Vantrel 4D.</footer></body></html>
`,
  ] as const;
}

/**
 * Short pages are written in one piece, while the two long ones hand on their own steps.
 */
function* writeContent(id: PageId, schedule: Schedule, site: WebSiteOptions, write: WriteMarkup): Steps {
  switch (id) {
    case 'index':
      return write(overview(schedule, site.description ?? ''));
    case 'activities':
      return yield* writeActivities(schedule, write);
    case 'gantt':
      return yield* writeGantt(schedule, write);
    case 'resources':
      return write(resources(schedule));
    default:
      return write(register(schedule, id, site.topics.includes('activities')));
  }
}
