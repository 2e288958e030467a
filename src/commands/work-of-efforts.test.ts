/*
 * Checks how the work on a level of effort follows the time that its links give it. Most tests
 * open a project in which somebody manages a site for as long as the works last, then change the
 * works, the dates or the progress and run the schedule. The hours and costs of the site's
 * assignment are read back from the shared store. The steps within a test build on each other, so
 * their order matters: an edit of the works reaches the site only with the next run.
 */
import { expect, test, vi } from 'vitest';
import { projectEvMetrics } from '../core/cost/earned-value';
import { usageByPeriod } from '../core/cost/usage';
import { removeProgress } from '../core/edits/removed-progress';
import type { Activity } from '../core/schedule/activity';
import { at, exampleAssignment, exampleProject, exampleResource } from '../core/schedule/example-project.fixture';
import type { Assignment } from '../core/schedule/resources';
import type { Schedule } from '../core/schedule/schedule';
import { projectStore } from '../state/project-store';
import { editCell } from './activities/cells';
import { levelProject } from './level-project';
import { moveDataDate } from './move-data-date';
import { runSchedule } from './run-schedule';
import { updateProgress } from './update-progress';

const manager = exampleResource('manager', { pricePerUnit: 100 });
/**
 * Forty hours at the manager's price of 100, with nothing done yet.
 */
const week = { budgetQty: 40, remainingQty: 40, budgetCost: 4000, remainingCost: 4000 };

/** Opens a new project with sixty days of works, and somebody who manages the site meanwhile. */
function open(effort: Partial<Activity> = {}, work: Partial<Assignment> = week, rest: Partial<Schedule> = {}): void {
  // The site starts with the works and finishes with them, so its length comes from these links.
  // What is given as the rest is spread last and can replace the resources, the assignments or the
  // links.
  const project = exampleProject(
    { Works: { hours: 480 }, Site: { type: 'loe', ...effort } },
    ['Works SS Site', 'Site FF Works'],
    { resources: [manager], assignments: [exampleAssignment('Site', 'manager', work)], ...rest },
  );
  projectStore.getState().setSchedule(project);
}

/**
 * Reads the store on every call, as an assignment kept from before an edit would be out of date.
 */
const site = () => projectStore.getState().schedule!.assignments[0];

/** What there is to do on the site after a run that follows other days of works. */
function budgetAfter(days: number): number {
  editCell('id-Works', 'od', days);
  runSchedule();
  return site().budgetQty;
}

test('a level of effort needs and costs as much as a run lets it last, and a second run changes nothing', () => {
  open();
  runSchedule();
  expect(site()).toMatchObject({ budgetQty: 480, remainingQty: 480, budgetCost: 48_000, remainingCost: 48_000 });
  expect(budgetAfter(80)).toBe(640);
  // The state is taken before the second run. One undo after that run leads back to 480 and not to
  // 640, so a run that changes nothing must not add a step of its own.
  const { schedule, undo, redo } = projectStore.getState();
  runSchedule();
  expect(projectStore.getState().schedule).toEqual(schedule);
  undo();
  expect(site().budgetQty).toBe(480);
  redo();
  expect(site().budgetQty).toBe(640);
});

test('one under way needs more for the hours by which its end has moved, and for no others', () => {
  open();
  runSchedule();
  // Six weeks have passed since 9 March, which are 30 days or 240 of the 480 hours.
  updateProgress(at('2026-04-20 08:00'), undefined, vi.fn());
  expect(site()).toMatchObject({ actualQty: 240, remainingQty: 240 });
  editCell('id-Works', 'rd', 50);
  runSchedule();
  // Fifty days left are 400 hours. The budget stays as it was once work has begun, so the estimate
  // at completion is 24 000 spent plus 40 000 left.
  expect(site()).toMatchObject({ budgetCost: 48_000, actualQty: 240, remainingQty: 400, remainingCost: 40_000 });
  expect(projectEvMetrics(projectStore.getState().schedule!).eac).toBe(64_000);
  moveDataDate(at('2026-04-27 08:00'), 'Data date');
  editCell('id-Works', 'rd', 45);
  runSchedule();
  // The week by which the data date moved books 40 more hours, and 45 days left are 360.
  expect(site()).toMatchObject({ actualQty: 280, remainingQty: 360 });
  editCell('id-Works', 'rd', 25);
  runSchedule();
  expect(site()).toMatchObject({ actualQty: 280, remainingQty: 200 });
});

