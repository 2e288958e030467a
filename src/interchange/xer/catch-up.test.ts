/*
 * Checks that a schedule stored by an earlier reader opens as if its tables were read today, while
 * edits made in between survive. Each test reads tables, turns the result back into what was
 * stored then, and opens it with openStoredSchedule. What is caught up depends on the marks
 * missing from the ERMHDR row: the shared tables have none of them, and later tests take out a
 * single one. Several tests also export the opened schedule, to show that only real edits reach
 * the file.
 */
import { expect, test } from 'vitest';
import { resultOf } from '../../basics/steps';
import { withMaxUnits } from '../../core/edits/dated-rates';
import type { Activity } from '../../core/schedule/activity';
import { at } from '../../core/schedule/example-project.fixture';
import { fieldToday } from '../../core/schedule/field-names';
import type { Resource } from '../../core/schedule/resources';
import type { CodeType, Schedule } from '../../core/schedule/schedule';
import { openStoredSchedule } from '../stored-schedule';
import { exampleTables, rows, xerText } from './example-file.fixture';
import { readXerSchedule, readXerText } from './read-schedule';
import { decodeXerBytes, headerRow, parseXerTables, withTypedQuotes } from './tables';
import { exportXer } from './write-schedule';

/**
 * Several names here are not unique: two code types are called Owner, two codes of Area have the
 * short name 1, and so do two accounts. The cases below depend on telling these apart by their
 * ids.
 */
const tables = {
  ERMHDR: [{ currency: 'EUR' }],
  PROJECT: rows('proj_id|proj_short_name', '1|PLANT'),
  TASK: rows(
    'task_id|proj_id|task_code|task_name|status_code|complete_pct_type|phys_complete_pct|target_drtn_hr_cnt|remain_drtn_hr_cnt',
    '10|1|A10|Lay 12"" main|TK_Active|CP_Drtn|0|40|10',
    '11|1|A11|Backfill|TK_Active|CP_Drtn|0|40|40',
  ),
  ACTVTYPE: rows(
    'actv_code_type_id|actv_code_type|actv_code_type_scope|proj_id',
    '1|Area|AS_Global|',
    '2|Owner|AS_Global|',
    '3|Owner|AS_Project|1',
  ),
  ACTVCODE: rows(
    'actv_code_id|parent_actv_code_id|actv_code_type_id|short_name|actv_code_name|color',
    '20||1|N|North|008000',
    '21|20|1|1|Pump house|',
    '22||1|S|South|',
    '23|22|1|1|Tanks|',
    '24||2|X|Railway|',
    '25||3|Y|Works|',
  ),
  TASKACTV: rows('task_id|actv_code_id|actv_code_type_id|proj_id', '10|21|1|1', '10|24|2|1', '10|25|3|1', '11|23|1|1'),
  UDFTYPE: rows('udf_type_id|table_name|udf_type_label|logical_data_type', '30|TASK|Permit|FT_STATICTYPE'),
  UDFVALUE: rows('udf_type_id|fk_id|udf_text', '30|10|UDF_G2'),
  ACCOUNT: rows('acct_id|parent_acct_id|acct_short_name|acct_name', '40||M|', '41|40|1|', '42||E|', '43|42|1|'),
  PROJCOST: rows('cost_item_id|proj_id|task_id|cost_name|acct_id|target_cost', '50|1|10|Permit|41|500'),
};

const northAndSouth = [
  { value: 'N', description: 'North' },
  { value: 'S', description: 'South' },
];

/** What the first reader made of these tables. */
function storedOnce() {
  // Reading starts from tables with typed quotes, but the result is stored with the raw ones,
  // where the name still has its quote doubled.
  const { sourceXer, ...now } = readXerSchedule(resultOf(withTypedQuotes(tables)));
  // Without pctType, the stored percentage counts as the physical one, which is 0 in both rows.
  // Being equal to it, it is taken as unedited.
  const [main, fill] = now.activities.map(({ pctType, ...activity }) => ({ ...activity, percentComplete: 0 }));
  const [area, ...owners] = now.codeTypes!;
  const [expense] = now.registers!.expenses!;
  // The copy lets each test change its schedule in place without touching the shared tables. Both
  // activities have the code 1 here, though one means N.1 and the other S.1, and of the two Owner
  // codes only Y is left. The colour is 008000 taken as a decimal number: 8000 is 1f40 in
  // hexadecimal.
  return structuredClone({
    ...now,
    sourceXer: tables,
    activities: [
      { ...main, name: 'Lay 12"" main', codes: { Area: '1', Owner: 'Y' }, userFields: { Permit: 'UDF_G2' } },
      { ...fill, codes: { Area: '1' } },
    ],
    codeTypes: [
      {
        ...area,
        values: area.values.map((code) => ({
          ...code,
          value: code.value.slice(-1),
          ...(code.color && { color: '#001f40' }),
        })),
      },
      ...owners.map((type) => ({ ...type, name: 'Owner' })),
    ],
    registers: { expenses: [{ id: expense.id, activityId: '10', values: { ...expense.values, 'Cost Account': '1' } }] },
  });
}

