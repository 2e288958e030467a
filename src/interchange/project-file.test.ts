/*
 * Checks that projects survive saving and opening, and that damaged or older data is mended or
 * refused. Opening has two stages, and the two groups of tests follow them. Parsing the file
 * checks its format and version and repairs the 4D records, but passes the schedule on as it
 * stands. Opening the stored schedule then checks its records, fills in what is missing and throws
 * where a record can't be used.
 */
import { describe, expect, test } from 'vitest';
import { standardCalendar } from '../core/calendar/calendar';
import { levelResources } from '../core/engine/leveling';
import { scheduleProject } from '../core/engine/schedule-project';
import { mergeProjects } from '../core/merged-projects/merge';
import { splitProjects } from '../core/merged-projects/split';
import { standardProfiles } from '../core/model/profiles';
import type { Point3 } from '../core/model/records';
import { emptyPresentation } from '../core/model/records';
import { splitAt, splitGrid } from '../core/model/segments';
import { at, exampleProject } from '../core/schedule/example-project.fixture';
import { leftOutOfXer } from './left-out';
import { parseProjectFile, serializeProjectFile } from './project-file';
import { buildSampleProject } from './samples/registry';
import { openStoredSchedule } from './stored-schedule';
import { exampleXer } from './xer/example-file.fixture';
import { readXerSchedule, readXerText } from './xer/read-schedule';
import { exportXer } from './xer/write-schedule';

/**
 * Text of a project file with the proper format mark and only the given fields. No version is set
 * unless a test gives one, and a file without a version is accepted.
 */
const file = (fields: object) => JSON.stringify({ format: 'vantrel-project', ...fields });