test('as much is done on one under way as time has passed by each run, unless people have entered other hours', () => {
  open();
  runSchedule();
  for (const id of ['id-Works', 'id-Site']) editCell(id, 'actualStart', at('2026-03-09 08:00'));
  // Sets what is left of the works before the date moves and the run follows, then tells the
  // actual hours, the remaining hours and the actual cost of the site, in this order.
  const runTo = (day: string, left: number) => {
    editCell('id-Works', 'rd', left);
    moveDataDate(at(`${day} 08:00`), 'Data date');
    runSchedule();
    return [site().actualQty, site().remainingQty, site().actualCost];
  };
  expect(runTo('2026-04-06', 40)).toEqual([160, 320, 16_000]);
  expect(runTo('2026-05-04', 20)).toEqual([320, 160, 32_000]);
  editCell('id-Works', 'actualFinish', at('2026-04-30 17:00'));
  runSchedule();
  // With the works done, nothing is left on the site, while the 320 hours booked by the earlier
  // run stay.
  expect([site().actualQty, site().remainingQty]).toEqual([320, 0]);
  editCell('id-Works', 'actualFinish', null);
  // A data date that goes back takes booked hours back as well, down to none on the day of the
  // start.
  expect(runTo('2026-04-06', 50)).toEqual([160, 400, 16_000]);
  expect(runTo('2026-03-09', 60)).toEqual([0, 480, 0]);
  projectStore.getState().upsertAssignment({ ...site(), actualQty: 100, actualCost: 10_000 });
  // The 100 entered hours stay, although 160 would have passed by then. The remaining 480 stay
  // too, because 20 days passed and 40 left lead to the same end as 60 left did.
  expect(runTo('2026-04-06', 40)).toEqual([100, 480, 10_000]);
});

test('the time that has passed on one costs what its days cost, and what is left the rest', () => {
  const dearer = { ...manager, rates: [{ from: at('2026-03-23'), pricePerUnit: 200 }] };
  open({}, week, { resources: [dearer], scheduleOptions: { recalcCosts: true } });
  runSchedule();
  const { schedule, setSchedule } = projectStore.getState();
  // The first run has priced the plan by its days. From here on the runs go without that option
  // and still have to split the cost by days.
  setSchedule({ ...schedule!, scheduleOptions: {} });
  for (const id of ['id-Works', 'id-Site']) editCell(id, 'actualStart', at('2026-03-09 08:00'));
  const costs = [
    ['2026-03-16', 55],
    ['2026-04-06', 40],
    ['2026-03-16', 55],
  ].map(([day, left]) => {
    editCell('id-Works', 'rd', left);
    moveDataDate(at(`${day} 08:00`), 'Data date');
    runSchedule();
    return [site().actualCost, site().remainingCost];
  });
  // The price doubles after ten days, so the plan costs 8000 + 80 000 = 88 000. By 6 April ten
  // days at 100 and ten at 200 an hour have passed, which makes 24 000. Going back to 16 March has
  // to give the first pair again.
  expect(costs).toEqual([
    [4000, 84_000],
    [24_000, 64_000],
    [4000, 84_000],
  ]);
});

test('one that has ended early costs what its days do, also where it was said to be done before that', () => {
  const dearer = { ...manager, rates: [{ from: at('2026-03-11'), pricePerUnit: 200 }] };
  // The second case says that the site is complete before it has any actual dates, and must end at
  // the same amounts.
  const costs = [[], [['pct', 100]]].map((first) => {
    open({}, week, { resources: [dearer], scheduleOptions: { recalcCosts: true } });
    runSchedule();
    const dates = [
      ['actualStart', at('2026-03-09 08:00')],
      ['actualFinish', at('2026-03-13 17:00')],
    ];
    for (const [column, value] of [...first, ...dates]) editCell('id-Site', `${column}`, value);
    return [site().actualQty, site().actualCost, site().remainingCost];
  });
  // Monday and Tuesday cost 1600 at 100 an hour, the three days from Wednesday on 4800 at 200.
  expect(costs).toEqual([
    [40, 6400, 0],
    [40, 6400, 0],
  ]);
  // Hours that people have entered stay.
  projectStore.getState().upsertAssignment({ ...site(), actualQty: 30 });
  // A finish one week later would make 80 hours if they still followed the dates.
  editCell('id-Site', 'actualFinish', at('2026-03-20 17:00'));
  expect(site().actualQty).toBe(30);
});

