/*
 * Checks the reading and writing of XER exports from end to end: bytes are decoded to text, text
 * is split into tables of string rows, and one project of those tables becomes a schedule. Small
 * cases test single steps with handmade rows, larger ones use the shared example tables. A
 * schedule keeps the tables it came from, so another project can be read from them later. The
 * closing test sends thousands of damaged texts through opening, scheduling and outlining, and
 * some through export and reading again.
 */
import { describe, expect, test } from 'vitest';
import { resultOf } from '../../basics/steps';
import { CalendarError } from '../../core/calendar/work-clock';
import { LogicLoopError } from '../../core/engine/logic-loops';
import { scheduleProject } from '../../core/engine/schedule-project';
import { at } from '../../core/schedule/example-project.fixture';
import { buildOutlineRows } from '../../core/schedule/outline';
import { bridgeTables, exampleTables, exampleXer, rows, xerText } from './example-file.fixture';
import {
  listXerProjects,
  openXerFile,
  proposedXerProject,
  readXerSchedule,
  readXerText,
  XerError,
} from './read-schedule';
import { stripMemoHtml } from './rows';
import { decodeXerBytes, parseXerTables, withTypedQuotes } from './tables';
import { exportXer } from './write-schedule';
import { writeXerText } from './write-text';

describe('bytes', () => {
  // Bytes that form valid UTF-8 are read as such. With the mark EF BB BF the text stays UTF-8 even
  // when damaged, so the stray 0xFF becomes U+FFFD. Without the mark, the invalid sequence of the
  // third case falls back to Windows-1252, where 0x80 is the euro sign and the unassigned 0x81
  // passes through as U+0081.
  test.each([
    ['UTF-8', [0x42, 0xc3, 0xbc], 'Bü'],
    ['UTF-8 with its mark, even damaged', [0xef, 0xbb, 0xbf, 0x42, 0xff], 'B\ufffd'],
    ['Windows-1252', [0x80, 0x96, 0x42, 0xfc, 0x81], '€–Bü\u0081'],
  ])('%s', (_, bytes, text) => {
    expect(decodeXerBytes(Uint8Array.from(bytes))).toBe(text);
  });
});

describe('tables', () => {
  test('take rows as they come, whatever else the file holds', () => {
    // One text holds many irregularities: a row before the first table and a row after %E are both
    // lost, names lose their outer spaces, and a surplus third value is dropped while a missing
    // second one becomes ''. The second %T for A adds to the rows already there but brings its own
    // columns, so its row has only z. B stays as an empty list.
    const text =
      '%R\tlost\nERMHDR\t1\n\n%T\tA \n%F\tx \ty\n%R\t1\t2\t3\r\n%R\t4\n%T\tB\n%T\tA\n%F\tz\n%R\t5\n%E\n%R\t6';
    expect(parseXerTables(text)).toMatchObject({ A: [{ x: '1', y: '2' }, { x: '4', y: '' }, { z: '5' }], B: [] });
  });

  test('may have names that mean something to the language', () => {
    const { ERMHDR, ...tables } = parseXerTables('%T\t__proto__\n%F\t__proto__\tconstructor\n%R\ta\tb');
    // Compared as JSON text because an object literal with __proto__ would set the prototype
    // instead of a key. JSON.stringify lists own properties only, so a parser that assigned these
    // names carelessly would lose them here.
    expect(JSON.stringify(tables)).toBe('{"__proto__":[{"__proto__":"a","constructor":"b"}]}');
  });
});

