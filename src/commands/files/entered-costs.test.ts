/*
 * Checks what becomes of prices, crews and costs entered here when a newer file of the same
 * project is loaded over them. A test builds an issue of the contractor, writes it as real file
 * bytes, loads it, edits the project in the store and loads the next issue. The outcome is
 * compared as sorted lines of text that give hours and money for each assignment. Many cases load
 * the next issue twice, since a repeated update must not change the result.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { plannedAssignment, withPriceOverride, withRateSource } from '../../core/cost/assignment-costs';
import { recalculateAssignmentCosts } from '../../core/cost/costs-by-date';
import { handedOver, withAssignments } from '../../core/edits/assigning';
import { deleteResource } from '../../core/edits/resources';
import type { Activity } from '../../core/schedule/activity';
import { at, exampleAssignment, exampleProject, exampleResource } from '../../core/schedule/example-project.fixture';
import { byId, findActivityByCode } from '../../core/schedule/lookups';
import type { Assignment } from '../../core/schedule/resources';
import type { Schedule } from '../../core/schedule/schedule';
import { writeMspXml } from '../../interchange/mspdi/write-schedule';
import { exportXer } from '../../interchange/xer/write-schedule';
import { projectStore } from '../../state/project-store';
import { askBeforeLoss, askToConfirm } from '../../ui/dialogs/questions';
import { runCommand } from '../command';
import { exportXer as exportXerFile } from './export-schedule';
import { importScheduleBytes } from './import-schedule';
import { replaceProject } from './replace-project';

vi.mock('../../ui/dialogs/questions');
vi.mock('../../platform/files', async (original) => ({ ...(await original()), saveBlob: vi.fn() }));
vi.stubGlobal('document', { hidden: true });

const project = () => projectStore.getState().schedule!;
/**
 * The keys serve as file extensions in `load` too, so a format and its bytes always go together.
 */
const writers = {
  xer: (schedule: Schedule) => exportXer(schedule).bytes,
  xml: (schedule: Schedule) => new TextEncoder().encode(writeMspXml(schedule)),
};
type Format = keyof typeof writers;

const load = (format: Format, file: Schedule) => importScheduleBytes(`issue.${format}`, writers[format](file));

/** Work of a contractor in hours, without any prices. */
const work = (code: string, who: string, hours: number, amounts: Partial<Assignment> = {}) =>
  exampleAssignment(code, who, { budgetQty: hours, remainingQty: hours, ...amounts });
/**
 * Starts from three activities without links; `special` changes one of them or adds another. The
 * price sets the costs as well: 100 hours at 70 give 7000, and at the default of 0 the file
 * carries no money at all.
 */
const issue = (assignments: Assignment[], special: Record<string, Partial<Activity>> = {}, price = 0): Schedule =>
  exampleProject({ Dig: {}, Pour: {}, Cure: {}, ...special }, [], {
    resources: ['Mason', 'Fitter'].map((id) => exampleResource(id, { name: id, pricePerUnit: price })),
    assignments: assignments.map((one) => ({
      ...one,
      budgetCost: price * one.budgetQty,
      remainingCost: price * one.remainingQty,
    })),
  });
/**
 * Cure has nobody on it, so whatever turns up there was added by a test or by a later issue.
 */
const first = [work('Dig', 'Mason', 100), work('Pour', 'Fitter', 20)];

const set = (edit: (schedule: Schedule) => Schedule) => projectStore.getState().setSchedule(edit(project()));

/** Prices of here, and a crew of ours on the work that comes last. */
function enterPrices(): void {
  set((schedule) => {
    const crew = exampleResource('rsrc-own', { code: 'OWN', name: 'Site crew', pricePerUnit: 50 });
    // Everybody gets the price 50, the people from the file as well as the new crew.
    const resources = [...schedule.resources.map((one) => ({ ...one, pricePerUnit: 50 })), crew];
    const priced = { ...schedule, resources };
    const added = ['Pour', 'Cure'].map((code) =>
      plannedAssignment(priced, activityOf(priced, code), { resource: crew }, 200),
    );
    // The assignments from the file came with costs of 0, so they have to be worked out again at
    // the new price: 100 hours of Mason become 5000, and 20 hours of Fitter 1000.
    return recalculateAssignmentCosts({ ...priced, assignments: [...schedule.assignments, ...added] }).schedule;
  });
}

