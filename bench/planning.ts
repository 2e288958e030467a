/*
 * Measures in a browser how long planning windows take to open and to show a typed key, and what
 * it costs to scroll the larger views. Opening and typing are set against a scheduling run of the
 * same project: figures visits all places in one page, and the subjects made by subjectsOf only
 * pick their numbers from its result. Scrolling is set against a small project through
 * againstSmall. The with… functions at the end enlarge a schedule step by step before it is
 * written as XER text.
 */
import type { Locator, Page } from '@playwright/test';
import type { Schedule, WbsNode } from '../src/core/schedule/schedule';
import { againstSmall, openTable, timeUntilPainted } from './activity-table';
import { inBrowser, timeOfRun } from './browser';
import { makeLargeProject } from './large-project';
import { makeLargeXer } from './large-xer';
import { median, once, type Subject } from './measure';
import { resourcedProject } from './projects';
import { withResources } from './resources';

/** A window or dialog by its place in the menu bar, or else in the Directory, with a field in it that is typed into. */
interface Place {
  /**
   * Left out for windows that are opened from the Directory.
   */
  menu?: string;
  /**
   * The exact name of the button or menu entry, ellipsis included. It also goes into the name of
   * the subject.
   */
  entry: string;
  /** What has to be done first. */
  before?: (page: Page) => Promise<void>;
  /**
   * Called once the place is open, so it may click its way to the field. Without it there is no
   * subject for typing.
   */
  field?: (page: Page) => Locator | Promise<Locator>;
}

/**
 * The order counts: the places are visited one after another in the same page, and what a "before"
 * step sets up is still there for those that follow. Storing period performance, for one, comes
 * after the periods have been created.
 */
const places: readonly Place[] = [
  { menu: 'Enterprise', entry: 'Calendars…', field: (page) => page.getByLabel('Calendar name') },
  { menu: 'Enterprise', entry: 'User Defined Fields…' },
  { menu: 'Edit', entry: 'Assign Roles…' },
  { menu: 'Enterprise', entry: 'Roles…', field: (page) => page.getByLabel('Role Name') },
  {
    menu: 'Enterprise',
    entry: 'Resource Rates and Shifts…',
    // Many rows have such a field, and Playwright refuses to act on a locator that matches
    // several, hence first().
    field: (page) =>
      page
        .getByRole('grid', { name: 'Prices', exact: true })
        .getByLabel(/^Price \/ Unit/)
        .first(),
  },
  { menu: 'Enterprise', entry: 'Resource Shifts…' },
  {
    menu: 'Enterprise',
    entry: 'Cost Accounts…',
    // nth counts from zero, so this selects the third row before it asks for the ID field.
    field: async (page) => {
      await page.getByRole('dialog').getByRole('row').nth(2).click();
      return page.getByLabel('Cost Account ID');
    },
  },
  {
    menu: 'Enterprise',
    entry: 'Expense Categories…',
    // Without "exact" the text would match any longer label that contains it, as "Expense Category
    // 10" would.
    field: (page) => page.getByLabel('Expense Category 1', { exact: true }),
  },
  { menu: 'Enterprise', entry: 'Resource Curves…' },
  { menu: 'Tools', entry: 'Global Change…', field: (page) => page.getByLabel('Then value 1') },
  { menu: 'Tools', entry: 'Update Progress…' },
  { menu: 'Tools', entry: 'Top-Down Estimation…', field: (page) => page.getByLabel('Total units to spread') },
  {
    menu: 'Admin',
    entry: 'Financial Period Calendar…',
    before: makeManyPeriods,
    field: (page) => page.getByLabel(/^Period Name/).first(),
  },
  {
    menu: 'Tools',
    entry: 'Store Period Performance…',
    before: storePeriod,
    field: (page) => page.getByLabel(/^Actual Cost of/).first(),
  },
  {
    menu: 'Project',
    entry: 'Maintain Baselines…',
    field: (page) => page.getByLabel('Name of a new baseline'),
  },
  { menu: 'Project', entry: 'Check Schedule…' },
  { menu: 'Project', entry: 'Budgets…', field: (page) => page.getByLabel(/^Original budget of/) },
  { menu: 'Project', entry: 'Project Details…', field: (page) => page.getByLabel('Project Name') },
  { menu: 'Enterprise', entry: 'Activity Codes…', field: (page) => page.getByLabel(/^Description of/).first() },
  { menu: 'Enterprise', entry: 'OBS…', field: (page) => page.getByLabel('OBS Name', { exact: true }) },
  {
    menu: 'Enterprise',
    entry: 'Risk Scoring Matrix…',
    field: (page) => page.getByLabel('Probability from % of Medium'),
  },
  { menu: 'Enterprise', entry: 'Project Codes…' },
  { menu: 'Enterprise', entry: 'Resource Codes…' },
  { menu: 'Edit', entry: 'Assign Predecessors…', field: (page) => page.getByLabel('Search Activity ID or name') },
  { menu: 'Edit', entry: 'Assign Resources…' },
  { menu: 'Edit', entry: 'Assign Activity Codes…' },
  { menu: 'Edit', entry: 'Renumber Activity IDs…', field: (page) => page.getByLabel('Prefix') },
  {
    menu: 'Edit',
    entry: 'Add',
    before: useActivityWizard,
    // Looked for within the dialog only, so that a field of that label elsewhere on the page
    // cannot match.
    field: (page) => page.getByRole('dialog').getByLabel('Activity ID'),
  },
  { menu: 'Enterprise', entry: 'Projects' },
  { entry: 'WBS', field: (page) => page.getByLabel(/^WBS Name of/).first() },
  {
    menu: 'Enterprise',
    entry: 'Resources',
    field: (page) => page.getByLabel('Resource Name of CREW1', { exact: true }),
  },
  { entry: 'Assignments', field: (page) => page.getByRole('searchbox') },
  { entry: 'Issues', before: raiseIssues, field: (page) => page.getByLabel(/^Notes of/).first() },
  // These stay where they are shown, and would be drawn beside what comes after them.
  { menu: 'View', entry: 'Show on Bottom: Resource Usage Spreadsheet' },
  { menu: 'View', entry: 'Show on Bottom: Trace Logic' },
  { menu: 'View', entry: 'Show on Top: Activity Network' },
];