test('a project that was stored when less of its file was understood opens as if it were read today', () => {
  expect(openStoredSchedule(storedOnce())).toEqual(readXerSchedule(resultOf(withTypedQuotes(tables))));
});

test('what was edited since stays, and is all that goes back into the file', () => {
  const stored = storedOnce();
  // 60 differs from the physical 0 in the file, so it counts as typed: it is kept, and the type
  // becomes physical.
  stored.activities[1].percentComplete = 60;
  stored.activities[1].codes = { Area: 'S' };
  stored.activities[0].codes = { Area: '1', Owner: '' };
  // Of the two accounts "1", this one was renamed. Its expenses did not follow then.
  stored.costAccounts![1].code = '9';
  const opened = openStoredSchedule(stored);
  // The first activity was left alone and gets its percentage from the durations: 10 of 40 hours
  // remain, which makes 75. It also gains the global owner X, which the earlier reader had lost.
  expect(opened.activities).toMatchObject([
    { percentComplete: 75, codes: { Area: 'N.1', 'Owner (global)': 'X' } },
    { percentComplete: 60, pctType: 'physical', codes: { Area: 'S' } },
  ]);
  const written = parseXerTables(decodeXerBytes(exportXer(opened).bytes));
  // Only two things differ from the file: the row of code 25 is gone because that owner was
  // emptied, and activity 11 now has code 22 instead of 23.
  expect(written.TASKACTV).toEqual(
    rows('task_id|actv_code_id|actv_code_type_id|proj_id', '10|21|1|1', '10|24|2|1', '11|22|1|1'),
  );
  // The expense still says 1, which by now is the code of account 43 alone. Its id in the file
  // leads to account 41, so it must stay there.
  expect(written.PROJCOST).toMatchObject(tables.PROJCOST);
  expect(written.ACCOUNT.map((row) => row.acct_short_name)).toEqual(['M', '9', 'E', '1']);
});

test('codes of one name, which became one with the first edit of any, are told apart again', () => {
  const stored = storedOnce();
  // The value "1" was renamed, and so was the type of the owners.
  Object.assign(stored, {
    codeTypes: [
      { ...stored.codeTypes![0], values: [{ value: 'P', description: 'Pump house' }, ...northAndSouth] },
      { name: 'Client', scope: 'global', values: [{ value: 'X' }, { value: 'Y' }] },
    ],
    activities: stored.activities.map((one) => ({
      ...one,
      codes: { Area: 'P', ...('Owner' in one.codes && { Client: 'Y' }) },
    })),
  });
  const opened = openStoredSchedule(stored);
  // The renamed value P belongs to Pump house only, so the second activity goes back to S.1.
  // Client is the project's type, and the global one appears again under its own name.
  expect(opened.activities.map(({ codes }) => codes)).toEqual([
    { Area: 'P', Client: 'Y', 'Owner (global)': 'X' },
    { Area: 'S.1' },
  ]);
  const written = parseXerTables(decodeXerBytes(exportXer(opened).bytes));
  // Every assignment keeps its ids; the renames show up only in the rows of the code and the type
  // themselves.
  expect(written.TASKACTV).toEqual(tables.TASKACTV);
  expect(written.ACTVCODE.map((row) => row.short_name)).toEqual(['N', 'P', 'S', '1', 'X', 'Y']);
  expect(written.ACTVTYPE.map((row) => row.actv_code_type)).toEqual(['Area', 'Owner', 'Client']);
});

test('a code leaves alone what the activity has of another type with the same name', () => {
  const stored = storedOnce();
  // This replaces all codes of the activity, so Area counts as removed. X is a value of the global
  // type only, and therefore says nothing about the Y that the file has for the project's type.
  Object.assign(stored.activities[0], { codes: { Owner: 'X' } });
  expect(openStoredSchedule(stored).activities[0].codes).toEqual({ Owner: 'Y', 'Owner (global)': 'X' });
});