test('one from a file that keeps its duration as planned goes on at the pace that it has had', () => {
  const begun = { status: 'in-progress', actualStart: at('2026-03-09 08:00'), start: at('2026-03-09 08:00') } as const;
  const finish = at('2026-06-05 17:00');
  // The hours do not add up on purpose: 200 done and 320 left are more than the 400 budgeted. The
  // pace is 200 hours in the 25 days since the start, or 8 a day.
  const project = exampleProject(
    {
      Works: { ...begun, finish, hours: 480, remainingDurationHours: 320 },
      Site: { ...begun, finish, hours: 400, remainingDurationHours: 320, type: 'loe' },
    },
    ['Works SS Site', 'Site FF Works'],
    {
      dataDate: at('2026-04-13 08:00'),
      resources: [manager],
      assignments: [exampleAssignment('Site', 'manager', { budgetQty: 400, actualQty: 200, remainingQty: 320 })],
    },
  );
  projectStore.getState().setSchedule(project);
  editCell('id-Works', 'rd', 35);
  moveDataDate(at('2026-04-20 08:00'), 'Data date');
  runSchedule();
  // After 30 days at 8 hours a day 240 are done, and 35 days left need 280.
  expect([site().actualQty, site().remainingQty]).toEqual([240, 280]);
});

test('one that is done has taken the time between its actual dates, until it goes on after all', () => {
  open();
  editCell('id-Works', 'od', 5);
  runSchedule();
  const amounts = () => [site().actualQty, site().remainingQty];
  editCell('id-Site', 'actualStart', at('2026-03-09 08:00'));
  editCell('id-Site', 'actualFinish', at('2026-03-11 17:00'));
  expect(amounts()).toEqual([24, 0]);
  // Each finish is corrected after a run, so hours booked from an earlier finish must not be
  // mistaken for entered ones. Two, five and three days give 16, 40 and 24 hours.
  const corrected = ['10', '13', '11'].map((day) => {
    runSchedule();
    editCell('id-Site', 'actualFinish', at(`2026-03-${day} 17:00`));
    return site().actualQty;
  });
  expect(corrected).toEqual([16, 40, 24]);
  runSchedule();
  editCell('id-Site', 'actualFinish', null);
  // Without a finish the site goes on to the end of the five days of works, so 16 of the 40 hours
  // are left again, even before a run.
  expect(amounts()).toEqual([24, 16]);
  moveDataDate(at('2026-03-13 08:00'), 'Data date');
  editCell('id-Works', 'actualStart', at('2026-03-09 08:00'));
  editCell('id-Works', 'rd', 1);
  runSchedule();
  expect(amounts()).toEqual([32, 8]);
  editCell('id-Site', 'actualStart', null);
  expect(amounts()).toEqual([0, 40]);
});

test('hours that were entered for one that is done stay when its dates are corrected', () => {
  open();
  runSchedule();
  editCell('id-Site', 'actualFinish', at('2026-03-13 17:00'));
  projectStore.getState().upsertAssignment({ ...site(), actualQty: 30 });
  // Tuesday to Friday would be 32 hours, but the 30 that were entered stay.
  editCell('id-Site', 'actualStart', at('2026-03-10 08:00'));
  expect(site()).toMatchObject({ actualQty: 30, remainingQty: 0 });
});

test('the hours on one stay in the months of its works, however late these are reported, and its units say how far it is', () => {
  open({ pctType: 'units' });
  runSchedule();
  for (const id of ['id-Works', 'id-Site']) editCell(id, 'actualStart', at('2026-03-09 08:00'));
  const runTo = (day: string) => {
    moveDataDate(at(`${day} 08:00`), 'Data date');
    runSchedule();
    const { activities } = projectStore.getState().schedule!;
    const { totals } = usageByPeriod(projectStore.getState().schedule!, {
      by: 'resource',
      step: 'month',
      measure: 'units',
    });
    // The percentage comes first, then the hours of each month.
    return [activities[1].percentComplete, ...totals.map(Math.round)];
  };
  editCell('id-Works', 'rd', 40);
  // March has 17 working days from the 9th on, April 22, and the last 21 of the 60 fall in May.
  // Done are 160 of 480 hours, a third.
  expect(runTo('2026-04-06')).toEqual([33.33, 136, 176, 168]);
  editCell('id-Works', 'actualFinish', at('2026-04-17 17:00'));
  // The works ended after 30 days, 17 in March and 13 in April. Reporting this in June or July
  // must not move hours into later months.
  expect(['2026-06-01', '2026-07-06'].map(runTo)).toEqual([
    [100, 136, 104],
    [100, 136, 104],
  ]);
});

test('one that lasted longer needs as much as it lasts once nothing of it is done any more', () => {
  open();
  runSchedule();
  updateProgress(at('2026-04-20 08:00'), undefined, vi.fn());
  editCell('id-Works', 'rd', 50);
  runSchedule();
  const { schedule, commit } = projectStore.getState();
  commit(removeProgress(schedule!, ['id-Works', 'id-Site']).schedule, 'Remove progress');
  // The 240 hours done and the 400 left become the new budget, instead of the 480 planned at
  // first.
  expect(site()).toMatchObject({ budgetQty: 640, remainingQty: 640, budgetCost: 64_000 });
  expect([60, 80].map(budgetAfter)).toEqual([480, 640]);
});

