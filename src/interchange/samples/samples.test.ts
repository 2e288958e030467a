/*
 * Checks the samples as finished projects, built through the registry as a user would get them.
 * Tables of expected counts and dates cover whole samples, a round trip sends each one through the
 * scheduling engine and both export formats, and the last group traces single figures of the
 * hand-made ones. Most expected values follow from the sample data, so a change there usually has
 * to be repeated here.
 */
import { describe, expect, test } from 'vitest';
import { groupedBy } from '../../basics/grouping';
import { projectEvMetrics } from '../../core/cost/earned-value';
import { scheduleProject } from '../../core/engine/schedule-project';
import { at, linkTexts } from '../../core/schedule/example-project.fixture';
import type { Schedule } from '../../core/schedule/schedule';
import { readMspXml } from '../mspdi/read-schedule';
import { writeMspXml } from '../mspdi/write-schedule';
import { textIds } from '../xer/example-file.fixture';
import { openXerFile, readXerSchedule } from '../xer/read-schedule';
import { exportXer } from '../xer/write-schedule';
import { buildSampleProject, type SampleKey, sampleOrder, sampleRegistry } from './registry';
import { sampleCpm } from './sample-cpm';

const scheduleOf = (key: SampleKey) => buildSampleProject(key).schedule!;
const activity = ({ activities }: Schedule, code: string) => activities.find((one) => one.code === code)!;

// The three numbers are activities complete, in progress and not started, then come links between
// activities and boxes. For the road, 21 layers, 1 culvert, 3 underpass parts, 6 barriers and 12
// lighting columns make 43 boxes.
test.each([
  ['gis', [21, 11, 14], 62, 202],
  ['rc', [5, 4, 5], 14, 58],
  ['road', [15, 3, 14], 39, 43],
  ['solar', [8, 5, 17], 39, 175],
  ['hotel', [31, 4, 5], 54, 46],
  ['pipeline', [13, 8, 12], 38, 19],
] as const)('%s has its activities by status, its links, and a link for each box', (key, statuses, links, boxes) => {
  const project = buildSampleProject(key);
  const { activities, relationships } = project.schedule!;
  const byStatus = groupedBy(activities, ({ status }) => status);
  // A status that no activity has gives undefined here and not 0, so an expected 0 would not
  // match.
  expect((['complete', 'in-progress', 'not-started'] as const).map((one) => byStatus.get(one)?.length)).toEqual(
    statuses,
  );
  // The box count is expected twice, for the model and for the links: a box whose activity code
  // matches nothing would lower only the second.
  expect([relationships.length, sampleRegistry[key].model().length, project.links.length]).toEqual([
    links,
    boxes,
    boxes,
  ]);
  const profiles = project.profiles.map(({ id }) => id);
  // Profiles are chosen for each link by the sample, so a misspelt id would show up only here.
  for (const { profileId } of project.links) expect(profiles).toContain(profileId);
});

test.each(sampleOrder)('%s is scheduled and exported', (key) => {
  // Scheduled first, so that the exports are compared with dates from the engine and not with
  // those the sample came with.
  const { schedule } = scheduleProject(scheduleOf(key));
  // Sorted texts, because a reader may return the activities in another order.
  const dates = ({ activities }: Schedule) =>
    activities.map(({ name, start, finish }) => `${name} ${start} ${finish}`).sort();
  const { bytes, lostCharacters } = exportXer(schedule);
  const fromXer = readXerSchedule(openXerFile(bytes));
  const fromXml = readMspXml(writeMspXml(schedule));
  expect([lostCharacters, textIds(fromXer.sourceXer!)]).toEqual([0, []]);
  expect([dates(fromXer), linkTexts(fromXer)]).toEqual([dates(schedule), linkTexts(schedule)]);
  expect([fromXer.resources, fromXer.assignments]).toEqual([schedule.resources, schedule.assignments]);
  // From XML only the number of links is compared, while XER above must keep the links, resources
  // and assignments themselves.
  expect([dates(fromXml), fromXml.relationships.length]).toEqual([dates(schedule), schedule.relationships.length]);
});

// The finish of the road slips from a Wednesday to the Friday of the next week, 8 working days in
// a six-day week, which is the delay on its approvals.
test.each([
  ['road', 'RD-0000', '2026-06-01 07:00', '2026-06-01 07:00'],
  ['road', 'RD-0900', '2027-01-15 16:00', '2027-01-06 16:00'],
  ['solar', 'PV-0000', '2026-05-30 07:00', '2026-05-30 07:00'],
  ['solar', 'PV-0900', '2027-01-19 16:00', '2027-01-19 16:00'],
  ['hotel', 'HT-0900', '2027-01-28 17:00', '2027-01-15 17:00'],
] as const)('in %s, %s is on %s and was planned for %s', (key, code, finish, planned) => {
  expect(activity(scheduleOf(key), code)).toMatchObject({ finish: at(finish), baselineFinish: at(planned) });
});

test('a predecessor that is not there is named', () => {
  // The second argument leaves delays out; the predecessor is looked up either way.
  expect(() => sampleCpm([{ code: 'B', d: 1, preds: ['A'] }], false)).toThrow('Unknown predecessor A of B');
});

describe('the hand-made samples', () => {
  test('have the work and the costs that their progress implies', () => {
    const rc = scheduleOf('rc');
    const work = (code: string) => rc.assignments.filter(({ activityId }) => activityId === activity(rc, code).id);
    // Assignments come in the order of the loading table, so the empty object skips CARP. GANG has
    // 4 × 120 = 480 hours, × 1.12 = 537.6 used, × 55 = 29568. C40 costs 47 × 1.12 × 120 = 6316.8.
    expect(work('SW-110')).toMatchObject([
      { budgetQty: 480, actualQty: 537.6, actualCost: 29568 },
      {},
      { actualCost: 6316.8 },
    ]);
    expect(work('ST-210')[0]).toMatchObject({ budgetQty: 720, actualQty: 544.32, remainingQty: 233.28 });
    expect(activity(rc, 'ST-210').remainingDurationHours).toBe(36);
    expect(activity(scheduleOf('gis'), 'C-5000')).toMatchObject({
      remainingDurationHours: 288,
      codes: { Discipline: 'ELE', Area: 'GIS' },
      userFields: { Package: 'GIS OEM' },
    });
  });

  test('show the substation a little late and over budget, with its transformers on the critical path', () => {
    const gis = scheduleOf('gis');
    // Both indices are ratios to the plan: below 1, the first means late and the second over
    // budget.
    const { spi, cpi } = projectEvMetrics(gis, 'cost', gis.dataDate!);
    expect([spi?.toFixed(2), cpi?.toFixed(2)]).toEqual(['0.96', '0.99']);
    // Taken after a scheduling run, as the floats that a sample brings along need not be those of
    // the engine.
    expect(activity(scheduleProject(gis).schedule, 'P-3040').critical).toBe(true);
  });

  test('measure their boxes and move their cranes', () => {
    const [excavation, , column] = sampleRegistry.rc.model().map(({ element }) => element);
    expect([
      excavation.properties['BaseQuantities.GrossVolume'],
      column.properties['BaseQuantities.NetVolume'],
    ]).toEqual(['756', '0.71']);
    const { paths, links } = buildSampleProject('gis');
    expect(paths).toMatchObject([{ elementIds: ['gis-0200', 'gis-0201', 'gis-0202'] }]);
    // The link rule says 'install', so 'temporary' shows that the profile was replaced for the
    // crane.
    expect(links.at(-1)).toEqual({ elementId: 'gis-0202', activityId: paths[0].activityId, profileId: 'temporary' });
  });
});