/**
 * The elements are added before the organisation, because withOrganisation gives a manager only to
 * the elements it finds. Roles and costs are spread over assignments that must be there already.
 * Only the text is kept, not the tables.
 */
const planXer = once(() => {
  const schedule = withOrganisation(withManyElements(resourcedProject(), 2000), 300);
  return makeLargeXer(withCosts(withCodes(withRoles(schedule, 200)))).text;
});
/**
 * Has roles and assignments as well, so that the same views have something to show.
 */
const smallPlanXer = once(() => makeLargeXer(withRoles(withResources(makeLargeProject(500), 40), 200)).text);

/** What planning costs the browser with 50,000 activities, 100,000 assignments and 2,000 WBS elements. */
export const planningSubjects: Subject[] = [
  ...places.flatMap(subjectsOf),
  scrolling('the assignments window', async (page) => {
    await inDirectory(page, 'Assignments').click();
    return page.getByRole('grid', { name: 'Assignments' }).getByRole('row').nth(3);
  }),
  scrolling('the issues, one for each activity,', async (page) => {
    await raiseIssues(page);
    await inDirectory(page, 'Issues').click();
    return page.getByRole('grid', { name: 'Issues' }).getByRole('row').nth(3);
  }),
  scrolling('the usage spreadsheet', async (page) => {
    await (await menuItem(page, 'View', 'Show on Bottom: Activity Usage Spreadsheet')).click();
    return page.getByRole('table', { name: 'Activity Usage Spreadsheet' });
  }),
  scrolling('the activity network', async (page) => {
    await (await menuItem(page, 'View', 'Show on Top: Activity Network')).click();
    return page.getByRole('listbox', { name: 'Activity network' });
  }),
];

/**
 * One subject for opening and, where there is a field, a second for typing.
 */
function subjectsOf(place: Place): Subject[] {
  return [
    {
      name: `planning: opening ${place.entry} / scheduling run`,
      goal: 3,
      // Both figures come from the same visit to the browser; whichever subject is measured first
      // pays for it.
      measure: async () => ({ subject: (await timesOf(place)).opening, yardstick: (await figures()).run }),
    },
    ...(place.field
      ? [
          {
            name: `planning: a key in ${place.entry} until it is painted / scheduling run`,
            goal: 1,
            measure: async () => ({ subject: (await timesOf(place)).key, yardstick: (await figures()).run }),
          },
        ]
      : []),
  ];
}

const inDirectory = (page: Page, window: string) =>
  page.getByRole('navigation', { name: 'Directory' }).getByRole('button', { name: window, exact: true });

/** The work of scrolling a view that `show` brings up, which must not grow with the project. */
function scrolling(name: string, show: (page: Page) => Promise<Locator>): Subject {
  // The pointer has to rest on the view, since wheel events go to whatever lies under it.
  const open = async (page: Page, xer: string) => {
    await openTable(page, xer);
    await (await show(page)).hover();
  };
  // Ten steps down and ten up, 1,000 pixels each way, so that the view ends where it began.
  const wheel = (page: Page, step: number) => page.mouse.wheel(0, step % 20 < 10 ? 100 : -100);
  return againstSmall(`planning: scrolling ${name}`, wheel, undefined, open, {
    large: () => planXer(),
    small: () => smallPlanXer(),
  });
}