/** Project files of Microsoft name tasks by their rows. */
const activityOf = (schedule: Schedule, code: string) =>
  findActivityByCode(schedule.activities, code) ?? schedule.activities.find(({ name }) => name === `Activity ${code}`)!;

/** Who works on what, for how many hours in all and done, and what all of them cost and what is paid. */
const costs = () =>
  project()
    .assignments.map((one) => {
      // Names are used rather than codes or ids, so the same expected lines hold for both formats.
      const activity = byId(project().activities).get(one.activityId)!.name.replace('Activity ', '');
      const who = byId(project().resources).get(one.resourceId)!.name;
      return `${activity}, ${who}: ${one.budgetQty} h ${one.budgetCost}, done ${one.actualQty} h ${one.actualCost}`;
    })
    .sort();

beforeEach(() => {
  // The store outlives a test, so it goes back to its initial state; otherwise the first load
  // would meet the project of the test before.
  projectStore.setState(projectStore.getInitialState());
  for (const question of [askToConfirm, askBeforeLoss]) vi.mocked(question).mockReset().mockResolvedValue(true);
});

// The second case exports after the prices are entered, so the project has also gone out once
// before the next issue comes in.
describe.each<[Format, string]>([
  ['xer', ''],
  ['xer', ', and exported since'],
  ['xml', ''],
])('prices and crews entered beside an %s file%s', (format, isExported) => {
  beforeEach(async () => {
    await load(format, issue(first));
    enterPrices();
    if (isExported) await runCommand(exportXerFile);
  });
  // The crew is on no issue of the contractor in this table, so these lines show that work added
  // here outlasts a file that does not know it.
  const own = ['Pour, Site crew: 200 h 10000, done 0 h 0', 'Cure, Site crew: 200 h 10000, done 0 h 0'];

  const half = { status: 'in-progress', percentComplete: 50, remainingDurationHours: 20 } as const;
  // Each row holds a title, the next issue and the expected costs. At 50 an hour, Dig with 120
  // hours and 40 done gives 6000 and 2000. In the last row Pour is half done, so the crew, of
  // which the file says nothing, gets 100 of its 200 hours as done for 5000, while Fitter keeps
  // the 0 hours that the file states.
  test.each<[string, Schedule, string[]]>([
    [
      'stay with the same file',
      issue(first),
      ['Dig, Mason: 100 h 5000, done 0 h 0', 'Pour, Fitter: 20 h 1000, done 0 h 0', ...own],
    ],
    [
      'hold for the hours of the next issue, and for new work in it',
      issue([work('Dig', 'Mason', 120, { actualQty: 40, remainingQty: 80 }), first[1], work('Cure', 'Fitter', 10)], {
        Dig: half,
      }),
      [
        'Dig, Mason: 120 h 6000, done 40 h 2000',
        'Pour, Fitter: 20 h 1000, done 0 h 0',
        'Cure, Fitter: 10 h 500, done 0 h 0',
        ...own,
      ],
    ],
    [
      'give way to prices of the contractor',
      issue(first, {}, 70),
      ['Dig, Mason: 100 h 7000, done 0 h 0', 'Pour, Fitter: 20 h 1400, done 0 h 0', ...own],
    ],
    [
      'do not bring back what the contractor has removed',
      issue([first[0]]),
      ['Dig, Mason: 100 h 5000, done 0 h 0', ...own],
    ],
    [
      'go along with the progress of the file',
      issue(first, { Pour: half }),
      [
        'Dig, Mason: 100 h 5000, done 0 h 0',
        'Pour, Fitter: 20 h 1000, done 0 h 0',
        'Pour, Site crew: 200 h 10000, done 100 h 5000',
        own[1],
      ],
    ],
  ])('%s', async (_, next, expected) => {
    // In the second round the project has already been updated with this very file, and neither
    // the costs nor the crew may change again.
    for (const _again of [1, 2]) {
      await load(format, next);
      expect(projectStore.getState().status).toContain('Updated');
      expect(costs()).toEqual(expected.toSorted());
    }
  });
});