test('a name that several code types share goes to the one in use, and all that the project says of them goes along', () => {
  const read = readXerSchedule(resultOf(withTypedQuotes(tables)));
  // Only names is taken out of the header. The texts are then not read again, and the types are
  // just called anew.
  const { names, ...header } = read.sourceXer!.ERMHDR[0];
  const [area, ofAll, own] = read.codeTypes!;
  expect([ofAll.name, own.name]).toEqual(['Owner (global)', 'Owner']);
  const [main, fill] = read.activities;
  const field = { name: 'Weight', type: 'number' as const, formula: '[Owner] + [Owner (project)]' };
  /** As the last build kept it. */
  const stored = (type: Partial<CodeType>, codes: Record<string, string>): Schedule => ({
    ...read,
    sourceXer: { ...read.sourceXer, ERMHDR: [header] },
    codeTypes: [area, { ...ofAll, name: 'Owner' }, { ...own, ...type }],
    activities: [{ ...main, codes: { Area: 'N.1', ...codes } }, fill],
    levelingOptions: { priorities: [{ field: 'code:Owner' }, { field: 'code:Owner (project)', desc: true }] },
    udfDefs: [...read.udfDefs!, field],
  });
  const opened = openStoredSchedule(
    structuredClone(stored({ name: 'Owner (project)' }, { Owner: 'X', 'Owner (project)': 'Y' })),
  );
  // The old name of the global type is the new name of the project's type. References in
  // priorities and formulas have to change in one go, or both could end up at the same type.
  expect(opened).toEqual({
    ...read,
    levelingOptions: { priorities: [{ field: 'code:Owner (global)' }, { field: 'code:Owner', desc: true }] },
    udfDefs: [...read.udfDefs!, { ...field, formula: '[Owner (global)] + [Owner]' }],
  });

  const { codeTypes = [], ...others } = stored({ name: 'Owner (project)' }, {});
  // A type that somebody made already has the name which the global type gets today. The type from
  // the file takes it, and the made one moves on to a number.
  const withMade = openStoredSchedule({ ...others, codeTypes: [...codeTypes, { name: 'Owner (global)', values: [] }] });
  expect(withMade.codeTypes!.slice(1).map(({ name }) => name)).toEqual([
    'Owner (global)',
    'Owner',
    'Owner (global) (2)',
  ]);

  // A name given by the user stays. Just nameInFile is brought up to date, and a reference by the
  // earlier name still finds the type.
  const renamed = { name: 'Client', nameInFile: 'Owner (project)' };
  const withClient = openStoredSchedule(structuredClone(stored(renamed, { Owner: 'X', Client: 'Y' })));
  expect(withClient.codeTypes![2]).toMatchObject({ name: 'Client', nameInFile: 'Owner' });
  expect(fieldToday(withClient, 'code:Owner (project)')).toBe('code:Client');
  expect(withClient.activities[0].codes).toEqual({ Area: 'N.1', 'Owner (global)': 'X', Client: 'Y' });
  const written = parseXerTables(decodeXerBytes(exportXer(withClient).bytes));
  expect(written.TASKACTV).toEqual(tables.TASKACTV);
  expect(written.ACTVTYPE.map((row) => row.actv_code_type)).toEqual(['Area', 'Owner', 'Client']);
});

test('what scheduling goes by and works out was not read; it is that of the file, but for what was edited or scheduled since', () => {
  // In the first activity the restart dates are a week after the early ones; in the second they
  // are the same. This makes it visible which pair a stored activity has.
  const read = readXerSchedule({
    ERMHDR: [headerRow()],
    PROJECT: rows(
      'proj_id|priority_num|strgy_priority_num|critical_drtn_hr_cnt|critical_path_type',
      '1|10|500|16|CT_TotFloat',
    ),
    TASK: rows(
      'task_id|proj_id|duration_type|cstr_type2|early_start_date|early_end_date|restart_date|reend_date|late_start_date|total_float_hr_cnt|free_float_hr_cnt|driving_path_flag|phys_complete_pct',
      '1|1|DT_FixedDrtn|CS_ALAP|2026-03-02 08:00|2026-03-03 17:00|2026-03-09 08:00|2026-03-10 17:00|2026-03-04 08:00|16|8|Y|50',
      '2|1|DT_FixedRate||2026-03-02 08:00|2026-03-03 17:00|2026-03-02 08:00|2026-03-03 17:00|2026-03-04 08:00|40||N|',
    ),
  });
  const early = { start: at('2026-03-02 08:00'), finish: at('2026-03-03 17:00') };
  // Taking out runs leaves the other marks in place, so opening works through this step alone.
  const { runs, ...header } = read.sourceXer!.ERMHDR[0];
  /** As the last build kept it, with what was edited there. */
  const openedWith = (edits: Partial<Activity>, project: Partial<Schedule> = {}) =>
    openStoredSchedule({
      ...read,
      strategicPriority: 10,
      scheduleOptions: { floatType: 'finish', criticalFloatHours: 0 },
      ...project,
      sourceXer: { ...read.sourceXer, ERMHDR: [header] },
      activities: read.activities.map(
        ({
          durationType,
          secondaryConstraint,
          lateStart,
          freeFloatHours,
          longestPath,
          physicalPercent = 0,
          ...activity
        }) => ({
          ...activity,
          ...early,
          percentComplete: physicalPercent,
          critical: longestPath === true,
          ...edits,
        }),
      ),
    });
  // The stored priority of 10 and the critical float of 0 give way to what is read now, but
  // floatType was set to something that stays.
  expect(openedWith({})).toEqual({ ...read, scheduleOptions: { ...read.scheduleOptions, floatType: 'finish' } });

  const moved = { start: at('2026-03-03 08:00'), durationType: 'fixed-units' } as const;
  const edited = openedWith(moved, { strategicPriority: 800, scheduleOptions: { criticalBy: 'longest-path' } });
  expect(edited).toMatchObject({ strategicPriority: 800, scheduleOptions: { criticalBy: 'longest-path' } });
  // One moved date keeps the pair together: the finish stays at the stored 3 March and does not
  // jump to the file's 10 March. The late start, which was not stored, is still filled in.
  expect(edited.activities[0]).toMatchObject({ ...moved, finish: early.finish, lateStart: at('2026-03-04 08:00') });

  const scheduled = { longestPath: false, lateStart: early.start, totalFloatHours: 8 };
  // Results of a later scheduling run stay, together with the dates they belong to. The second
  // activity was stored as not critical, but its float of 8 hours is within the 16 of the file.
  // The duration type is no result of scheduling and comes from the file in any case.
  expect(openedWith(scheduled).activities).toMatchObject([
    { ...early, ...scheduled, critical: true, durationType: 'fixed-duration-units-time' },
    { ...early, ...scheduled, critical: true, durationType: 'fixed-units-time' },
  ]);
});

