/*
 * Compares what one dashboard says in its different outputs: the screen, the report page, the
 * PowerPoint slides and the Excel workbook. It holds one card of each widget kind, and the
 * comparison runs for the sample project in four situations, such as with no activities left or
 * with another baseline. The texts of the cards, taken by saidByCards, are the reference; slidesOf
 * turns the slides into a similar form, and titles link the two. Differences in layout are evened
 * out before comparing.
 */
import { expect, type Page, test } from '@playwright/test';
import excel from 'exceljs';
import { strFromU8, unzipSync } from 'fflate';
import { clearBaseline, createBaseline } from '../src/core/edits/baselines';
import type { Dashboard } from '../src/core/reports/dashboard/dashboard';
import type { Widget, WidgetKind } from '../src/core/reports/widget';
import { newWidget, widgetKinds } from '../src/core/reports/widget-kinds';
import type { Schedule } from '../src/core/schedule/schedule';
import { buildSampleProject } from '../src/interchange/samples/registry';
import { downloadedFile } from './files';
import { startInP6, storeProject } from './p6-screen';
import { openDashboard, openReport, storedDashboardId } from './reports-screen';
import { failOnPageErrors, press } from './screen';

test.beforeEach(failOnPageErrors);

const drawing = `data:image/svg+xml;base64,${btoa('<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>')}`;

/** What the cards are told beside what they begin with: few rows, as a slide has room for 18. */
const settings: Partial<Record<WidgetKind, Partial<Widget>>> = {
  kpi: { metric: 'late' },
  table: { filter: 'all', limit: 10, sort: { by: 'variance', desc: true } },
  milestones: { days: 200, limit: 8 },
  lookahead: { limit: 8 },
  image: { image: drawing },
  text: { text: 'Typed' },
};
/**
 * Kinds that must come out as a real chart on their slide, provided they have something to show.
 */
const charts: readonly string[] = ['scurve', 'pscurve', 'phasecurves', 'combo', 'histogram', 'groupbars', 'donut'];
/**
 * The label serves as title, since slides are looked up by it. The special settings come last and
 * so override what a new card begins with.
 */
const widgets = widgetKinds.map(
  (entry): Widget => ({ ...newWidget(entry), title: entry.label, ...settings[entry.kind] }),
);

/**
 * The plain content of one card, in a form that can be compared between pages and with slides.
 */
interface CardTexts {
  kind: string;
  title: string;
  /** Stands above the content. */
  note: string;
  /** Why there is nothing to show. */
  reason: string;
  figures: string[];
  /** What a table has under each of its heads. */
  columns: Record<string, string[]>;
}

/** What the cards of a page say, without what other ways out leave out or put elsewhere. */
const saidByCards = (page: Page): Promise<CardTexts[]> =>
  page.locator('.widget').evaluateAll((cards) =>
    cards.map((original) => {
      // A copy is stripped, so the page itself stays intact for the exports that follow.
      const card = original.cloneNode(true) as HTMLElement;
      for (const part of card.querySelectorAll('.not-printed, .widest, .heading, .gauge-status')) part.remove();
      const texts = (parts: Iterable<Element>) => Array.from(parts, (part) => part.textContent.trim());
      const textsOf = (parts: string) => texts(card.querySelectorAll(parts));
      // Rows that begin with a data cell; head rows begin with a th and are left out.
      const rows = Array.from(card.querySelectorAll('.report-table tr:has(> td:first-child)'), (row) =>
        texts(row.children),
      );
      // The kind comes from the class name. Columns are keyed by their head without the sort mark,
      // and the cell at the same place in each row goes under it.
      return {
        kind: /kind-(\S+)/.exec(card.className)![1],
        title: card.ariaLabel!,
        note: textsOf(':scope > small').join(),
        reason: textsOf('.widget-body > p.muted').join(),
        figures: textsOf('.kpi strong, .gauge-figure, .donut-legend b, .key-figures td, dd'),
        columns: Object.fromEntries(
          textsOf('.report-table thead th').map((head, place) => [
            head.replace(' ▾', ''),
            rows.map((cells) => cells[place]),
          ]),
        ),
      };
    }),
  );

interface SlideTexts {
  texts: string[];
  rows: string[][];
  hasChart: boolean;
}

/** What the slides say, by their titles. */
function slidesOf(deck: string | Buffer): Map<string, SlideTexts> {
  const textsOf = (xml: string) => [...xml.matchAll(/<a:t>([^<]*)</g)].map(([, text]) => text.replaceAll('&amp;', '&'));
  // The pattern leaves out layouts and the relation files that lie beside the slides.
  const slides = Object.entries(unzipSync(Buffer.from(deck))).filter(([path]) => /slides\/slide\d+\.xml$/.test(path));
  return new Map(
    slides.map(([, content]) => {
      const xml = strFromU8(content);
      // The lazy patterns stop at the nearest closing tag, and the s flag lets a row run over
      // several lines. A cell with several pieces of text joins them with spaces.
      const rows = [...xml.matchAll(/<a:tr .*?<\/a:tr>/gs)].map(([row]) =>
        [...row.matchAll(/<a:tc>.*?<\/a:tc>/gs)].map(([cell]) => textsOf(cell).join(' ')),
      );
      const texts = textsOf(xml);
      // The first text of a slide is taken as its title and becomes the key.
      return [texts[0], { texts, rows, hasChart: xml.includes('<c:chart ') }];
    }),
  );
}