test.each<Format>(['xer', 'xml'])(
  'a crew that has gone out in an %s file can be taken off its work there',
  async (format) => {
    await load(format, issue(first));
    enterPrices();
    await runCommand(exportXerFile);
    const isTakenOff = (one: Assignment) =>
      one.resourceId === 'rsrc-own' && one.activityId === activityOf(project(), 'Pour').id;
    // The file is the project as it stands less one assignment. The crew's work on Cure is still
    // in it, so its absence from Pour reads as a removal and not as a file that has never known
    // the crew.
    await load(format, { ...project(), assignments: project().assignments.filter((one) => !isTakenOff(one)) });
    expect(costs()).toEqual([
      'Cure, Site crew: 200 h 10000, done 0 h 0',
      'Dig, Mason: 100 h 5000, done 0 h 0',
      'Pour, Fitter: 20 h 1000, done 0 h 0',
    ]);
  },
);

test('an export tells by its figures whether a file comes from there', async () => {
  await load('xer', issue(first));
  enterPrices();
  const added = exampleProject({ Paint: {} }).activities;
  set((schedule) => ({ ...schedule, activities: [...schedule.activities, ...added] }));
  await runCommand(exportXerFile);
  // Kept for the second half of the test, as the next load changes the project in the store.
  const sent = project();
  const own = ['Cure, Site crew: 200 h 10000, done 0 h 0', 'Pour, Site crew: 200 h 10000, done 0 h 0'];
  const others = ['Dig, Mason: 100 h 5000, done 0 h 0', 'Pour, Fitter: 20 h 1000, done 0 h 0'];
  // The contractor has typed the same activity.
  await load('xer', issue(first, { Paint: {} }));
  expect(costs()).toEqual([...own, ...others].sort());
  projectStore.getState().setSchedule(sent);
  // Serves for resources and assignments alike: an assignment is judged by its `resourceId`, and a
  // resource, which has none, by its own id.
  const isOfOthers = (one: { id: string; resourceId?: string }) => (one.resourceId ?? one.id) !== 'rsrc-own';
  // Now the file carries the figures of the export itself, so the missing crew counts as deleted
  // and both of its lines go.
  await load('xer', {
    ...sent,
    resources: sent.resources.filter(isOfOthers),
    assignments: sent.assignments.filter(isOfOthers),
  });
  expect(costs()).toEqual(others);
});

test('a contractor who types the same durations and progress has not taken the export in, and deletes no price', async () => {
  const progress = { status: 'complete', percentComplete: 100 } as const;
  const done = { ...progress, originalDurationHours: 32, remainingDurationHours: 0 };
  await load('xer', issue(first));
  enterPrices();
  // Every activity gets the same durations and progress here that the contractor's file will state
  // below, so those figures agree without the file having come from the export.
  set((schedule) => ({ ...schedule, activities: schedule.activities.map((one) => ({ ...one, ...done })) }));
  await runCommand(exportXerFile);
  await load('xer', issue(first, { Dig: done, Pour: done, Cure: done }));
  // The three prices are those of Mason, Fitter and the crew. Neither the missing prices nor the
  // missing crew in the file may count as a deletion.
  expect(project().resources.map(({ pricePerUnit }) => pricePerUnit)).toEqual([50, 50, 50]);
});

test('a file without any price deletes none, whatever the last one had', async () => {
  await load('xer', issue(first));
  enterPrices();
  // This file is written from the project itself, so the last file before the final one has both
  // the prices and the crew.
  await load('xer', project());
  await load('xer', issue(first));
  // The crew was in the previous file and is missing from this one, so it goes. The price of 50
  // stays, because a file with no price at all says nothing about prices.
  expect(costs()).toEqual(['Dig, Mason: 100 h 5000, done 0 h 0', 'Pour, Fitter: 20 h 1000, done 0 h 0']);
});