test('quotation marks are as typed in tables, also in those that were stored with doubled ones, and doubled in a file', () => {
  // The texts cover a lone mark, runs of two and three, and marks inside markup. Doubling turns
  // 12" main into 12"" main and a run of three into six, so undoing it must halve each run and not
  // merely drop a mark.
  const texts = ['12" main', '"', '""', '"""', '<P align="left">6"</P>'];
  const PROJECT = texts.map((text, index) => ({ proj_id: String(index), proj_short_name: text }));
  const doubled = PROJECT.map((row) => ({ ...row, proj_short_name: row.proj_short_name.replaceAll('"', '""') }));
  const read = parseXerTables(xerText({ PROJECT }));
  expect(read.PROJECT).toEqual(PROJECT);
  // The header row is given as well, since the result is compared with all that was parsed, ERMHDR
  // included.
  expect(resultOf(withTypedQuotes({ ERMHDR: [{ currency: 'EUR' }], PROJECT: doubled }))).toEqual(read);
  const parts: string[] = [];
  // The writer hands its text out in parts through the callback. They are joined before the search
  // because a row need not lie within one part.
  resultOf(writeXerText(read, (part) => parts.push(part)));
  expect(parts.join('')).toContain(doubled.map((row) => `%R\t${row.proj_id}\t${row.proj_short_name}\r\n`).join(''));
});

test('memos become plain text', () => {
  // The empty paragraph leaves a blank line, while the breaks at the end leave nothing. The
  // escaped angle brackets must come out as text, so what they enclose may not be removed as if it
  // were a tag.
  const memo = '<HTML><P>Piles &amp; caps</P><p></p><DIV>&lt;24&nbsp;m&gt;</DIV><br/></HTML>';
  // A leading byte order mark that was misread as three characters, or replaced by a question
  // mark, is dropped before markup.
  for (const mark of ['', 'ï»¿', '?']) expect(stripMemoHtml(mark + memo)).toBe('Piles & caps\n\n<24 m>');
  // Here no tag follows the question mark, so it belongs to the text and stays, as does the bare
  // angle bracket.
  expect(stripMemoHtml('?<5')).toBe('?<5');
});

test.each([
  ['the first that was exported and has activities', ['Y', '', 'Y'], 2],
  ['else the first that has activities', ['Y', '', 'N'], 1],
])('of several projects %s is proposed', (_, exportFlags, place) => {
  // The ids are 0, 1 and 2, and the example tasks belong to projects 1 and 2 only. Project 0 is
  // therefore passed over although it is flagged. With Y on project 2 the answer is 2; with N
  // there, no flagged project has activities and the first with any, 1, is taken. The answer is a
  // position in PROJECT, not an id.
  const PROJECT = exportFlags.map((export_flag, index) => ({ proj_id: String(index), export_flag }));
  expect(proposedXerProject({ PROJECT, TASK: exampleTables.TASK })).toBe(place);
});

// biome-ignore format: a table
test.each([
  ['Y Y FT_FF rcal_Successor Y Y', { outOfSequence: 'progress-override', floatType: 'finish', lagCalendar: 'successor', ssLagFrom: 'early-start', useExpectedFinish: true }],
  ['N Y FT_SS rcal_24Hour N N', { outOfSequence: 'progress-override', floatType: 'start', lagCalendar: '24h', ssLagFrom: 'actual-start', useExpectedFinish: false }],
  ['N N FT_Min rcal_ProjDefault', { outOfSequence: 'actual-dates', floatType: 'smallest', lagCalendar: 'project' }],
  ['  FT_Other constructor', {}],
])('the scheduling options "%s" are read', (texts, options) => {
  const fields = ['retained_logic', 'progress_override', 'float_type', 'calendar_on_relationship_lag', 'lag_early_start_flag', 'use_expect_end_flag'];
  // Splitting at single spaces makes the two leading spaces of the last case two empty flags, and
  // shorter texts leave the remaining columns out altogether. The word constructor must count as
  // an unknown value, not find a member that every object inherits.
  const row = Object.fromEntries(texts.split(' ').map((text, place) => [`sched_${fields[place]}`, text]));
  // The row of project 2 comes first to show that options are picked by project, not by position.
  // When both flags are Y, progress override wins over retained logic.
  const SCHEDOPTIONS = [{ proj_id: '2', sched_retained_logic: 'Y' }, { proj_id: '1', ...row }];
  expect(readXerSchedule({ ...exampleTables, SCHEDOPTIONS }).scheduleOptions).toEqual(options);
});

