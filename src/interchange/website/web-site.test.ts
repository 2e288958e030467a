/*
 * Builds whole sites from small example projects and checks the finished text of their pages, not
 * the functions behind them. pageOf fetches one page of a site with all topics unless a test
 * changes the options, and rowsOf reduces its table to plain texts. The expected values thus cover
 * the order of rows, number formats, escaping, links and the geometry of the bars together.
 */
import { expect, test } from 'vitest';
import { applyDisplayPrefs, defaultDisplayPrefs } from '../../core/fields/display';
import { at, exampleProject } from '../../core/schedule/example-project.fixture';
import type { Schedule } from '../../core/schedule/schedule';
import { type WebSiteOptions, webSiteFolder, webSiteTopics } from './topics';
import { buildWebSite } from './web-site';

const options: WebSiteOptions = { title: 'Site', topics: webSiteTopics.map(({ id }) => id), theme: 'classic' };

function pageOf(schedule: Schedule, name: string, change: Partial<WebSiteOptions> = {}): string {
  // The options in `change` replace the defaults one by one. A page that the site lacks comes back
  // as undefined despite the type.
  return buildWebSite(schedule, { ...options, ...change }).get(name)!;
}

/** The texts of the cells in the rows of a page's table, without its head. */
function rowsOf(page: string): string[] {
  // The dot does not match line breaks, so a row is found only if its markup stands on one line.
  // Borders between cells become "|" before the tags are removed, as the texts would otherwise run
  // together.
  const rows = page.slice(page.indexOf('</thead>')).match(/<tr.*?<\/tr>/g) ?? [];
  return rows.map((row) => row.replace(/<\/td><td/g, '</td>|<td').replace(/<[^>]*>/g, ''));
}

test('the activities stand under their WBS elements by start, also those whose element is gone', () => {
  // The input is out of order on purpose: Late stands before Done, and element b before its parent
  // a. Lost names an element that does not exist, and Sum is a summary that must not appear as a
  // row.
  const schedule = exampleProject(
    {
      Late: { wbsId: 'b', start: at('2026-03-20'), finish: at('2026-03-27'), totalFloatHours: -4, critical: true },
      Done: {
        wbsId: 'b',
        hours: 42,
        remainingDurationHours: 0,
        start: at('2026-03-02'),
        actualStart: at('2026-03-03'),
        actualFinish: at('2026-03-06'),
        status: 'complete',
        percentComplete: 100,
        critical: true,
      },
      Lost: { wbsId: 'gone' },
      Sum: { wbsId: 'a', type: 'wbs-summary' },
    },
    [],
    {
      wbs: [
        { id: 'b', parentId: 'a', code: '2', name: 'Slabs', seq: 0 },
        { id: 'a', parentId: null, code: 'CIV', name: 'Civil', seq: 0 },
      ],
    },
  );
  const page = pageOf(schedule, 'activities.html');
  // Lost stands under the project itself, since its element is unknown. A float of -4 hours at 8 a
  // day shows as -0.5.
  expect(rowsOf(page)).toEqual([
    'Example',
    'Lost|Activity Lost|5|5||||0%|Not Started',
    'CIV Civil',
    'CIV.2 Slabs',
    'Done|Activity Done|5.3|0|03-Mar-26 A|06-Mar-26 A||100%|Completed',
    'Late|Activity Late|5|5|20-Mar-26|27-Mar-26|-0.5|0%|Not Started',
  ]);
  // Done is critical as well, but complete, so only Late is marked.
  expect(page.match(/<tr id="\w+" class="crit"/g)).toEqual(['<tr id="Late" class="crit"']);
});