test('a crew that is the only one with a price can be taken off some of its work in P6', async () => {
  await load('xer', issue(first));
  // `enterPrices` would not do here, as it gives everybody a price. Mason and Fitter stay at 0, so
  // the crew is the only one with money in the export.
  set((schedule) => {
    const crew = exampleResource('rsrc-own', { code: 'OWN', name: 'Site crew', pricePerUnit: 50 });
    const priced = { ...schedule, resources: [...schedule.resources, crew] };
    const added = ['Pour', 'Cure'].map((code) =>
      plannedAssignment(priced, activityOf(priced, code), { resource: crew }, 200),
    );
    // Nothing is recalculated here, so the 10000 expected for the crew is the cost that its
    // planned assignment already brings: 200 hours at 50.
    return { ...priced, assignments: [...schedule.assignments, ...added] };
  });
  await runCommand(exportXerFile);
  const pour = activityOf(project(), 'Pour').id;
  const isLeft = (one: Assignment) => one.resourceId !== 'rsrc-own' || one.activityId !== pour;
  await load('xer', { ...project(), assignments: project().assignments.filter(isLeft) });
  expect(costs().filter((text) => text.includes('Site crew'))).toEqual(['Cure, Site crew: 200 h 10000, done 0 h 0']);
});

test('a colleague takes people off the work of a plan that was begun here, and a crew that came since stays', async () => {
  // The plan is put in place directly and not loaded, so there is no earlier file to compare with.
  replaceProject(issue(first));
  enterPrices();
  // The file lacks both Fitter and the crew on Pour. Fitter was there when the plan began and is
  // taken off; the crew was added afterwards and stays.
  await load('xml', issue([first[0]]));
  expect(costs()).toEqual([
    'Cure, Site crew: 200 h 10000, done 0 h 0',
    'Dig, Mason: 100 h 5000, done 0 h 0',
    'Pour, Site crew: 200 h 10000, done 0 h 0',
  ]);
});