describe('a project file', () => {
  // The schedule is calculated from an XER example, so the round trip also covers calculated
  // values and the source tables it carries.
  test('gives back what was saved', () => {
    const parts = {
      modelIssue: {
        origin: [2300, 112.35, 0] as Point3,
        box: { min: [0, 0, 0] as Point3, max: [9, 3, 9] as Point3 },
        names: [{ id: 'tower.glb#0', name: 'Wall', number: 1 }],
        landmarks: [{ mark: '1 Wall of 2', min: [1, 2, 3] as Point3, max: [4, 5, 6] as Point3 }],
      },
      modelFileName: 'tower.ifc',
      schedule: scheduleProject(readXerText(exampleXer)).schedule,
      links: [{ elementId: 'e', activityId: '1000', profileId: 'install' }],
      rules: [],
      profiles: [standardProfiles[1]],
      segments: [],
      groups: [],
      paths: [],
      presentation: emptyPresentation,
    };
    const text = serializeProjectFile(parts);
    // The format, version and time of saving must come first in the text, ahead of the parts, with
    // an indent of two spaces.
    expect(text).toMatch(/^{\n {2}"format": "vantrel-project",\n {2}"version": 2,\n {2}"savedAt": "/);
    const opened = parseProjectFile(text);
    // A loose match, as the opened file also holds its format, version and time of saving.
    expect(opened).toMatchObject(parts);
    // Parsing doesn't check the schedule, so it has to be opened as a second step before it can be
    // compared.
    expect(openStoredSchedule(opened.schedule)).toEqual(parts.schedule);
  });

  test('takes defaults for what it lacks', () => {
    const standing = { origin: [0, 0, 0], box: { min: [0, 0, 0], max: [9, 3, 9] } };
    // An empty list of profiles counts as missing and brings back the standard ones, and a text in
    // place of the links gives an empty list.
    const opened = parseProjectFile(file({ profiles: [], links: 'none', modelIssue: standing }));
    expect(opened).toMatchObject({ version: 2, schedule: null, links: [], presentation: emptyPresentation });
    expect(opened.modelIssue).toEqual({ ...standing, names: [], landmarks: [] });
    expect(opened.profiles).toEqual(standardProfiles);
  });

  // Guards against mending too much: sound records must come through the same checks unchanged.
  test('keeps every sound 4D record as it is', () => {
    const { links, rules, profiles, paths } = buildSampleProject('gis');
    const segments = [...splitGrid('a', 2, 1, 3), ...splitAt('b', 'z', [0.3])];
    const groups = [{ id: 'g', name: 'Zone A', color: '#7c3aed', elementIds: ['a', 'b'] }];
    const parts = { links, rules, profiles, paths, segments, groups };
    expect(parseProjectFile(file(parts))).toMatchObject(parts);
  });

  // Each list mixes a record worth keeping with ones that are broken or repeated. A record without
  // its essential fields is dropped, while one with a bad detail keeps the rest and takes a
  // default for that detail.
  test('mends damaged 4D records, or leaves them out', () => {
    const link = { elementId: 'e', activityId: 'a', profileId: 'remove' };
    const part = { id: 's', parentId: 'e', axis: 'y', from: 0, to: 0.5 };
    const opened = parseProjectFile(
      file({
        modelFileName: { name: 'tower.ifc' },
        links: [link, null, [], { elementId: 5, activityId: 'a' }, { ...link, profileId: 'install' }],
        rules: [{ id: 'r', elementProperty: 'Tag', activityField: 'code', match: 'like' }, { id: 'q' }],
        profiles: [{ id: 'remove', before: null, active: { color: 'red', transparency: 7 } }, { id: 'remove' }, {}],
        segments: [{ ...part, box: { x: [0], y: [0, 0.5], z: 'all' } }, part, { ...part, id: 't', axis: 'w' }],
        groups: [{ id: 'g', name: 'Zone A', elementIds: ['e', 'e', 4] }, { id: 'h' }],
        paths: [{ id: 'p', activityId: 'a', elementIds: 'e', points: [[1, 0, 2], [1, 'x', 2], [1], null] }],
      }),
    );
    // Lists must match in length here, so a damaged record that slipped through would fail the
    // test. Of two links between the same element and activity the first wins, which leaves
    // "remove" and drops "install". The unknown match "like" becomes "equals", and the colour
    // "red" and transparency 7 fall back to null and 0. The group loses its repeated "e" and the
    // number 4, and the path keeps only the point made of three numbers.
    expect(opened).toMatchObject({
      modelFileName: null,
      links: [link],
      rules: [{ id: 'r', match: 'equals', caseSensitive: false, profileId: 'install' }],
      profiles: [{ ...standardProfiles[1], name: 'remove', active: { visible: true, color: null, transparency: 0 } }],
      groups: [{ id: 'g', elementIds: ['e'] }],
      paths: [{ id: 'p', name: 'Path', elementIds: [], points: [[1, 0, 2]], orient: false }],
    });
    // Compared exactly, to show that the x and z ranges are gone from the box and only y is left.
    // The second part repeats the id "s" and the third has no valid axis, so one part remains.
    expect(opened.segments).toEqual([{ ...part, name: 'Part', box: { y: [0, 0.5] } }]);
  });

  // The text "null" is valid JSON, so it gets past the parser and must be refused by the format
  // check with the same message. Version 3 is one above the 2 that can be read.
  test.each([
    ['{"format":"other"}', 'Not a Vantrel project file'],
    ['null', 'Not a Vantrel project file'],
    [file({ version: 3 }), 'Project file version 3 is newer than this app supports'],
  ])('%s is refused', (text, message) => {
    expect(() => parseProjectFile(text)).toThrow(message);
  });
});

describe('a stored schedule', () => {
  // The tables from the XER file stay with the schedule, so fields that an earlier build ignored
  // can still be read from them on opening.
  test('gets from its XER tables what was not yet read when it was saved, but only once', () => {
    const { ERMHDR, ...tables } = readXerText(exampleXer).sourceXer!;
    // Read before the extra columns are added below, so this schedule knows nothing of them, just
    // as if an earlier build had saved it.
    const early = readXerSchedule(tables);
    const { projectId: proj_id } = early;
    const sourceXer = {
      ...tables,
      PROJECT: tables.PROJECT.map((row) => ({ ...row, plan_end_date: '2026-06-01 17:00' })),
      SCHEDOPTIONS: [{ proj_id, sched_float_type: 'FT_SS' }],
      TASK: tables.TASK.map((row) => ({ ...row, expect_end_date: '2026-05-01 17:00' })),
    };
    // Takes the finish date out again, so that the schedule can be opened a second time without
    // it.
    const { mustFinishBy, ...opened } = openStoredSchedule({ ...early, sourceXer });
    expect([mustFinishBy, opened.activities[0].expectedFinish]).toEqual(
      ['2026-06-01 17:00', '2026-05-01 17:00'].map(at),
    );
    expect(opened.scheduleOptions).toEqual({ floatType: 'start' });
    // The tables still hold the date, yet it must not come back, or a value that was removed after
    // the first opening would return each time.
    expect(openStoredSchedule(opened).mustFinishBy).toBeUndefined();
  });

  test('may lack lists and dates, and loses what refers to nothing', () => {
    // A project code alone is enough for a schedule, while an empty record is refused further
    // below.
    expect(openStoredSchedule({ projectCode: 'X' })).toMatchObject({ projectCode: 'X', activities: [], calendars: [] });
    // Takes two fields away and leaves a WBS id that no WBS has. All three must come out as null.
    const [{ actualStart, constraint, ...activity }] = exampleProject({ A: { wbsId: 'gone' } }).activities;
    const [opened] = openStoredSchedule({ activities: [activity] }).activities;
    expect(opened).toMatchObject({ actualStart: null, constraint: null, wbsId: null });
    // One assignment belongs to the activity, the other to none. Only the first may remain, with
    // its missing cost set to 0.
    const [known, lost] = [activity.id, 'gone'].map((activityId) => ({ id: activityId, activityId, resourceId: '' }));
    const { assignments } = openStoredSchedule({ activities: [activity], assignments: [lost, known] });
    expect(assignments).toMatchObject([{ ...known, budgetCost: 0 }]);
  });

  // Null differs from a missing field, as a default in a destructuring doesn't apply to it. The
  // nulls are spread over activities, calendars, resources and code values.
  test('may have null for a list or a map that is not there', () => {
    const resource = { id: '1', code: 'R', name: 'R', maxUnitsPerHour: 1, roleIds: null, rates: null };
    const opened = openStoredSchedule({
      ...exampleProject({ A: {} }),
      activities: [{ ...exampleProject({ A: {} }).activities[0], status: 'in-progress', splits: null }],
      calendars: [{ ...standardCalendar(), workdays: null, exceptionNames: null }],
      resources: [resource],
      assignments: [{ id: '1', activityId: 'id-A', resourceId: '1', remainingQty: 8 }],
      codeTypes: [{ name: 'Area', values: [{ value: 'North', color: null }] }],
    });
    // Opening without an error is not enough, so the opened schedule also goes through levelling,
    // export and the list of what an export leaves out.
    for (const use of [levelResources, exportXer, leftOutOfXer]) expect(() => use(opened)).not.toThrow();
  });

  // The data date and the baseline's details are set on the merged schedule as a whole and must
  // end up with each project.
  test('of several open projects keeps what earlier builds had set for all of them', () => {
    const planned = { baselineStart: 1, baselineFinish: 2 };
    const schedules = [exampleProject({ A: planned, B: {} }), exampleProject({ C: planned })];
    const merged = mergeProjects(schedules.map((schedule) => ({ schedule })));
    // The default calendar of its project was named for work without one of its own.
    const named = { ...merged.activities[2], calendarId: 'std', onProjectCalendar: true };
    const baselineInfo = { name: 'Contract', dataDate: 5, assignedAt: '', matched: 2, missing: 1 };
    // Index 2 is C, the only activity of the second project, as A and B come first. The copy
    // leaves the merged list untouched for the comparison below.
    const activities = merged.activities.with(2, named);
    const opened = openStoredSchedule({ ...merged, activities, dataDate: 9, baselineInfo });
    expect(opened.activities).toEqual(merged.activities);
    expect(opened.baselineInfo).toBeUndefined();
    // The counts are made anew for each project. The first has A with baseline dates and B
    // without, so 1 matched and 1 missing; the second has only C, so 1 and 0. Together they give
    // the 2 and 1 from before.
    expect(splitProjects(opened).map(({ schedule }) => [schedule.dataDate, schedule.baselineInfo])).toEqual([
      [9, { ...baselineInfo, matched: 1, missing: 1 }],
      [9, { ...baselineInfo, matched: 1, missing: 0 }],
    ]);
  });

  // Bad filing details are dropped quietly instead of refusing the whole schedule. The number and
  // the blank go from the EPS path, and the code that isn't text goes from the project codes.
  test('is filed as far as that can be read', () => {
    const filing = { eps: [1, 'CIV', ' '], projectCodes: { Region: 'N', Phase: 2 }, strategicPriority: 'high' };
    const opened = openStoredSchedule({ projectCode: 'X', ...filing, reflectionOf: {} });
    expect(opened).toMatchObject({ eps: ['CIV'], projectCodes: { Region: 'N' } });
    for (const gone of ['strategicPriority', 'reflectionOf']) expect(opened).not.toHaveProperty(gone);
  });

  // Each case breaks one thing, and the expected text is only a part of the message. Entries are
  // counted from 1, so the same activity given twice is reported at entry 2. The amount 1e999 is
  // parsed from JSON and becomes Infinity, which shows that a number must also be finite. Lists
  // inside a merged project and inside the registers are checked as well.
  test.each([
    ['text', 'The file holds no schedule.'],
    [{}, 'The file holds no schedule.'],
    [{ activities: 5 }, 'activities is no list'],
    [{ activities: [{ ...exampleProject({ A: {} }).activities[0], start: '2026-03-09' }] }, 'no proper start'],
    [{ projectCode: 'X', relationships: [null] }, 'entry 1 of relationships has no proper record'],
    [{ activities: [{ ...exampleProject({ A: {} }).activities[0], constraint: {} }] }, 'no proper constraint'],
    [{ activities: [...exampleProject({ A: {} }).activities, ...exampleProject({ A: {} }).activities] }, 'entry 2'],
    [
      { projectCode: 'X', udfDefs: [{ name: 'Risk', indicatorRule: { field: 'Total Float' } }] },
      'no proper indicatorRule',
    ],
    [
      { projectCode: 'X', resources: [{ id: '1', code: 'R', name: 'R', pricePerUnit: '12' }] },
      'no proper pricePerUnit',
    ],
    [{ projectCode: 'X', budgetChanges: [JSON.parse('{ "amount": 1e999 }')] }, 'no proper amount'],
    [{ projectCode: 'X', resourceCodeTypes: [{ name: 'Trade' }] }, 'no proper values'],
    [{ projectCode: 'X', codeTypes: [{ name: 'Area', values: [{ value: 'N', color: 5 }] }] }, 'no proper values'],
    [{ projectCode: 'X', dataDate: 'soon' }, 'The schedule in the file is damaged.'],
    [{ projectCode: 'X', notebookTopics: ['Method', null] }, 'The schedule in the file is damaged.'],
    [{ projectCode: 'X', registers: 'none' }, 'The schedule in the file is damaged.'],
    [{ projectCode: 'X', resources: [{ id: '1', code: 'R', name: 'R', calendarId: [5] }] }, 'no proper calendarId'],
    [
      {
        projectCode: 'X',
        projects: [{ key: 'p1', code: 'A', rest: { projectCode: 'A', projectName: '', codeTypes: 5 } }],
      },
      'codeTypes is no list',
    ],
    [{ projectCode: 'X', registers: { risks: [{ id: '1' }] } }, 'entry 1 of risks has no proper values'],
    [{ projectCode: 'X', registers: { documents: [{ id: '1', values: {}, links: { wbs: '2' } }] } }, 'no proper links'],
    [
      { projectCode: 'X', registers: { risks: [{ id: '1', values: {}, responsePlan: [{}] }] } },
      'no proper responsePlan',
    ],
    [
      { projectCode: 'X', calendars: [{ ...standardCalendar(), week: [5] }] },
      'entry 1 of calendars has no proper week',
    ],
  ])('%j is refused', (stored, message) => {
    expect(() => openStoredSchedule(stored)).toThrow(message);
  });
});