/** A cell without the mark before its text and the sign behind its number; a dash stands for nothing. */
const bare = (cell: string) => cell.replace(/^[■▲●] |^–$|%$/g, '');

const sample = buildSampleProject('gis').schedule!;
const { schedule: withTender, baseline: tender } = createBaseline(sample, 'Tender');
/**
 * Construction is asked for on level wbs1 and Engineering on wbs2 at once, a pair that no activity
 * fulfils.
 */
const excluding = ['Construction', 'Engineering'].map((value, place) => ({
  dimension: `wbs${place + 1}`,
  values: [value],
}));

const cases: [string, Schedule, Partial<Dashboard>][] = [
  ['as a whole', sample, {}],
  ['with filters that leave nothing', sample, { slices: excluding }],
  ['without a baseline', clearBaseline(sample, null), {}],
  ['against another baseline', withTender, { baselineId: tender.id }],
];

// Each case becomes a test of its own, with a fresh page and its own stored project.
for (const [how, schedule, special] of cases) {
  test(`a report ${how} says the same on the screen, in the mail, on slides and in the workbook`, async ({ page }) => {
    await startInP6(page);
    await storeProject(page, schedule);
    await openDashboard(page, { name: 'Weekly', widgets, ...special });
    await press(page, 'Done');
    // The texts are read once, without retry, so the cards must have finished loading.
    await expect(page.locator('.widget', { hasText: 'Loading' })).toHaveCount(0);
    const cards = await saidByCards(page);
    const deck = await downloadedFile(page, () => press(page, 'PowerPoint'));
    const file = await downloadedFile(page, () => press(page, 'Excel'));
    // Both files are downloaded before this, as it leaves the dashboard with its buttons. The
    // report page then has to say the same as the cards.
    await openReport(page, await storedDashboardId(page));
    expect(await saidByCards(page)).toEqual(cards);
    const head = await page.locator('.page-head').innerText();

    const slides = slidesOf(deck.content);
    const [first] = slides.values();
    for (const { kind, title, note, reason, columns, figures } of cards) {
      // Cards without a slide of their own are looked for on the first one.
      const slide = slides.get(title) ?? first;
      // Slides have no quantities of the model, and say so themselves.
      if (kind !== 'quantity') expect(slide.texts.join('\n'), title).toContain(reason);
      expect(slide.texts.join('\n'), title).toContain(note);
      expect(slide.texts, title).toEqual(expect.arrayContaining(figures));
      // A chart is expected exactly when the kind has one and the card gave no reason for being
      // empty.
      expect(slide.hasChart, title).toBe(charts.includes(kind) && !reason);
      // The first row of a slide's table holds the heads. Slides without a table give empty lists,
      // so the loops below have nothing to do.
      const [heads = [], ...lines] = slide.rows;
      const [rows = [], ...others] = Object.values(columns);
      // The naming column need not stand first on a slide, so it is found by its head.
      const place = heads.findIndex((text) => ['ID', 'Group', 'Project'].includes(text));
      // A slide may shorten a name, say "Civil" for "Civil (4)". If the card's text begins with
      // it, the card's text is used; otherwise the slide's own stays, and the comparison shows the
      // difference.
      const begins = lines.map((cells, row) => (rows[row]?.startsWith(cells[place]) ? rows[row] : cells[place]));
      expect(begins, title).toEqual(rows);
      for (const [place, head] of heads.entries()) {
        const cells = lines.map((line) => bare(line[place]));
        // `others` holds the very arrays of `columns`, so this is true just for heads that the
        // card has too, apart from its first column, which is compared above.
        if (others.includes(columns[head])) expect(cells, `${title}: ${head}`).toEqual(columns[head].map(bare));
      }
    }

    const workbook = new excel.Workbook();
    await workbook.xlsx.load(Buffer.from(file.content).buffer as ArrayBuffer);
    const linesOf = (name: string) => {
      const lines: string[][] = [];
      // The first three cells are enough for the sheets compared here; the head row is dropped
      // below.
      workbook.getWorksheet(name)!.eachRow((row) => lines.push([1, 2, 3].map((cell) => row.getCell(cell).text)));
      return lines.slice(1);
    };
    const card = (kind: WidgetKind) => cards.find((one) => one.kind === kind)!;
    const late = linesOf('Summary').find(([label]) => label.startsWith('Late'))!;
    // The tile was set to count late activities, so it must agree with this row: its figure or a
    // dash, then the reason if there is one.
    expect(late.slice(1)).toEqual([card('kpi').figures[0] ?? '–', expect.stringContaining(card('kpi').reason)]);
    const groups = linesOf('Progress').map(([group]) => group);
    const { columns, reason } = card('progress');
    // An empty card leaves its reason as the single line. Otherwise the bracket at the end of a
    // name is cut off, as the sheet does without it: "Civil (4)" is compared as "Civil".
    expect(groups).toEqual(reason ? [reason] : Object.values(columns)[0].map((row) => row.replace(/ \(.*\)$/, '')));

    // Each names the filter, the baseline and the data date.
    const about = linesOf('Summary').filter(([label]) => ['Filter', 'Baseline', 'Data date'].includes(label));
    // The workbook has label and value in separate cells, while page and slide may write
    // "Baseline: Tender"; dropping the colon makes them comparable.
    for (const text of [head, first.texts[1]].map((text) => text.replaceAll(': ', ' '))) {
      for (const [label, value] of about) expect(text).toContain(`${label} ${value}`);
    }
  });
}