describe('beside a file of P6', () => {
  // Mason's assignment is found by its 100 hours, so a row that uses this helper needs exactly
  // that amount in its first file.
  const edited = (edit: (schedule: Schedule, mason: Assignment) => Schedule) =>
    set((schedule) => edit(schedule, schedule.assignments.find(({ budgetQty }) => budgetQty === 100)!));
  const instead = (schedule: Schedule, changed: Assignment) => ({
    ...schedule,
    assignments: schedule.assignments.map((one) => (one.id === changed.id ? changed : one)),
  });
  const half = { status: 'in-progress', percentComplete: 50, remainingDurationHours: 20 } as const;
  // Half of the 100 hours are done, which leaves 50 that can be handed over or priced anew.
  const begun = work('Dig', 'Mason', 100, { actualQty: 50, remainingQty: 50 });
  // Ten working days of 8 hours make the 80 hours, 40 in each week.
  const twoWeeks = { originalDurationHours: 80, start: at('2026-03-02 08:00'), finish: at('2026-03-13 17:00') };

  // A row gives the first file, the edit made here, the next file and the costs after it. Where 50
  // of 100 hours were paid with 2500 and the other 50 are to cost 3000, the rest runs at 60 an
  // hour. The 30 hours done since add 1800, which makes 4300 paid, while the budget stays at 5000.
  test.each<[string, Schedule, () => void, Schedule, string[]]>([
    [
      'a price of its own stays with an assignment',
      issue(first),
      () =>
        edited((schedule, mason) => {
          // The assignment is first switched to a price of its own and then given 80, so the 110
          // hours of the next issue cost 8800 although its resource has no price.
          const charged = withRateSource(schedule, mason, 'override');
          return instead(schedule, withPriceOverride(schedule, charged, 80));
        }),
      issue([work('Dig', 'Mason', 110), first[1]]),
      ['Dig, Mason: 110 h 8800, done 0 h 0', 'Pour, Fitter: 20 h 0, done 0 h 0'],
    ],
    [
      'hours that come later cost what their resource does here, also beside others of his',
      issue([work('Dig', 'Mason', 0), first[1]]),
      () =>
        set((schedule) => ({
          ...schedule,
          resources: schedule.resources.map((one) => ({ ...one, pricePerUnit: 50 })),
        })),
      issue([...first, { ...work('Pour', 'Fitter', 30), id: 'more' }]),
      ['Dig, Mason: 100 h 5000, done 0 h 0', 'Pour, Fitter: 20 h 0, done 0 h 0', 'Pour, Fitter: 30 h 1500, done 0 h 0'],
    ],
    [
      'a sum without units stays',
      issue([work('Dig', 'Mason', 0), first[1]]),
      () => set((schedule) => instead(schedule, { ...schedule.assignments[0], budgetCost: 900, remainingCost: 900 })),
      issue([work('Dig', 'Mason', 0), first[1]]),
      ['Dig, Mason: 0 h 900, done 0 h 0', 'Pour, Fitter: 20 h 0, done 0 h 0'],
    ],
    [
      'what was paid stays when the price of the rest has changed',
      issue([begun], { Dig: half }),
      () =>
        edited((schedule, mason) =>
          instead(schedule, { ...mason, budgetCost: 5000, actualCost: 2500, remainingCost: 3000 }),
        ),
      issue([work('Dig', 'Mason', 100, { actualQty: 80, remainingQty: 20 })], {
        Dig: { ...half, percentComplete: 80, remainingDurationHours: 8 },
      }),
      ['Dig, Mason: 100 h 5000, done 80 h 4300'],
    ],
    [
      'hours cost what the days do on which they were worked, where prices change over time',
      issue([work('Dig', 'Mason', 80)], { Dig: { ...twoWeeks, remainingDurationHours: 80 } }),
      () =>
        set((schedule) => {
          // The higher price starts with the second week: 40 hours at 50 and 40 at 60 make 4400.
          // The 40 hours done fall in the first week and cost 2000, not half of the total.
          const rates = [{ from: at('2026-03-09'), pricePerUnit: 60 }];
          const resources = schedule.resources.map((one) => ({ ...one, pricePerUnit: 50, rates }));
          return recalculateAssignmentCosts({ ...schedule, resources }).schedule;
        }),
      issue([work('Dig', 'Mason', 80, { actualQty: 40, remainingQty: 40 })], {
        Dig: { ...half, ...twoWeeks, remainingDurationHours: 40, actualStart: twoWeeks.start },
      }),
      ['Dig, Mason: 80 h 4400, done 40 h 2000'],
    ],
    [
      'whoever was taken off stays away, and his work with those who have come for it',
      issue([begun, first[1]], { Dig: half }),
      () =>
        edited((schedule, mason) => {
          const { id } = schedule.resources.find(({ name }) => name === 'Fitter')!;
          // Mason keeps the 50 hours that he has worked and Fitter takes over the 50 that remain.
          // The next file still has Mason with all 100, which must not bring him back to the rest.
          return withAssignments(schedule, handedOver(schedule, mason, id), mason);
        }),
      issue([begun, first[1]], { Dig: half }),
      ['Dig, Fitter: 50 h 0, done 0 h 0', 'Dig, Mason: 50 h 0, done 50 h 0', 'Pour, Fitter: 20 h 0, done 0 h 0'],
    ],
    [
      'a resource that was deleted stays so',
      issue(first),
      () => edited((schedule, mason) => deleteResource(schedule, mason.resourceId)),
      issue(first),
      ['Pour, Fitter: 20 h 0, done 0 h 0'],
    ],
    [
      'a crew goes with its activity, and works on where the file lacks its resource',
      issue(first),
      () =>
        edited((schedule, mason) => {
          // Both copies need ids of their own, as the spread would otherwise give them the id of
          // Mason's work on Dig.
          const added = ['Pour', 'Cure'].map((code) => ({
            ...mason,
            id: `asg-${code}`,
            activityId: activityOf(schedule, code).id,
          }));
          // The next file has no Pour, no assignments and no resources. The copy on Pour goes with
          // its activity and the work on Dig goes with the file, so only the copy on Cure is left.
          return { ...schedule, assignments: [...schedule.assignments, ...added] };
        }),
      { ...issue([]), activities: issue([]).activities.filter(({ code }) => code !== 'Pour'), resources: [] },
      ['Cure, Mason: 100 h 0, done 0 h 0'],
    ],
  ])('%s', async (_, before, edit, next, expected) => {
    await load('xer', before);
    edit();
    for (const _again of [1, 2]) {
      await load('xer', next);
      expect(projectStore.getState().status).toContain('Updated');
      // `costs` sorts its lines and the expected ones are compared as written, so a new row in
      // this table has to list them in sorted order.
      expect(costs()).toEqual(expected);
    }
  });
});