test('the overview tells where the project stands; without a budget it claims no progress', () => {
  // With a budget of 1,000, 45.67% complete earns 456.70. Divided by the actual cost of 500, this
  // gives the CPI of 0.91.
  const activities = { A: { percentComplete: 45.67, finish: at('2026-04-01'), critical: true } };
  const assignment = { id: '1', activityId: 'id-A', resourceId: 'r', budgetQty: 1, actualQty: 0, remainingQty: 0 };
  const costs = { budgetCost: 1000, actualCost: 500, remainingCost: 500 };
  // In the markup the value comes before its label; here they are turned round to read as "label:
  // value".
  const tiles = (schedule: Schedule) =>
    Array.from(
      pageOf(schedule, 'index.html').matchAll(/<b>(.*?)<\/b><span>(.*?)</g),
      ([, value, label]) => `${label}: ${value}`,
    );
  const loaded = tiles(exampleProject(activities, [], { assignments: [{ ...assignment, ...costs }] }));
  expect(loaded).toHaveLength(12);
  expect(loaded).toEqual(
    expect.arrayContaining([
      'Finish: 01-Apr-26',
      'Baseline finish: –',
      'Performance % complete: 45.7%',
      'Budget at completion: 1,000',
      'SPI: –',
      'CPI: 0.91',
      'Open critical activities: 1',
    ]),
  );
  // Without assignments the budget is 0, and the share becomes a dash.
  expect(tiles(exampleProject(activities))).toContain('Performance % complete: –');
});