test('the date to finish by and the dates of progress are read', () => {
  const dates = { expect_end_date: '2026-03-20 17:00', suspend_date: '2026-03-03', resume_date: '2026-03-05' };
  const PROJECT = [{ proj_id: '1', plan_end_date: '2026-04-01 00:00' }];
  // PROJECT and TASK alone are enough to read a schedule; the other tables may be absent.
  expect(readXerSchedule({ PROJECT, TASK: [{ ...exampleTables.TASK[0], ...dates }] })).toMatchObject({
    mustFinishBy: at('2026-04-01'),
    activities: [
      { expectedFinish: at('2026-03-20 17:00'), suspendDate: at('2026-03-03'), resumeDate: at('2026-03-05') },
    ],
  });
});

test.each([
  ['TK_NotStart', '', ['2026-04-01 08:00', '2026-04-02 17:00']],
  ['TK_Active', '2026-03-05 08:00', ['2026-03-05 08:00', '2026-03-10 17:00']],
])(
  'of work with the status %s, the dates are those that P6 shows once it has levelled',
  (status_code, begun, dates) => {
    const early = { early_start_date: '2026-03-09 08:00', early_end_date: '2026-03-10 17:00' };
    const levelled = { restart_date: '2026-04-01 08:00', reend_date: '2026-04-02 17:00' };
    // Both rows carry early and levelled dates. Work not begun takes the levelled pair, whereas
    // work in progress keeps its actual start and takes the early finish, so its levelled dates
    // have no effect.
    const TASK = [{ ...exampleTables.TASK[1], status_code, act_start_date: begun, ...early, ...levelled }];
    const [{ start, finish }] = readXerSchedule({ ...exampleTables, TASK }).activities;
    expect([start, finish]).toEqual(dates.map(at));
  },
);

test.each([
  ['a float of none or less', {}, 'N', ['late']],
  [
    'a float of up to 16 hours',
    { critical_drtn_hr_cnt: '16', critical_path_type: 'CT_TotFloat' },
    'N',
    ['late', 'next'],
  ],
  ['the longest path', { critical_drtn_hr_cnt: '16', critical_path_type: 'CT_DrivPath' }, 'N', ['next']],
  ['open ends', {}, 'Y', ['late', 'last']],
])('critical is what the project calls so, also before it is scheduled here: %s', (_, project, openEnds, critical) => {
  // The links form the chain done, late, next, last. Without settings the limit is 0 hours, which
  // only the float of -8 meets; with 16 the limit is inclusive, so next joins. Under the longest
  // path the hour limit is ignored and the flag decides. With open ends critical, last counts
  // despite its 40 hours because nothing follows it. Finished work and the level of effort are
  // left out in every case, even with the flag or a float of 0.
  const { activities } = readXerSchedule({
    PROJECT: [{ proj_id: '1', ...project }],
    SCHEDOPTIONS: [{ proj_id: '1', sched_open_critical_flag: openEnds }],
    TASK: rows(
      'task_id|proj_id|task_name|task_type|status_code|act_start_date|act_end_date|total_float_hr_cnt|driving_path_flag',
      '1|1|done|TT_Task|TK_Complete|2026-03-02 08:00|2026-03-03 17:00||Y',
      '2|1|late|TT_Task|TK_NotStart|||-8|N',
      '3|1|next|TT_Task|TK_NotStart|||16|Y',
      '4|1|last|TT_Task|TK_NotStart|||40|N',
      '5|1|all along|TT_LOE|TK_NotStart|||0|Y',
    ),
    TASKPRED: rows('task_pred_id|task_id|pred_task_id', '1|2|1', '2|3|2', '3|4|3'),
  });
  expect(activities.filter((one) => one.critical).map(({ name }) => name)).toEqual(critical);
  // The flag itself is kept as read, also for the finished activity and the level of effort that
  // are never critical here.
  expect(activities.map(({ longestPath }) => longestPath)).toEqual([true, false, true, false, true]);
});