interface Times {
  opening: number;
  key: number;
}

/** All places are visited in one page: loading the project takes far longer than any of them. */
const figures = once(() =>
  inBrowser(async (page) => {
    // On a busy machine it takes a while to hand over a file of 35 MB.
    page.setDefaultTimeout(120_000);
    // If a visit fails, every subject that reads these figures fails with it: once keeps the
    // rejected promise and does not try again.
    await openTable(page, planXer());
    const times = new Map<Place, Times>();
    for (const place of places) times.set(place, await visit(page, place));
    // Timed after the visits, in the same page and with the same project loaded.
    return { times, run: await timeOfRun(page) };
  }),
);

async function timesOf(place: Place): Promise<Times> {
  // The key is the place object itself, so only members of places are found.
  return (await figures()).times.get(place)!;
}

async function visit(page: Page, { menu, entry, before, field }: Place): Promise<Times> {
  // Each visit starts from the activities, not from the window that the last one left open.
  await page.getByRole('toolbar', { name: 'Windows' }).getByRole('button', { name: 'Activities', exact: true }).click();
  await before?.(page);
  // The menu is opened here, ahead of the clock: what is timed is the click on the entry.
  const item = menu ? await menuItem(page, menu, entry) : inDirectory(page, entry);
  const opening = await timeUntilPainted(page, 'click', () => item.click());
  const keys: number[] = [];
  if (field) {
    await (await field(page)).focus();
    // With the caret at the end, Backspace takes away just the "1" typed before it. Eight keys
    // make four such pairs, and the text ends as it was.
    await page.keyboard.press('End');
    while (keys.length < 8) {
      const key = keys.length % 2 === 0 ? '1' : 'Backspace';
      keys.push(await timeUntilPainted(page, 'keydown', () => page.keyboard.press(key)));
    }
  }
  const dialog = page.getByRole('dialog');
  // An open dialog would be in the way of the next visit. Places that are not dialogs stay open.
  if (await dialog.isVisible()) await dialog.getByRole('button', { name: 'Close' }).first().click();
  // The first pair is dropped as a warm-up. Of the six left, median takes the fourth smallest: 12,
  // 14, 15, 18, 20 and 90 give 18. Without a field the list is empty and key is undefined, which
  // no subject reads.
  return { opening, key: median(keys.slice(2)) };
}

async function menuItem(page: Page, menu: string, entry: string): Promise<Locator> {
  // Leaves the menu open and the entry not yet clicked; that is up to the caller, who may want to
  // time it.
  await page.getByRole('menubar').getByRole('menuitem', { name: menu, exact: true }).click();
  return page.getByRole('menu').getByRole('menuitem', { name: entry, exact: true });
}

/** Has a threshold raise an issue for every activity. */
async function raiseIssues(page: Page): Promise<void> {
  await inDirectory(page, 'Thresholds').click();
  await page.getByRole('button', { name: 'Add', exact: true }).click();
  // Typed without choosing a field, so it relies on "Add" having put the focus where the parameter
  // goes.
  await page.keyboard.type('Remaining Duration');
  // Far above any remaining duration: makeLargeProject plans at most 80 hours for an activity, so
  // each one falls below the threshold.
  await page.getByLabel(/^Lower Threshold of/).fill('9999');
  await page.getByRole('button', { name: 'Monitor', exact: true }).click();
}

/** Has "Add" open the wizard for new activities. */
async function useActivityWizard(page: Page): Promise<void> {
  // The preference stays switched on for the rest of the page's life.
  await (await menuItem(page, 'Edit', 'User Preferences…')).click();
  const dialog = page.getByRole('dialog');
  await dialog.getByRole('tab', { name: 'Assistance' }).click();
  await dialog.getByLabel('Use New Activity Wizard').check();
  await dialog.getByRole('button', { name: 'Close' }).first().click();
}

/** Divides forty years into financial periods of a week. */
async function makeManyPeriods(page: Page): Promise<void> {
  await (await menuItem(page, 'Admin', 'Financial Period Calendar…')).click();
  const dialog = page.getByRole('dialog');
  await dialog.getByLabel('Start date', { exact: true }).fill('2010-01-01');
  // About 2,087 weeks. The dialog is closed again afterwards so that visit can time a fresh
  // opening with all of them.
  await dialog.getByLabel('End date', { exact: true }).fill('2049-12-31');
  await dialog.getByRole('combobox').selectOption('week');
  await dialog.getByRole('button', { name: 'Batch Create' }).click();
  await dialog.getByRole('button', { name: 'Close' }).first().click();
}