test('so it does for the time that levelling takes and gives back, at the prices of the days on which it falls', () => {
  // The crane allows one unit per hour, so levelling has to put the two lifts one after the other,
  // which adds 200 hours to the site.
  const lift = { budgetQty: 200, remainingQty: 200 };
  const planned = exampleProject(
    { Dig: {}, A: { hours: 200 }, B: { hours: 200 }, Site: { type: 'loe' } },
    ['Dig FS A', 'Dig FS B', 'Dig SS Site', 'Site FF A', 'Site FF B'],
    {
      scheduleOptions: { recalcCosts: true },
      resources: [
        { ...manager, rates: [{ from: at('2026-04-20'), pricePerUnit: 200 }] },
        exampleResource('crane', { maxUnitsPerHour: 1 }),
      ],
      assignments: [
        exampleAssignment('Site', 'manager', week),
        ...['A', 'B'].map((code) => exampleAssignment(code, 'crane', lift)),
      ],
    },
  );
  projectStore.getState().setSchedule(planned);
  const costs = () => [site().remainingQty, site().remainingCost];
  // The first round levels before anything is done, the second after the first week.
  for (const [done, date] of [
    [0, '2026-03-09 08:00'],
    [40, '2026-03-16 08:00'],
  ] as const) {
    updateProgress(at(date), undefined, vi.fn());
    expect(costs()).toEqual([240 - done, (240 - done) * 100]);
    levelProject();
    // The 200 added hours fall after 20 April, when an hour costs 200, so they come to 40 000. The
    // 240 hours before that day stay at 100.
    expect(costs()).toEqual([440 - done, (240 - done) * 100 + 40_000]);
    runSchedule();
    expect(costs()).toEqual([240 - done, (240 - done) * 100]);
  }
});

// The budgets belong to 60, 80, 0 and again 60 days of works. Typed work of 300 hours over 60 days
// is 5 a day, so 80 days need 400. No days at all leave the 400 alone, and 60 days lead back to
// 300.
test.each<[what: string, effort: Partial<Activity>, work: Partial<Assignment>, budgets: number[]]>([
  ['that was typed before it had any time', {}, { budgetQty: 300, remainingQty: 300 }, [300, 400, 400, 300]],
  ['of fixed units', { durationType: 'fixed-units' }, week, [40, 40, 40, 40]],
  ['of a fixed duration and units', { durationType: 'fixed-duration-units' }, week, [40, 40, 40, 40]],
  ['at units per time', { durationType: 'fixed-duration-units-time' }, week, [480, 640, 640, 480]],
])(
  'work %s follows a level of effort as its type says, and stays where that has no time',
  (_, effort, work, budgets) => {
    open(effort, work);
    // The durations run one after the other on the same project, so each budget starts from what
    // the one before left.
    expect([60, 80, 0, 60].map(budgetAfter)).toEqual(budgets);
  },
);

test.each([
  ['a new one', 'loe'],
  ['one that was a task', 'task'],
] as const)(
  'work that is typed for %s between two runs is what it needs in all, until it has been linked',
  (_, type) => {
    const typed = { budgetQty: 300, remainingQty: 300 };
    // Without links the first run cannot take the length of the site from the works.
    open({ type }, week, { relationships: [] });
    runSchedule();
    editCell('id-Site', 'type', 'Level of Effort');
    const { schedule, commit } = projectStore.getState();
    // An example project without activities serves only to turn these texts into links.
    const { relationships } = exampleProject({}, ['Works SS Site', 'Site FF Works']);
    // The links and the typed hours arrive in one commit, so the next run meets both at once. It
    // has to take the 300 as the total for 60 days and not scale them up.
    commit({ ...schedule!, relationships, assignments: [exampleAssignment('Site', 'manager', typed)] }, 'Link');
    expect([60, 80].map(budgetAfter)).toEqual([300, 400]);
  },
);

test('one that is something else for a while goes on with its share of the time', () => {
  open({ originalDurationHours: 480 }, { budgetQty: 240, remainingQty: 240 });
  runSchedule();
  for (const type of ['Task Dependent', 'Level of Effort']) editCell('id-Site', 'type', type);
  // 240 hours in 480 are half of the time, so 30 days of works, which are 240 hours, need 120.
  expect([60, 30].map(budgetAfter)).toEqual([240, 120]);
});