describe('a schedule', () => {
  // Read once while the tests are collected and shared by all tests of this group, so none of them
  // may change it. If reading throws, the failure appears at collection and not in a single test.
  const schedule = readXerText(exampleXer);
  const activity = (code: string) => schedule.activities.find((a) => a.code === code);

  test('is one project of the file and keeps all of its tables', () => {
    expect(listXerProjects(schedule.sourceXer!)).toEqual([
      { id: '1', code: 'BRIDGE', name: 'River bridge' },
      { id: '2', code: 'ROAD', name: 'Access road' },
    ]);
    expect(schedule).toMatchObject({
      projectName: 'River bridge',
      dataDate: at('2026-03-09 08:00'),
      defaultCalendarId: '10',
      obsId: '5',
    });
    expect(schedule.activities.map((a) => a.code)).toEqual(['A1000', 'A1010', 'A1020']);
    // Four task rows against three activities: the tables still hold the task of the other
    // project, which is what lets the next line read project 2 from them.
    expect(schedule.sourceXer!.TASK).toHaveLength(4);
    expect(readXerSchedule(schedule.sourceXer!, { projectId: '2' }).projectName).toBe('Access road');
    const labels = buildOutlineRows(schedule, 'current').map((row) =>
      row.kind === 'wbs' ? row.label : row.activity.code,
    );
    // A1020 has no WBS element, so it is listed ahead of the whole tree.
    expect(labels).toEqual(['A1020', 'FND Foundations', 'A1010', 'PIL Piles of 24" pipe', 'A1000']);
  });

  test('has activities with all that belongs to them', () => {
    // Compared in full, so an unexpected property with a value fails too. The percentage follows
    // from the durations, as its type is duration: 24 of 40 hours remain, hence 40, and the
    // physical 10 is only carried along.
    expect(activity('A1000')).toEqual({
      id: '1000',
      code: 'A1000',
      name: 'Drive piles',
      wbsId: '102',
      type: 'task',
      levelingPriority: 2,
      status: 'in-progress',
      percentComplete: 40,
      pctType: 'duration',
      physicalPercent: 10,
      start: at('2026-03-02 08:00'),
      finish: at('2026-03-11 17:00'),
      baselineStart: at('2026-03-02 08:00'),
      baselineFinish: at('2026-03-06 17:00'),
      actualStart: at('2026-03-02 08:00'),
      actualFinish: null,
      lateStart: null,
      lateFinish: null,
      totalFloatHours: null,
      freeFloatHours: null,
      longestPath: false,
      durationType: 'fixed-units-time',
      originalDurationHours: 40,
      remainingDurationHours: 24,
      critical: false,
      calendarId: '10',
      codes: { Area: 'S' },
      constraint: null,
      userFields: { Permit: 'Green', 'Handed over': '2026-05-04' },
      steps: [
        { id: '80', name: 'Drive', weight: 3, pct: 100 },
        { id: '81', name: 'Cut heads', weight: 1, pct: 0 },
      ],
      notebook: { Scope: 'Piles & caps\n\n24" wide' },
    });
    expect(activity('A1010')).toMatchObject({
      constraint: { type: 'start-on-or-after', date: at('2026-03-16 08:00') },
    });
    // Checks that the key is absent, which toEqual and toMatchObject would not tell apart from a
    // key holding undefined in the same way.
    expect(activity('A1010')).not.toHaveProperty('levelingPriority');
  });

  test('fills both actual dates of a milestone and drops references to what is not there', () => {
    const date = at('2026-03-02 08:00');
    expect(activity('A1020')).toMatchObject({
      actualStart: date,
      actualFinish: date,
      percentComplete: 100,
      critical: false,
    });
    // References that lead nowhere become null instead of a dangling id. The code value 2.1 is a
    // path: the value 1 below its parent 2.
    expect(activity('A1020')).toMatchObject({ wbsId: null, calendarId: null, codes: { Trade: '2.1' } });
    expect(schedule.relationships.map(({ id, type, lagHours }) => [id, type, lagHours])).toEqual([
      ['1', 'FS', 8],
      ['2', 'SS', 0],
    ]);
    expect(schedule.calendars.map((calendar) => calendar.name)).toEqual(['Five days']);
    expect(readXerText(exampleXer, { projectId: '2' }).calendars[1].hoursPerDay).toBe(8);
  });

  test('has resources, roles, assignments, codes and expenses', () => {
    // The first of the five prices is also the price per unit, 60 here. The crew has two rates
    // with limits of 2 and 3 units per hour, and the resource itself shows 2.
    expect(schedule.resources).toMatchObject([
      {
        code: 'CREW',
        type: 'labor',
        unit: 'h',
        pricePerUnit: 60,
        prices: [60, 80, 0, 0, 0],
        maxUnitsPerHour: 2,
        calendarId: '10',
      },
      { code: 'CONC', type: 'material', unit: 'unit', pricePerUnit: 120, maxUnitsPerHour: 9 },
      { code: 'RIG', type: 'equipment', pricePerUnit: 300, shiftId: '7', roleIds: ['30'], notLeveled: true },
    ]);
    expect(schedule.resources[0].rates?.map((rate) => rate.maxUnitsPerHour)).toEqual([2, 3]);
    expect(schedule.roles).toMatchObject([{ code: 'FOR', responsibilities: 'Leads <one> crew' }]);
    // An assignment to a role alone has an empty resourceId, not null, and its price comes from
    // the override.
    expect(schedule.assignments).toMatchObject([
      { id: '40', resourceId: '20', budgetQty: 80, actualQty: 32, remainingQty: 48 },
      { id: '41', resourceId: '', roleId: '30', rateSource: 'override', priceOverride: 55 },
    ]);
    expect(schedule.codeTypes).toEqual([
      {
        name: 'Area',
        scope: 'global',
        values: [
          { value: 'N', description: 'North' },
          { value: 'S', description: 'South', color: '#0000ff' },
        ],
      },
      {
        name: 'Phase',
        scope: 'project',
        values: [
          { value: 'P1', description: 'First phase' },
          { value: 'P2', description: 'Second phase' },
        ],
      },
      {
        name: 'Trade',
        scope: 'global',
        values: [
          { value: '1', description: 'Mechanical' },
          { value: '2', description: 'Electrical' },
          { value: '1.1', description: 'Pumps' },
          { value: '2.1', description: 'Cables', color: '#ff8000' },
        ],
      },
    ]);
    // Register values are text under their column titles, so 1250.50 keeps its final zero.
    expect(schedule.registers?.expenses).toMatchObject([
      {
        values: { Category: 'Permits', 'Budgeted Cost': '1250.50', 'Actual Cost': '0', 'Cost Account': '1.1' },
        costAccountId: '16',
      },
    ]);
    expect(schedule.notebookTopics).toEqual(['Scope']);
  });
});