test('nothing from the project or the preferences becomes markup', () => {
  // Would end an attribute and its tag, and holds both kinds of quotes and an ampersand, so it
  // shows missing escapes in texts and attributes alike.
  const evil = '"><img src=x onerror=alert(1)>\'&';
  const names = { code: evil, name: evil };
  const row = {
    id: '1',
    activityId: 'id-A',
    values: { 'Issue Name': evil, 'Risk Name': evil, 'Public Location': `https://x.org/${evil}` },
  };
  // The dates 0 and 1 are there so that the activity gets a bar, whose title also holds its code
  // and name.
  const schedule = exampleProject({ A: { ...names, wbsId: 'w', start: 0, finish: 1 } }, [], {
    projectCode: evil,
    projectName: evil,
    wbs: [{ id: 'w', parentId: null, seq: 0, ...names }],
    resources: [{ id: 'r', type: 'material', unit: evil, pricePerUnit: 1, ...names }],
    registers: { documents: [row], issues: [row], risks: [row] },
  });
  applyDisplayPrefs({ currency: evil });
  const pages = buildWebSite(schedule, { ...options, title: evil, description: evil, publishedBy: evil });
  // Display preferences are shared by all tests, so they are restored before the first check that
  // could fail and leave them changed.
  applyDisplayPrefs(defaultDisplayPrefs);
  // The style sheet, the overview and six topics.
  expect(pages.size).toBe(8);
  for (const [name, page] of pages) {
    expect(page, name).not.toContain('<img');
    // Each ampersand has to begin one of the five listed entities; a bare one fails the test.
    expect(page, name).not.toMatch(/onerror=alert\(1\)>|&(?!amp;|lt;|gt;|quot;|#39;)/);
  }
});

test('registers lead to web pages and to activities, as far as the site has these', () => {
  const schedule = exampleProject({ 'C 50%': {} }, [], {
    registers: {
      documents: [
        {
          id: '1',
          activityId: 'id-C 50%',
          values: { Title: 'Plan', 'Public Location': ' HTTPS://example.org/a?b=1&c ' },
        },
        { id: '2', activityId: null, values: { Title: 'Old', 'Location / URL': 'http://example.org' } },
        { id: '3', activityId: 'gone', values: { Title: 'Share', 'Public Location': '\\\\server\\plan.pdf' } },
        { id: '4', activityId: null, values: { Title: 'Script', 'Public Location': 'javascript:alert(1)//https://' } },
      ],
    },
  });
  // Looks only behind <main>, to leave out the links of the tabs. Addresses are read as they stand
  // in the markup, hence "&amp;" in the expected value.
  const links = (page: string) =>
    Array.from(page.split('<main>')[1].matchAll(/href="(.*?)"/g), ([, address]) => address);
  const documents = pageOf(schedule, 'documents.html');
  expect(links(documents)).toEqual([
    'HTTPS://example.org/a?b=1&amp;c',
    'activities.html#C%2050%25',
    'http://example.org',
  ]);
  expect(documents.match(/rel="noopener noreferrer"/g)).toHaveLength(2);
  // The last cell names the activity. It is empty both without an activity and for one that does
  // not exist.
  expect(rowsOf(documents).map((row) => row.split('|').at(-1))).toEqual(['C 50%', '', '', '']);
  expect(pageOf(schedule, 'activities.html')).toContain('<tr id="C 50%"');
  // Without a page of activities, the code is plain text, so two of the three links remain.
  expect(links(pageOf(schedule, 'documents.html', { topics: ['documents'] }))).toHaveLength(2);
  expect(pageOf(schedule, 'risks.html')).toContain('None recorded.');
});

test('the site has a page for each chosen topic, and tabs that lead to all of them', () => {
  const files = (topics: WebSiteOptions['topics']) => [
    ...buildWebSite(exampleProject({}), { ...options, topics }).keys(),
  ];
  expect(files([])).toEqual(['style.css', 'index.html']);
  // The topics are passed in reverse, yet the files come in the order of webSiteTopics. A Map
  // keeps the order of insertion, so its keys show this.
  expect(files(['risks', 'gantt'])).toEqual(['style.css', 'index.html', 'gantt.html', 'risks.html']);
  const page = pageOf(exampleProject({}), 'gantt.html', {
    publishedBy: 'A. Planner',
    publishedAt: at('2026-03-09 08:05'),
  });
  const tabs = page.match(/<nav>.*<\/nav>/)![0];
  expect(tabs.match(/\w+\.html/g)).toEqual(['index', ...options.topics].map((name) => `${name}.html`));
  expect(tabs).toMatch(/class="on"[^>]*>Gantt</);
  expect(page).toContain('Published 2026-03-09 08:05 UTC by A. Planner with Vantrel 4D.');
});

test('bars lie where their dates are', () => {
  // The chart runs from 1 to 31 March, 30 days on 900 pixels, so a day takes 30. The five days of
  // A's baseline are 150 wide. B starts at 450, by its actual start on the 16th and not the
  // planned 11th. M's baseline, 10 days and 8 hours in, lies at 310.
  const schedule = exampleProject(
    {
      A: {
        start: at('2026-03-01'),
        finish: at('2026-03-11'),
        baselineStart: at('2026-03-01'),
        baselineFinish: at('2026-03-06'),
      },
      B: {
        start: at('2026-03-11'),
        finish: at('2026-03-31'),
        status: 'in-progress',
        actualStart: at('2026-03-16'),
        critical: true,
      },
      M: {
        type: 'milestone',
        start: at('2026-03-16'),
        finish: at('2026-03-16'),
        baselineStart: at('2026-03-11 08:00'),
        baselineFinish: at('2026-03-11 08:00'),
        status: 'complete',
      },
    },
    [],
    { dataDate: at('2026-03-16') },
  );
  const page = pageOf(schedule, 'gantt.html');
  // Bars yield position and width, diamonds only a position. The filter drops the groups that did
  // not match but keeps "0", which is a text and not a number.
  const shapes = Array.from(page.matchAll(/class="(\w+)" (?:x="(\d+)" width="(\d+)"|d="M(\d+))/g), (match) =>
    match.slice(1).filter(Boolean).join(' '),
  );
  expect(shapes).toEqual(['baseline 0 150', 'remaining 0 300', 'critical 450 450', 'baseline 310', 'complete 450']);
  // The lines are percent-encoded within the style attribute, so the page is decoded first. This
  // would throw at a lone percent sign, which the texts of this schedule do not have.
  expect(decodeURIComponent(page)).toContain('M450.5 0V18" stroke="#c4321f"');
  expect(page).toContain('<title>B Activity B: 16-Mar-26 – 31-Mar-26</title>');
});

// A run of other characters becomes a single underscore, while letters with accents and Arabic
// ones stay. An empty code falls back to "project".
test.each([
  ['A/B 12', 'A_B_12-website'],
  ['Überführung-3.1', 'Überführung-3.1-website'],
  ['مشروع 7', 'مشروع_7-website'],
  ['', 'project-website'],
])('the folder of project "%s" is %s', (code, folder) => expect(webSiteFolder(code)).toBe(folder));