async function storePeriod(page: Page): Promise<void> {
  await (await menuItem(page, 'Tools', 'Store Period Performance…')).click();
  const dialog = page.getByRole('dialog');
  // Stores once ahead of the measurement, so the dialog that is timed opens on a project with a
  // stored period.
  await dialog.getByRole('button', { name: 'Store Period' }).click();
  await dialog.getByRole('button', { name: 'Close' }).first().click();
}

/** The project with empty WBS elements under the first one, until it has so many. */
function withManyElements(schedule: Schedule, count: number): Schedule {
  const { wbs } = schedule;
  // If the project already has that many, the length is negative, which Array.from treats as zero,
  // and nothing is added. The numbers in seq start at 1000, behind the 500 levels that 50,000
  // activities fill.
  const more = Array.from({ length: count - wbs.length }, (_, i): WbsNode => {
    const code = `E${i + 1}`;
    return { id: code, parentId: wbs[0].id, code, name: `Element ${i + 1}`, seq: 1000 + i };
  });
  return { ...schedule, wbs: [...wbs, ...more] };
}

/** The project with an organisation whose head is responsible for each element of the WBS. */
function withOrganisation(schedule: Schedule, count: number): Schedule {
  // A tree in which each manager has up to five others below: 1 to 5 report to 0, 6 to 10 report
  // to 1. There must be at least one, as obs[0] is the head.
  const obs = Array.from({ length: count }, (_, i) => ({
    id: `obs${i}`,
    parentId: i === 0 ? null : `obs${Math.floor((i - 1) / 5)}`,
    name: `Manager ${i}`,
  }));
  return { ...schedule, obs, wbs: schedule.wbs.map((element) => ({ ...element, obsId: obs[0].id })) };
}

/** The project with roles that the assignments are planned with in turn. */
function withRoles(schedule: Schedule, count: number): Schedule {
  const roles = Array.from({ length: count }, (_, i) => ({
    id: `role${i}`,
    code: `ROLE${i + 1}`,
    name: `Role ${i + 1}`,
    pricePerUnit: 50,
  }));
  // With 200 roles, assignment 200 starts again at role0. A count of zero would fail here once
  // there are assignments.
  const assignments = schedule.assignments.map((assignment, i) => ({ ...assignment, roleId: roles[i % count].id }));
  return { ...schedule, roles, assignments };
}

/** The project with values of two code types on each activity; the type that is shown first has 2,000 of them. */
function withCodes(schedule: Schedule): Schedule {
  const counts = Object.entries({ Area: 2000, Zone: 40 });
  // Activity 2,041 gets Area A41 and Zone Z1. Any codes it had are replaced.
  const activities = schedule.activities.map((activity, place) => ({
    ...activity,
    codes: Object.fromEntries(counts.map(([type, count]) => [type, `${type[0]}${place % count}`])),
  }));
  return { ...schedule, activities };
}

/** The project with 500 cost accounts that the assignments are booked to in turn, and with 20,000 expenses. */
function withCosts(schedule: Schedule): Schedule {
  // Groups of ten, the first of each being the parent of the other nine: i = 23 has id 24 and code
  // 1023, and its parent is id 21.
  const costAccounts = Array.from({ length: 500 }, (_, i) => ({
    id: `${i + 1}`,
    parentId: i % 10 === 0 ? null : `${i - (i % 10) + 1}`,
    code: `${1000 + i}`,
    name: `Account ${i + 1}`,
  }));
  const expenseCategories = Array.from({ length: 40 }, (_, i) => `Type ${i + 1}`);
  // A shorter project gets one expense for each activity. Expenses hold the code of their account,
  // which costTables turns into an id, whereas the assignments below hold the id directly.
  const expenses = schedule.activities.slice(0, 20_000).map(({ id }, i) => ({
    id: `${i + 1}`,
    activityId: id,
    values: {
      'Expense Item': `Expense ${i + 1}`,
      Category: expenseCategories[i % 40],
      'Cost Account': costAccounts[i % 500].code,
      'Budgeted Cost': '1,250.50',
    },
  }));
  const assignments = schedule.assignments.map((one, i) => ({ ...one, costAccountId: costAccounts[i % 500].id }));
  // Sets registers anew, so whatever else the schedule had registered is gone from the copy.
  return { ...schedule, costAccounts, expenseCategories, assignments, registers: { expenses } };
}