test('indicators have the codes that P6 writes, or those of older files', () => {
  const codes = 'UDF_G0 UDF_G1 UDF_G2 UDF_G3 UDF_G4 UDF_R UDF_Y UDF_G UDF_B'.split(' ');
  const TASK = codes.map((code) => ({ task_id: code, proj_id: '1' }));
  // Each code is both the task's id and its indicator value, so every activity shows how one code
  // is read. UDF_G0 means no indicator and yields undefined. The digit decides in the newer form,
  // so UDF_G1 is Red, while UDF_G without a digit is Green.
  const UDFVALUE = codes.map((code) => ({ udf_type_id: '60', fk_id: code, udf_text: code }));
  const { activities } = readXerSchedule({ ...exampleTables, TASK, UDFVALUE });
  const colors = ['Red', 'Yellow', 'Green', 'Blue'];
  expect(activities.map(({ userFields }) => userFields?.Permit)).toEqual([undefined, ...colors, ...colors]);
});

test('a file without a project or without its end is refused', () => {
  expect(() => readXerText('JFIF')).toThrow('No PROJECT table found. Is this a P6 XER export?');
  expect(() => readXerText(exampleXer, { projectId: '7' })).toThrow('Project 7 not found in XER');
  // Nine characters are cut from the end, and opening the bytes must notice this instead of
  // returning a shortened set of tables.
  expect(() => openXerFile(new TextEncoder().encode(exampleXer.slice(0, -9)))).toThrow('ends too early');
});