test('limits that were not read get those of the file, but for what was typed or removed since', () => {
  const file = {
    ...exampleTables,
    RSRC: rows('rsrc_id|level_flag', '1|', '2|N', '3|', '4|', '5|Y', '6|N'),
    RSRCRATE: rows(
      'rsrc_rate_id|rsrc_id|start_date|cost_per_qty|max_qty_per_hr',
      '1|1|2026-01-01 00:00|95|6',
      '2|1|2027-01-01 00:00|99|7',
      '3|2|2026-01-01 00:00|95|2.50',
      '4|3|2026-01-01 00:00|95|6',
      '5|4|2026-01-01 00:00|95|6',
      '6|4|2027-01-01 00:00|99|7',
      '7|4|2028-01-01 00:00|99|7',
      '8|5|2026-01-01 00:00|95|3',
      '9|6|2026-01-01 00:00|95|3',
    ),
  };
  const read = readXerText(xerText(file));
  const { limits, ...header } = read.sourceXer!.ERMHDR[0];
  // If the reader set no such mark, taking it out would change nothing and the test would prove
  // nothing.
  expect(limits).toBeDefined();
  const unlimited = read.resources.map(({ maxUnitsPerHour, notLeveled, rates, ...resource }) => ({
    ...resource,
    ...(rates && { rates: rates.map(({ from, pricePerUnit }) => ({ from, pricePerUnit })) }),
  }));
  const [one, two, three, four, five, six] = unlimited;
  const openedWith = (resources: Resource[]) =>
    openStoredSchedule(structuredClone({ ...read, resources, sourceXer: { ...read.sourceXer, ERMHDR: [header] } }));
  // Resource 5 has level_flag Y, the one case in which the earlier reader took the limit, so its
  // stored form has the 3 already.
  const limited = { ...five, maxUnitsPerHour: 3 };
  const untouched = openedWith([one, two, three, four, limited, six]);
  expect(untouched).toEqual(read);

  const [early, later, last] = four.rates!;
  const typed = { ...four, rates: [early, { ...later, maxUnitsPerHour: 9 }, last] };
  // Resource 5 comes without its limit here. As that limit had been read, its absence is an edit
  // and must not be undone.
  const edited = openedWith([one, two, { ...three, maxUnitsPerHour: 8 }, typed, five, { ...six, maxUnitsPerHour: 4 }]);
  const written = parseXerTables(decodeXerBytes(exportXer(edited).bytes));
  // For resource 4 the file fills in only the 6 before the typed 9, and the 9 then holds for the
  // last rate too, in place of the file's 7. The untouched 2.50 keeps its spelling.
  expect(written.RSRCRATE.map((row) => row.max_qty_per_hr)).toEqual(['6', '7', '2.50', '8', '6', '9', '9', '1', '4']);
  expect(written.RSRC.map((row) => row.level_flag)).toEqual(['', 'N', '', '', 'N', 'Y']);
  // Once they are read, one that is removed stays so.
  const removed = { ...edited, resources: edited.resources.map((resource) => withMaxUnits(resource, null)) };
  // The header was completed on the first opening, so the limits of the file are not filled in a
  // second time.
  expect(openStoredSchedule(structuredClone(removed)).resources).toEqual(removed.resources);
});