test('a damaged file gives a schedule that can be scheduled and exported, or a sentence', () => {
  let state = 1;
  const random = (below: number) => {
    // A multiplicative generator with a fixed seed makes each run damage the same places, so a
    // failing round can be repeated. The product stays below 2^53 and is therefore exact. An
    // added, removed or reordered call changes all the damage that follows.
    state = (state * 48271) % 2147483647;
    return state % below;
  };
  const lines = xerText(bridgeTables).split('\r\n');
  const expected = [XerError, LogicLoopError, CalendarError];
  let scheduled = 0;
  for (let round = 0; round < 4000; round++) {
    const damaged = [...lines];
    // Counts down to 0 inclusive, so a round gets one to four hits, and later ones may strike
    // lines already damaged.
    for (let hit = random(4); hit >= 0; hit--) {
      // This name hides the imported date helper inside the loop only; the scheduling call further
      // down uses the import again.
      const at = random(damaged.length);
      const line = damaged[at];
      const position = random(line.length + 1);
      // The kinds are: remove a line, repeat it, cut it short, overwrite one character, or redraw
      // about one digit in nine. The overwriting character can be a tab or a line break, which
      // shifts columns or splits a row, and at the end of a line it is appended.
      const kind = random(5);
      if (kind === 0) damaged.splice(at, 1);
      else if (kind === 1) damaged.splice(at, 0, line);
      else if (kind === 2) damaged[at] = line.slice(0, position);
      else if (kind === 3)
        damaged[at] = line.slice(0, position) + String.fromCharCode(random(256)) + line.slice(position + 1);
      else damaged[at] = line.replace(/\d/g, (digit) => (random(9) === 0 ? String(random(10)) : digit));
    }
    try {
      const schedule = readXerSchedule(openXerFile(new TextEncoder().encode(damaged.join('\r\n'))));
      const result = scheduleProject(schedule, at('2026-03-09')).schedule;
      buildOutlineRows(schedule, 'baseline');
      // Every eighth round, up to 500 in all, is also exported and read back, and must keep its
      // number of activities. The result is passed as the options, where other calls give the
      // projectId.
      if (round % 8 === 0)
        expect(readXerSchedule(openXerFile(exportXer(result).bytes), result).activities).toHaveLength(
          result.activities.length,
        );
      // Reached only when every step above succeeded.
      scheduled++;
    } catch (error) {
      // Only the three error classes with a message for the user are accepted. A failed
      // expectation inside the try is none of them, so it is rethrown along with the damaged text
      // and the original error as its cause.
      const isExpected = expected.some((kind) => error instanceof kind);
      if (!isExpected) throw new Error(`Round ${round}: ${damaged.join('\n')}`, { cause: error });
    }
  }
  // Without this floor, a reader that refused everything would pass. More than 3000 of the 4000
  // rounds have to get through.
  expect(scheduled).toBeGreaterThan(3000);
}, 240_000);
