/*
 * Checks what becomes of a schedule when it is exported to an XER file: an edit must reach the
 * rows it concerns and leave the others as they were, and a project without a source file must be
 * written whole. Cases typically build text from example tables, read it, change the schedule,
 * export it and open the bytes again. The resulting tables are compared with an unedited export,
 * or read back into a schedule. The example tables are shared, so cases spread them into altered
 * copies, and a case that edits in place does so on a schedule of its own.
 */
import { describe, expect, test } from 'vitest';
import { standardCalendar } from '../../core/calendar/calendar';
import { unreadableExpenses } from '../../core/cost/expenses';
import { copyActivitySet, deleteActivities, pasteActivitySet } from '../../core/edits/activity-sets';
import { setBaseline } from '../../core/edits/baselines';
import { patchActivity } from '../../core/edits/change-activities';
import {
  type CodeTypeEdit,
  changeCodeValue,
  deleteCodeType,
  renameCodeType,
  withCodeTypeEdit,
  withProjectCodeEdit,
  withResourceCodeEdit,
} from '../../core/edits/code-type-edits';
import { deleteCostAccount, recodeCostAccount } from '../../core/edits/cost-accounts';
import { deleteCurve } from '../../core/edits/curves';
import { withMaxUnits } from '../../core/edits/dated-rates';
import { mergeObs } from '../../core/edits/obs';
import { deleteResource } from '../../core/edits/resources';
import { mergeRole } from '../../core/edits/roles';
import { withSettledProgress } from '../../core/edits/settled-progress';
import { deleteShift } from '../../core/edits/shifts';
import { deleteWbsElement } from '../../core/edits/wbs';
import { scheduleProject } from '../../core/engine/schedule-project';
import { mergeProjects } from '../../core/merged-projects/merge';
import { makeActivity } from '../../core/schedule/activity';
import { at, exampleProject, exampleResource, linkTexts } from '../../core/schedule/example-project.fixture';
import { wbsPaths } from '../../core/schedule/lookups';
import type { CodeType, RegisterRow, Schedule, WbsNode, XerRow, XerTables } from '../../core/schedule/schedule';
import { bridgeTables, exampleTables, exampleXer, rows, textIds, xerText } from './example-file.fixture';
import { openXerFile, readXerSchedule, readXerText } from './read-schedule';
import { decodeXerBytes, parseXerTables } from './tables';
import { expensesOfActivities } from './write-costs';
import { exportXer } from './write-schedule';

/**
 * Goes by way of the finished bytes and not of tables in memory, so that encoding, line format and
 * parsing are part of what each comparison covers.
 */
const exported = (schedule: Schedule) => openXerFile(exportXer(schedule).bytes);

/** The fields that tell the rows of a table apart, where that is not its first. */
const keyFields: Record<string, string[]> = {
  TASKACTV: ['task_id', 'actv_code_type_id'],
  UDFVALUE: ['fk_id', 'udf_type_id'],
  TASKMEMO: ['task_id', 'memo_type_id'],
  RSRCROLE: ['rsrc_id', 'role_id'],
};

/** All that sets two files apart: "TABLE key field=text" for a change, "+" and "-" before rows that came and went. */
function differences(before: XerTables, after: XerTables): string[] {
  // Tables are visited in the order of the first file, then those that only the second has. Within
  // a table, changed and new rows come in the order of the second file and removed rows follow.
  // Lists of expected differences have to be written in this same order, as they are compared as
  // arrays.
  return [...new Set([...Object.keys(before), ...Object.keys(after)])].flatMap((table) => {
    const keyed = (rows: XerRow[] = []) => {
      // Without an entry in keyFields the first column of the table's first row is the key. A
      // missing or empty table has no first row, which gives no fields and an empty map, so tables
      // that come or go need no special case.
      const fields = keyFields[table] ?? Object.keys(rows[0] ?? {}).slice(0, 1);
      const map = new Map(rows.map((row) => [`${table} ${fields.map((field) => row[field]).join('/')}`, row]));
      // Two rows with one key would overwrite each other in the map and hide a difference. Should
      // this fail for a table, it needs more columns in keyFields, as UDFVALUE does: its rows are
      // told apart by owner and type together, such as "1001/62".
      expect(map.size, `rows of ${table} that are told apart`).toBe(rows.length);
      return map;
    };
    const old = keyed(before[table]);
    const now = keyed(after[table]);
    const changed = [...now].flatMap(([key, row]) => {
      const was = old.get(key);
      if (!was) return `+${key}`;
      // Fields of both rows are looked at, and a missing one counts as empty. A column that the
      // export adds without any text in it is therefore no difference.
      const fields = Object.keys({ ...was, ...row }).filter((field) => (was[field] ?? '') !== (row[field] ?? ''));
      // The empty list makes flatMap drop a row without changes, so that only rows that differ
      // leave a text.
      return fields.length > 0 ? `${key} ${fields.map((field) => `${field}=${row[field]}`).join(' ')}` : [];
    });
    return [...changed, ...[...old.keys()].filter((key) => !now.has(key)).map((key) => `-${key}`)];
  });
}

test('a file that is written back unedited stays as it was, but for dates that it lacked', () => {
  const schedule = readXerText(exampleXer);
  // The copy is taken before the export, so that the last check can show that exporting leaves the
  // schedule as it was, with the source tables that it carries.
  const source = structuredClone(schedule);
  // All three rows belong to activity 1001: its own and those of its assignments 41 and 42. The
  // dates of its remaining work are passed on to both assignments, which is why the same start and
  // finish appear three times.
  expect(differences(parseXerTables(exampleXer), exported(schedule))).toEqual([
    'TASK 1001 restart_date=2026-03-12 08:00 reend_date=2026-03-18 17:00 early_start_date=2026-03-12 08:00 early_end_date=2026-03-18 17:00 driving_path_flag=N',
    'TASKRSRC 41 restart_date=2026-03-12 08:00 reend_date=2026-03-18 17:00',
    'TASKRSRC 42 restart_date=2026-03-12 08:00 reend_date=2026-03-18 17:00',
  ]);
  expect(schedule).toEqual(source);
});

test('a file with decimal commas is read like one with points, and gets commas in what is written into it', () => {
  // Swaps the point in cells that are a number from tab to tab or line end, with or without a
  // minus: "1250.50" becomes "1250,50". The second lookbehind spares the version number in the
  // first line, which is no amount. Points within longer texts stay, as a letter or space breaks
  // the pattern.
  const withCommas = (text: string) => text.replace(/(?<=\t-?\d+)(?<!^ERMHDR\t\d+)\.(?=\d+[\t\r])/g, ',');
  // Decodes the bytes without parsing them, so that the decimal marks themselves can be compared.
  const textOf = (schedule: Schedule) => decodeXerBytes(exportXer(schedule).bytes);
  const usual = readXerText(exampleXer);
  const schedule = readXerText(withCommas(exampleXer));
  // The source tables are blanked on both sides, so that the comparison is about what was
  // understood from the file and not about the rows kept with it.
  expect({ ...schedule, sourceXer: null }).toEqual({ ...usual, sourceXer: null });
  expect(textOf(schedule)).toBe(withCommas(textOf(usual)));

  const [first, ...others] = schedule.wbs;
  // Two values that look alike but are of different kinds: the code is a text and must keep its
  // point, while the budget is a number and must come out as 99,5. The mark has to be chosen by
  // field, not by the look of the value.
  const edited = { ...schedule, wbs: [{ ...first, code: '1.5', originalBudget: 99.5 }, ...others] };
  expect(textOf(edited)).toMatch(/\t1\.5\tFoundations\t.*\t99,5\r/);
});

describe('an edit changes only what it is about', () => {
  // Edits are compared with an export of the unedited schedule and not with the example text. What
  // an export fills in anyway, such as the dates of activity 1001, thus stays out of the lists of
  // changes below.
  const unedited = exported(readXerText(exampleXer));
  const time = at('2026-06-01');
  /** The price of a resource in place of that which went with a shift. */
  const ownPrice =
    'RSRCRATE 4 start_date=2000-01-01 00:00 cost_per_qty2=0 max_qty_per_hr=1 shift_period_id= cost_per_qty3=0 cost_per_qty4=0 cost_per_qty5=0';
  // Figures for the assignment that takes the place of 41 in one of the cases. It comes with the
  // id 43, which a row of another project has, so that it is expected as 44 and that other row
  // must not be touched.
  const noCost = { actualQty: 0, remainingQty: 8, budgetCost: 0, actualCost: 0, remainingCost: 0 };

  // Finds a code type by name, which must exist, and copies the edited schedule over the given
  // one. The edits in the table work on their argument in place and their results are ignored;
  // functions that return a new schedule therefore need this copying, or the edit would be lost.
  const editCodes = (s: Schedule, name: string, edit: (type: CodeType) => CodeTypeEdit) =>
    Object.assign(s, withCodeTypeEdit(s, s.codeTypes!, edit(s.codeTypes!.find((type) => type.name === name)!)));

  // biome-ignore format: a table
  const edits: [name: string, edit: (s: Schedule) => unknown, changes: string[]][] = [
    ['project', (s) => Object.assign(s, { projectName: 'New', dataDate: time, obsId: '6' }),
      ['PROJECT 1 last_recalc_date=2026-06-01 00:00', 'PROJWBS 100 wbs_name=New obs_id=6']],
    ['activity', (s) => Object.assign(s.activities[1], { name: 'Caps\t\r\n\v1', originalDurationHours: 7.5 }),
      ['TASK 1001 task_name=Caps 1 target_drtn_hr_cnt=7.5']],
    ['dates of progress', (s) => Object.assign(s.activities[0], { expectedFinish: time, suspendDate: at('2026-03-04'), resumeDate: at('2026-03-05') }),
      ['TASK 1000 expect_end_date=2026-06-01 00:00 suspend_date=2026-03-04 00:00 resume_date=2026-03-05 00:00']],
    ['planned date', (s) => Object.assign(s.activities[0], { baselineFinish: time }),
      ['TASK 1000 target_end_date=2026-06-01 00:00', 'TASKRSRC 40 target_start_date=2026-03-02 08:00 target_end_date=2026-06-01 00:00']],
    ['assigned baseline', (s) => Object.assign(s, setBaseline(s, null)), []],
    ['percent complete type', (s) => Object.assign(s.activities[1], { pctType: 'units' }), ['TASK 1001 complete_pct_type=CP_Units']],
    ['duration type and second constraint', (s) => Object.assign(s.activities[1], { durationType: 'fixed-units', secondaryConstraint: { type: 'finish-on', date: time } }),
      ['TASK 1001 duration_type=DT_FixedQty cstr_type2=CS_MEO cstr_date2=2026-06-01 00:00']],
    ['what counts as critical', (s) => Object.assign(s, { scheduleOptions: { criticalBy: 'longest-path', criticalFloatHours: 16 } }),
      ['PROJECT 1 critical_path_type=CT_DrivPath critical_drtn_hr_cnt=16']],
    ['strategic priority', (s) => Object.assign(s, { strategicPriority: 800 }), ['PROJECT 1 strgy_priority_num=800']],
    ['unit of a material', (s) => Object.assign(s.resources[1], { unit: 'm3' }), ['RSRC 21 unit_id=1', '+UMEASURE 1']],
    ['cleared priority', (s) => delete s.activities[0].levelingPriority, ['TASK 1000 priority_type=PT_Normal']],
    ['cleared constraint', (s) => Object.assign(s.activities[1], { constraint: null }), ['TASK 1001 cstr_type= cstr_date=']],
    ['new calendar', (s) => s.calendars.push(standardCalendar('11')) && Object.assign(s.activities[1], { calendarId: '11' }),
      ['+CALENDAR 12', 'TASK 1001 clndr_id=12']],
    ['calendar', (s) => Object.assign(s.calendars[0], { name: 'Site days', hoursPerDay: 9, holidays: [] }),
      ['CALENDAR 10 clndr_name=Site days day_hr_cnt=9 clndr_data=' +
        exampleTables.CALENDAR[0].clndr_data.replace(/(?<=Exceptions\(\)\().*?(?=\(d\|46130)/s, '(0||0')]],
    ['link', (s) => Object.assign(s.relationships[0], { type: 'FF', lagHours: -4 }), ['TASKPRED 1 pred_type=PR_FF lag_hr_cnt=-4']],
    ['link made anew', (s) => Object.assign(s.relationships[0], { id: 'rel-1' }), []],
    ['second link of a pair', (s) => s.relationships.push({ ...s.relationships[0], id: 'rel-1', type: 'SS' }), ['+TASKPRED 5']],
    ['WBS node', (s) => Object.assign(s.wbs[1], { name: 'Deep piles', parentId: null, originalBudget: undefined }),
      ['PROJWBS 102 wbs_name=Deep piles parent_wbs_id=100 orig_cost=']],
    ['new WBS node', (s) => s.wbs.push({ ...s.wbs[0], id: 'wbs-a' }) && Object.assign(s.activities[1], { wbsId: 'wbs-a' }),
      ['+PROJWBS 201', 'TASK 1001 wbs_id=201']],
    ['deleted WBS node', (s) => s.wbs.pop() && Object.assign(s.activities[0], { wbsId: '101' }),
      ['-PROJWBS 102', 'TASK 1000 wbs_id=101', 'BUDGCHNG 1 wbs_id=100']],
    ['WBS element deleted with its budget', (s) => Object.assign(s, deleteWbsElement(s, '102')),
      ['-PROJWBS 102', 'TASK 1000 wbs_id=101', '-BUDGCHNG 1']],
    ['WBS element between two others', (s) => s.wbs.push({ ...s.wbs[0], id: 'wbs-a', seq: 0.5 }), ['PROJWBS 101 seq_num=2', '+PROJWBS 201']],
    ['neighbouring code value', (s) => Object.assign(s.activities[1].codes, { Phase: 'P2' }), ['TASKACTV 1001/54 actv_code_id=1500002']],
    ['code of an EPS node', (s) => Object.assign(s.activities[1].codes, { Client: 'RAIL' }), ['TASKACTV 1001/53 actv_code_id=57']],
    ['codes new and gone', (s) => Object.assign(s.activities[0], { codes: { Crew: 'A' } }),
      ['+ACTVTYPE 57', '+ACTVCODE 1500003', '+TASKACTV 1000/57', '-TASKACTV 1000/50']],
    ['code description', (s) => Object.assign(s.codeTypes![0].values[1], { description: 'Bank', color: '#000100' }),
      ['ACTVCODE 52 actv_code_name=Bank color=000100']],
    ['deleted code value with namesakes', (s) => editCodes(s, 'Trade', (type) => changeCodeValue(type, type.values[2], null)), ['-ACTVCODE 42']],
    ['renamed code value with namesakes', (s) => editCodes(s, 'Trade', (type) => changeCodeValue(type, type.values[3], { value: '2.7' })),
      ['ACTVCODE 43 short_name=7 actv_code_name=7 color=']],
    ['renamed code type', (s) => editCodes(s, 'Trade', (type) => renameCodeType(type, 'Craft')), ['ACTVTYPE 56 actv_code_type=Craft']],
    ['user fields', (s) => Object.assign(s.activities[1].userFields!, { Order: '4500012399', Claim: '1,200', Inspected: '01-Jun-26', Pours: '', Permit: 'Red' }),
      ['UDFVALUE 1001/62 udf_text=4500012399', 'UDFVALUE 1001/65 udf_number=1200', 'UDFVALUE 1001/66 udf_date=2026-06-01 00:00', '+UDFVALUE 1001/60', '-UDFVALUE 1001/63']],
    ['word in a number field', (s) => Object.assign(s.activities[1].userFields!, { Claim: 'ten' }), ['UDFVALUE 1001/65 udf_text=ten udf_number=']],
    ['formula field', (s) => Object.assign(s.udfDefs![4], { formula: '[Pours] * 2' }), ['UDFVALUE 1001/64 udf_number=6']],
    ['step', (s) => Object.assign(s.activities[0].steps![1], { pct: 100 }), ['TASKPROC 81 complete_pct=100 complete_flag=Y']],
    ['steps gone and new', (s) => s.activities[0].steps!.shift() && s.activities[0].steps!.push({ id: 'new', name: 'Test', weight: 1, pct: 0 }), ['+TASKPROC 82', '-TASKPROC 80']],
    ['order of steps', (s) => s.activities[0].steps!.reverse(), ['TASKPROC 81 seq_num=10', 'TASKPROC 80 seq_num=20']],
    ['memo', (s) => Object.assign(s.activities[0].notebook!, { Scope: 'A<b\n&' }), ['TASKMEMO 1000/70 task_memo=<html><body>A&lt;b<br>&amp;</body></html>']],
    ['last memo gone', (s) => delete s.activities[0].notebook, ['-TASKMEMO 1000/70']],
    ['small part of a large cost', (s) => Object.assign(s.assignments[0], { budgetCost: 50_000_040 }), ['TASKRSRC 40 target_cost=50000040']],
    ['units that remain', (s) => Object.assign(s.assignments[0], { remainingQty: 12, drivesDates: false }),
      ['TASK 1000 remain_work_qty=12', 'TASKRSRC 40 remain_qty=12 remain_qty_per_hr=0.5 rollup_dates_flag=N']],
    ['actuals beside overtime', (s) => Object.assign(s.assignments[0], { actualQty: 42 }), ['TASK 1000 act_work_qty=42', 'TASKRSRC 40 act_reg_qty=40']],
    ['cleared references', (s) => Object.assign(s.assignments[0], { curveId: 'std-bell', costAccountId: null }), ['TASKRSRC 40 curv_id= acct_id=']],
    ['assignment with the id of another project', (s) => s.assignments.splice(1, 1, { id: '43', activityId: '1001', resourceId: '21', budgetQty: 8, ...noCost }),
      ['TASK 1001 target_work_qty=0', '+TASKRSRC 44', '-TASKRSRC 41']],
    ['price of a resource', (s) => Object.assign(s.resources[1], { pricePerUnit: 125 }), ['RSRCRATE 3 cost_per_qty=125']],
    ['limit of a resource', (s) => Object.assign(s.resources[1], { maxUnitsPerHour: 1 }), ['RSRCRATE 3 max_qty_per_hr=1']],
    ['limit of a resource that was not levelled', (s) => s.resources.splice(2, 1, withMaxUnits(s.resources[2], 4)), ['RSRC 22 level_flag=Y', '+RSRCRATE 5']],
    ['earlier rate', (s) => s.resources[0].rates!.push({ from: at('2025-01-01'), pricePerUnit: 50 }), ['+RSRCRATE 5', '+RSRCRATE 6']],
    ['dated price before the only one', (s) => Object.assign(s.resources[1], { rates: [{ from: at('2025-01-01'), pricePerUnit: 99 }] }),
      ['RSRCRATE 3 start_date=2000-01-01 00:00', '+RSRCRATE 5']],
    ['dated price from the day of the plain one', (s) => Object.assign(s.resources[1], { rates: [{ from: at('2026-01-01'), pricePerUnit: 99 }] }),
      ['RSRCRATE 3 cost_per_qty=99', '+RSRCRATE 5']],
    ['moved rate', (s) => Object.assign(s.resources[0].rates![1], { from: time }), ['RSRCRATE 1 start_date=2026-06-01 00:00']],
    ['roles and codes of a resource', (s) => Object.assign(s.resources[0], { roleIds: [], codes: { Employer: 'SUB' } }),
      ['-RSRCROLE 20/30', 'RSRCRCAT 20 rsrc_catg_id=2']],
    ['renamed resource code value', (s) => Object.assign(s, withResourceCodeEdit(s, changeCodeValue(s.resourceCodeTypes![0], s.resourceCodeTypes![0].values[0], { value: 'SELF', description: 'Own' }))),
      ['RCATVAL 1 rsrc_catg_short_name=SELF']],
    ['deleted resource code', (s) => Object.assign(s, withResourceCodeEdit(s, deleteCodeType(s.resourceCodeTypes![0]))),
      ['-RCATTYPE 1', '-RCATVAL 1', '-RCATVAL 2', '-RSRCRCAT 20']],
    ['renamed project code', (s) => Object.assign(s, withProjectCodeEdit(s, renameCodeType(s.projectCodeTypes![0], 'Area'))), ['PCATTYPE 1 proj_catg_type=Area']],
    ['deleted project code that another project has', (s) => Object.assign(s, withProjectCodeEdit(s, deleteCodeType(s.projectCodeTypes![0]))), ['-PROJPCAT 1']],
    ['role', (s) => Object.assign(s.roles![0], { responsibilities: 'Of <5\nor >9', pricePerUnit: 46 }),
      ['ROLES 30 role_descr=<html><body>Of &lt;5<br>or >9</body></html>', 'ROLERATE 1 cost_per_qty=46']],
    ['shift period', (s) => Object.assign(s.shifts![0].periods[0], { start: 5 }), ['SHIFTPER 70 shift_start_hr_num=5']],
    ['shift period moved to the hour of the next', (s) => s.shifts![0].periods.map((period) => Object.assign(period, { start: period.start + 8 })),
      ['SHIFTPER 70 shift_start_hr_num=14', 'SHIFTPER 71 shift_start_hr_num=22']],
    ['shift periods made anew', (s) => Object.assign(s.shifts![0], { periods: [2, 6, 15].map((start) => ({ start, maxUnits: 1 })) }),
      ['SHIFTPER 71 shift_start_hr_num=2', '+SHIFTPER 72']],
    ['deleted shift', (s) => Object.assign(s, deleteShift(s, '7')), ['RSRC 22 shift_id=', ownPrice, '-SHIFT 7', '-SHIFTPER 70', '-SHIFTPER 71']],
    ['deleted role', (s) => Object.assign(s, mergeRole(s, '30', null)), ['RSRC 22 role_id=', '-ROLES 30', 'TASK 1001 target_work_qty=0', '-TASKRSRC 41', '-ROLERATE 1', '-RSRCROLE 20/30']],
    ['deleted curve', (s) => Object.assign(s, deleteCurve(s, '8')), ['TASKRSRC 40 curv_id=', '-RSRCCURVDATA 8']],
    ['resource taken off its work', (s) => Object.assign(s, deleteResource(s, '20')), ['TASK 1000 remain_work_qty=0', 'TASKRSRC 40 remain_qty=0 remain_qty_per_hr=0']],
    ['deleted resource', (s) => Object.assign(s, deleteResource(deleteResource(s, '20'), '20')), ['-RSRC 20', '-RSRCRATE 1', '-RSRCRATE 2', 'TASK 1000 target_work_qty=0 act_work_qty=0 remain_work_qty=0', '-TASKRSRC 40', '-RSRCROLE 20/30', '-RSRCRCAT 20']],
    ['deleted resource that another project has', (s) => Object.assign(s, deleteResource(s, '21')), []],
    ['new role beside one that the file names and lacks', (s) => s.roles!.push({ ...s.roles![0], id: 'role-a' }), ['+ROLES 32', '+ROLERATE 2']],
    ['deleted shift period', (s) => s.shifts![0].periods.pop(), [ownPrice, '-SHIFTPER 71']],
    ['curve', (s) => s.curves![0].values.splice(1, 1, 35), ['RSRCCURVDATA 8 pct_usage_1=35']],
    ['nodes moved to the top', (s) => [s.obs![1], s.costAccounts![1]].map((node) => Object.assign(node, { parentId: null })),
      ['OBS 6 parent_obs_id=', 'ACCOUNT 13 parent_acct_id=']],
    ['OBS element whose description repeats its name', (s) => Object.assign(s.obs![0], { name: 'Builder' }),
      ['OBS 5 obs_name=Builder obs_descr=<html><body>Builder</body></html>']],
    ['deleted OBS element with an issue', (s) => Object.assign(s, mergeObs(s, '6', null)), ['-OBS 6', 'PROJISSU 1 obs_id=5']],
    ['project code', (s) => Object.assign(s.projectCodes!, { Region: 'W' }), ['+PCATVAL 2', 'PROJPCAT 1 proj_catg_id=2']],
    ['expense', (s) => Object.assign(s.registers!.expenses![0].values, { 'Actual Cost': '$1.5k', 'Cost Account': 'pile', Category: 'Fees' }),
      ['+COSTTYPE 4', 'PROJCOST 4 cost_type_id=4 acct_id=13 act_cost=1500']],
    ['deleted cost account that an expense still names', ({ costAccounts, assignments, registers }) => {
      // Takes the second account, 13, out of the list and leaves its code as text in the expense.
      // The name then leads to no account, and the expense is expected with an empty acct_id
      // instead of the id of a row that is gone.
      Object.assign(registers!.expenses![0].values, { 'Cost Account': costAccounts!.splice(1, 1)[0].code });
      // Splicing changes the list alone, so the reference of the assignment to the same account
      // has to be removed by hand.
      delete assignments[0].costAccountId;
    }, ['TASKRSRC 40 acct_id=', 'PROJCOST 4 acct_id=', '-ACCOUNT 13']],
    ['deleted cost account with one below it', (s) => Object.assign(s, deleteCostAccount(s, '14')), ['PROJCOST 4 acct_id=', '-ACCOUNT 14', '-ACCOUNT 16']],
    ['renamed cost account with a namesake', (s) => Object.assign(s, recodeCostAccount(s, '17', '1.1', new Set())), ['ACCOUNT 17 acct_short_name=1.1']],
    ['budget change', (s) => Object.assign(s.budgetChanges![0], { amount: 10 }), ['BUDGCHNG 1 cost=10']],
    ['funding', (s) => Object.assign(s.funding![0], { amount: 10 }), ['PROJFUND 1 fund_cost=10']],
    ['spending plan', (s) => Object.assign(s.spendingPlan![0], { spending: 10 }) && s.spendingPlan!.push({ wbsId: '101', month: '2026-04', spending: 1 }),
      ['WBSBUDG 1 spend_cost=10', '+WBSBUDG 2']],
    ['emptied lists', (s) => Object.assign(s, { budgetChanges: [], funding: [], fundingSources: [], spendingPlan: undefined, projectCodes: {}, registers: {}, expenseCategories: [] }),
      ['-COSTTYPE 3', '-PROJCOST 4', '-PROJPCAT 1', '-BUDGCHNG 1', '-FUNDSRC 1', '-PROJFUND 1', '-WBSBUDG 1']],
    ['deleted end of a link from another project', (s) => Object.assign(s, deleteActivities(s, ['1001'])),
      ['-TASK 1001', '-TASKPRED 3', '-TASKPRED 1', '-TASKACTV 1001/53', '-TASKACTV 1001/54', ...[62, 63, 64, 65, 66].map((type) => `-UDFVALUE 1001/${type}`), '-TASKRSRC 41', '-TASKRSRC 42', '-PROJCOST 4']],
    ['deleted activity', (s) => Object.assign(s, deleteActivities(s, ['1000'])),
      ['-TASK 1000', '-TASKPRED 4', '-TASKPRED 1', '-TASKPRED 2', '-TASKACTV 1000/50', '-UDFVALUE 1000/60', '-UDFVALUE 1000/61', '-TASKPROC 81', '-TASKPROC 80', '-TASKMEMO 1000/70', '-TASKRSRC 40']],
    ['copied activity', (s) => Object.assign(s, pasteActivitySet(s, copyActivitySet(s, ['1000'])).schedule),
      ['+TASK 2001', '+TASKACTV 2001/50', '+UDFVALUE 2001/60', '+UDFVALUE 2001/61', '+TASKPROC 82', '+TASKPROC 83', '+TASKMEMO 2001/70', '+TASKRSRC 44']],
  ];

  // An empty list of changes is a claim too. A link that merely gets a new id between the same
  // activities has to find its old row again, and a resource that another project has must stay in
  // the file although it was deleted here.
  test.each(edits)('%s', (_, edit, changes) => {
    // Read anew for each case, because the edits change the schedule in place and one case would
    // otherwise see the edits of those before it.
    const schedule = readXerText(exampleXer);
    edit(schedule);
    // The clone gives the export new objects throughout. What is unchanged must be recognised by
    // its content, since no object is the very one that was read. This is also how a schedule
    // looks after it was stored and loaded.
    expect(differences(unedited, exported(structuredClone(schedule)))).toEqual(changes);
  });
});

// The same three rows are expected for resources and roles, whose tables differ in name and key.
// The limit of 0 is a case of its own, since a zero must be carried over as it stands and not be
// taken for a missing limit.
test.each([
  ['of a resource', 'resources', 'RSRCRATE', 'rsrc', '6'],
  ['of a role', 'roles', 'ROLERATE', 'role', '6'],
  ['of a resource that P6 has none of', 'resources', 'RSRCRATE', 'rsrc', '0'],
] as const)('a new price %s leaves its limit and its other prices as they were', (_, list, table, owner, limit) => {
  // Two dated rates of one owner that differ in both prices. The second price, 80 and then 85, is
  // a column that the edit below does not mention, which makes it possible to see which row a new
  // rate takes it from.
  const rates = rows(
    `${owner}_rate_id|${owner}_id|start_date|cost_per_qty|cost_per_qty2|max_qty_per_hr`,
    `1|20|2026-01-01 00:00|95|80|${limit}`,
    `2|20|2027-01-01 00:00|96|85|${limit}`,
  );
  const records = { RSRC: rows('rsrc_id|level_flag', '20|'), ROLES: rows('role_id', '20') };
  const schedule = readXerText(xerText({ ...exampleTables, ...records, [table]: rates }));
  const [holder] = schedule[list]!;
  // Adds a third rate from 2028 on a copy of the holder; the two rates that were read are passed
  // on unchanged.
  const dearer = { ...holder, rates: [...holder.rates!, { from: at('2028-01-01'), pricePerUnit: 100 }] };
  const written = exported({ ...schedule, [list]: [dearer] });
  // The new row has its own price of 100 and takes the rest from the rate in force before it: 85
  // from the second row, not 80 from the first, and the same limit. The older rows keep what they
  // had.
  expect(written[table].map((row) => [row.cost_per_qty, row.cost_per_qty2, row.max_qty_per_hr])).toEqual([
    ['95', '80', limit],
    ['96', '85', limit],
    ['100', '85', limit],
  ]);
});

describe('scheduling options', () => {
  const row = { schedoptions_id: '4', proj_id: '1', sched_retained_logic: 'Y', sched_progress_override: 'Y' };
  // Puts a single row of options into the example file. Its proj_id decides whether the schedule
  // has options of its own.
  const withOptions = (own: XerRow) => readXerText(xerText({ ...exampleTables, SCHEDOPTIONS: [own] }));

  test('are written where they were edited', () => {
    // The float type is one that the edit below says nothing about. It is missing from the
    // expected differences, so a new set of options may only touch the columns of the options that
    // it names.
    const schedule = withOptions({ ...row, sched_float_type: 'FT_Other' });
    const scheduleOptions = { outOfSequence: 'actual-dates', lagCalendar: '24h' } as const;
    // Retained logic and progress override are two flags for one choice of three. Actual dates is
    // the choice that is neither, so both flags have to go to N; leaving one at Y would say
    // something else.
    expect(differences(exported(schedule), exported({ ...schedule, scheduleOptions }))).toEqual([
      'SCHEDOPTIONS 4 sched_retained_logic=N sched_progress_override=N sched_calendar_on_relationship_lag=rcal_24Hour',
    ]);
  });

  test('get a whole row once they are edited in a file that had none, and in every new file', () => {
    // The only row belongs to project 2, so the schedule read here, project 1, has none. An edit
    // must then add a row, with 5 as the next id after 4, and leave that of the other project
    // alone.
    const schedule = withOptions({ ...row, proj_id: '2' });
    const edited: Schedule = { ...schedule, scheduleOptions: { floatType: 'smallest' } };
    expect(differences(exported(schedule), exported(edited))).toEqual(['+SCHEDOPTIONS 5']);
    // What a new row says for options that nobody set. The row is written whole, so these come
    // back as stated values where the schedule had none before.
    const all = {
      outOfSequence: 'retained-logic',
      lagCalendar: 'predecessor',
      ssLagFrom: 'actual-start',
      useExpectedFinish: false,
      openEndsCritical: false,
    };
    expect(readXerSchedule(exported(edited)).scheduleOptions).toEqual({ ...all, floatType: 'smallest' });
    const critical = { criticalBy: 'float', criticalFloatHours: 0 };
    // A project that never had a file also states what counts as critical. That is kept in the
    // PROJECT table and not in SCHEDOPTIONS, which is why the edited file before it comes back
    // without these two values.
    expect(readXerSchedule(exported(exampleProject({}))).scheduleOptions).toEqual({
      ...all,
      ...critical,
      floatType: 'finish',
    });
  });
});

test('an expense whose amount cannot be read keeps that of the file, and is told', () => {
  const schedule = readXerText(exampleXer);
  const [expense] = schedule.registers!.expenses!;
  // Three kinds of amounts: a text in an expense that the file has, one that starts with a digit
  // but is no amount in a new expense, and a blank one.
  const expenses = [
    { ...expense, values: { ...expense.values, 'Budgeted Cost': 'ask Tom', 'Actual Cost': '20' } },
    { ...expense, id: 'new', values: { 'Budgeted Cost': '3 days' } },
    { ...expense, id: 'empty', values: { 'Budgeted Cost': ' ' } },
  ];
  const edited = { ...schedule, registers: { expenses } };
  // The first expense falls back on the 1250.50 of its row, with the zero at its end, while its
  // readable actual cost is taken over. The new ones have no row to fall back on and get 0.
  expect(exported(edited).PROJCOST).toMatchObject([
    { target_cost: '1250.50', act_cost: '20' },
    { target_cost: '0' },
    { target_cost: '0' },
  ]);
  // Only amounts with something in them that cannot be understood are told. A blank budget is
  // simply no budget, so the third expense is not listed.
  expect(unreadableExpenses(expensesOfActivities(edited)).map(({ id }) => id)).toEqual(['4', 'new']);
});

test('edited and new costs are units at their price, and others stay as they are', () => {
  const ofActivity = { proj_id: '1', task_id: '1001' };
  // The price and total fit a quantity of 4, as 4 × 50 = 200, but not one of 9. Rows with a
  // quantity of 9 thus show whether figures that nobody edited are left alone or worked out again.
  const priced = { cost_per_qty: '50.0000', target_cost: '200.0000' };
  const schedule = readXerText(
    xerText({
      ...exampleTables,
      PROJCOST: [
        { cost_item_id: '1', ...ofActivity, target_qty: '4', ...priced },
        { cost_item_id: '2', ...ofActivity, target_qty: '0', cost_per_qty: '0', target_cost: '0' },
        { cost_item_id: '3', ...ofActivity, target_qty: '9', ...priced },
      ],
      TASKRSRC: [
        { taskrsrc_id: '1', ...ofActivity, rsrc_id: '20', target_qty: '4', ...priced },
        {
          taskrsrc_id: '2',
          ...ofActivity,
          rsrc_id: '21',
          target_qty: '9',
          ...priced,
          remain_qty: '9',
          remain_cost: '200',
        },
        { taskrsrc_id: '3', ...ofActivity, rsrc_id: '22', target_qty: '0', cost_per_qty: '300.0000', target_cost: '0' },
        { taskrsrc_id: '4', ...ofActivity, rsrc_id: '21', target_qty: '2', remain_qty: '2', remain_cost: '240' },
      ],
    }),
  );
  const [first, second, third] = schedule.registers!.expenses!;
  const budgeted = (expense: RegisterRow, budget: string) => ({ ...expense, values: { 'Budgeted Cost': budget } });
  const [ours, theirs, idle, unpriced] = schedule.assignments;
  // One export with several kinds of edits side by side. The second assignment only gets another
  // cost account, which must not make its figures count as edited; the third moves to another
  // resource without having any quantity.
  const { PROJCOST, TASKRSRC } = exported({
    ...schedule,
    registers: {
      expenses: [budgeted(first, '300'), budgeted(second, '70'), third, budgeted({ ...first, id: 'new' }, '1,200')],
    },
    assignments: [
      { ...ours, resourceId: '21', remainingQty: 4, budgetCost: 480, remainingCost: 480 },
      { ...theirs, costAccountId: '13' },
      { ...idle, resourceId: '21' },
      { ...unpriced, budgetCost: 240, rateSource: 'override', priceOverride: 120 },
      { ...ours, id: 'new', budgetQty: 60_000, remainingQty: 60_000, budgetCost: 20_000, remainingCost: 20_000 },
    ],
  });
  const texts = (rows: XerRow[]) => rows.map((row) => [row.target_qty, row.cost_per_qty, row.target_cost].join(' '));
  // 300 over the 4 units of the file gives a price of 75. A quantity of 0 cannot carry a cost of
  // 70, so it becomes one unit at 70. The untouched expense keeps its texts, misfit and all. The
  // new one, read from "1,200", is one unit at that price.
  expect(texts(PROJCOST)).toEqual(['4 75 300', '1 70 70', '9 50.0000 200.0000', '1 1200 1200']);
  // 480 over 4 units gives 120, and so does 240 over 2. The assignment without units still gets
  // the price of 120 with its new resource. 20000 over 60000 units has no end and is written with
  // eight decimals, so price times quantity falls slightly short of the total, which is written in
  // full.
  expect(texts(TASKRSRC)).toEqual([
    '4 120 480',
    '9 50.0000 200.0000',
    '0 120 0',
    '2 120 240',
    '60000 0.33333333 20000',
  ]);
});

test('the status and the dates of a WBS element come back, and a new element is active', () => {
  const schedule = readXerText(exampleXer);
  const [first] = schedule.wbs;
  const planned: WbsNode = { ...first, status: 'planned', anticipatedStart: at('2026-05-04 08:00') };
  const tables = exported({ ...schedule, projectStatus: 'what-if', wbs: [planned, { ...first, id: '900' }] });
  const again = readXerSchedule(tables);
  // The edited element returns just as it was given, while the new one also has the OBS element 5,
  // which the export fills in for a new row.
  expect([again.projectStatus, again.wbs]).toEqual(['what-if', [planned, { ...first, id: '900', obsId: '5' }]]);
  // The new element is open although the project as a whole is set to what-if: the status of the
  // project is not handed down to it.
  expect(tables.PROJWBS.at(-1)).toMatchObject({ wbs_id: '900', status_code: 'WS_Open' });
  // Here the status and the empty date are stated, which clears what the file says; the element
  // then reads as it did at first.
  const edited = exported({ ...again, wbs: [{ ...planned, status: 'active', anticipatedStart: null }] });
  expect(readXerSchedule(edited).wbs).toEqual([first]);
  // A schedule without these properties says nothing about them, unlike one that states "active"
  // and null. The file must then keep its status and date, so that the planned element comes back
  // although the plain one was exported. Treating undefined like a cleared value would wipe them.
  const { projectStatus: _unread, ...storedEarlier } = { ...again, wbs: [first] };
  expect(readXerSchedule(exported(storedEarlier))).toMatchObject({ projectStatus: 'what-if', wbs: [planned] });
});

test('a deleted source of funding stays in the file while another project needs it or one below it', () => {
  // Source 1 has 2 below it, and 3 stands alone. The one use is of 2, by project 2.
  const FUNDSRC = ['1', '2', '3'].map((id) => ({ fund_id: id, fund_name: id, parent_fund_id: id === '2' ? '1' : '' }));
  const PROJFUND = [{ proj_fund_id: '1', proj_id: '2', fund_id: '2', fund_cost: '5' }];
  const schedule = readXerText(xerText({ ...exampleTables, FUNDSRC, PROJFUND }));
  // All sources are deleted here, yet 2 stays for the other project and 1 stays because 2 names it
  // as its parent. Only 3, which nothing needs, may go.
  expect(exported({ ...schedule, fundingSources: [] }).FUNDSRC).toEqual(FUNDSRC.slice(0, 2));
});

test('deleted cost accounts and expense categories leave the file, but for what another project or an expense needs', () => {
  const [expense] = exampleTables.PROJCOST;
  // Account 13 is named in three places of this project: the project itself, an expense and an
  // assignment. Of the categories, 3 is used by an expense here, 4 by one of project 2, and 5 by
  // none.
  const schedule = readXerText(
    xerText({
      ...exampleTables,
      PROJECT: exampleTables.PROJECT.map((row) => ({ ...row, acct_id: row.proj_id === '1' ? '13' : '' })),
      ACCOUNT: exampleTables.ACCOUNT.slice(0, 2),
      COSTTYPE: ['3', '4', '5'].map((id) => ({ cost_type_id: id, cost_type: `Type ${id}` })),
      PROJCOST: [
        { ...expense, acct_id: '13' },
        { ...expense, cost_item_id: '5', proj_id: '2', task_id: '2000', cost_type_id: '4' },
      ],
    }),
  );
  const { ACCOUNT, COSTTYPE, PROJCOST, PROJECT, TASKRSRC } = exported({
    ...deleteCostAccount(schedule, '12'),
    expenseCategories: [],
  });
  // The table of accounts is undefined, not empty, since tables without rows are left out of the
  // text. Category 3 stays although the list of categories is empty, because the expense still
  // names it, and 4 stays for project 2.
  expect([ACCOUNT, COSTTYPE.map((row) => row.cost_type)]).toEqual([undefined, ['Type 3', 'Type 4']]);
  // No reference may point to an account that has left the file, so all three must have been
  // emptied.
  expect([PROJCOST, PROJECT, TASKRSRC].map((rows) => rows[0].acct_id)).toEqual(['', '', '']);
});

test('a complete activity keeps the late dates that P6 gave it', () => {
  const late = { late_start_date: '2026-03-09 08:00', late_end_date: '2026-03-09 08:00' };
  const TASK = exampleTables.TASK.map((row) => ({ ...row, ...late }));
  const { schedule } = scheduleProject(readXerText(xerText({ ...exampleTables, TASK })));
  // All tasks start with the same late dates. Activity 1001 gets the late finish that was
  // calculated, whereas the complete one after it keeps what the file said.
  expect(exported(schedule).TASK.slice(1, 3)).toMatchObject([{ late_end_date: '2026-03-20 17:00' }, late]);
});

test('work starts in P6 when it does here: under way from the data date on, or when its predecessors are done', () => {
  // Both activities have begun and have 16 hours left, which are two working days. The second
  // follows the first although it has started as well, so its remaining work has to wait.
  const begun = { status: 'in-progress', actualStart: at('2026-03-05 08:00'), remainingDurationHours: 16 } as const;
  const project = exampleProject({ first: begun, outOfSequence: begun, last: { hours: 8 } }, [
    'first FS outOfSequence',
    'outOfSequence FS last',
  ]);
  const starts = (schedule: Schedule) =>
    exported(scheduleProject(schedule).schedule).TASK.map((row) => row.restart_date);
  // The first goes on from the data date, Monday the 9th, and takes Monday and Tuesday. The second
  // resumes on Wednesday the 11th for two days, which leaves Friday the 13th for the last.
  expect(starts(project)).toEqual(['2026-03-09 08:00', '2026-03-11 08:00', '2026-03-13 08:00']);
  const saturday = at('2026-03-14 08:00');
  const later = { ...readXerSchedule(exported(scheduleProject(project).schedule)), dataDate: saturday };
  // With a data date on a Saturday, work goes on from Monday the 16th, and the same steps of two
  // days lead to the 18th and the 20th.
  expect(starts(later)).toEqual(['2026-03-16 08:00', '2026-03-18 08:00', '2026-03-20 08:00']);
  // As where another project that it is written with has a later data date.
  const notRun = { ...scheduleProject(project).schedule, dataDate: saturday };
  // The schedule was not calculated again after its data date moved, so the dates of the last
  // calculation are written: 16 hours from the morning of the 9th end on the evening of the 10th.
  expect(exported(notRun).TASK[0]).toMatchObject({ restart_date: '2026-03-09 08:00', reend_date: '2026-03-10 17:00' });
});

test('a percentage reaches P6 by what it is worked out from there', () => {
  // 10 units done out of 10 + 30 make the 25 percent that both activities measured by units are
  // expected to show.
  const units = { act_work_qty: '10', remain_work_qty: '30' };
  const types = ['CP_Drtn', 'CP_Units', 'CP_Phys', 'CP_Units'];
  const TASK = types.map((complete_pct_type, place) => ({
    ...exampleTables.TASK[0],
    task_id: String(1000 + place),
    complete_pct_type,
    ...units,
  }));
  const TASKRSRC = [{ ...exampleTables.TASKRSRC[1], act_reg_qty: '10', remain_qty: '30' }];
  const schedule = readXerText(xerText({ ...exampleTables, TASK, TASKRSRC }));
  // One row of figures gives three answers, as each type looks at other columns: durations for the
  // first, units for the second and fourth, the typed physical percentage for the third.
  expect(schedule.activities.map(({ percentComplete }) => percentComplete)).toEqual([40, 25, 10, 25]);
  const activities = schedule.activities.map((activity) => ({ ...activity, percentComplete: 80 }));
  const edited = withSettledProgress(schedule, { ...schedule, activities });
  const tables = exported(edited);
  // By duration, 80 percent leaves 8 hours. By units, 80 percent of 40 is 32 done and 8 to go; at
  // 55 a unit that is 1760 and 440 for the assignment. Its 8 units over the 24 hours that remain
  // give 0.33333333 an hour. The physical one changes in a single column. Activity 1003 has no
  // assignment, so its units are changed on its own row.
  expect(differences(exported(schedule), tables)).toEqual([
    expect.stringMatching(/^TASK 1000 restart_date=2026-03-11 08:00 remain_drtn_hr_cnt=8 /),
    'TASK 1001 act_work_qty=32 remain_work_qty=8',
    'TASK 1002 phys_complete_pct=80',
    'TASK 1003 act_work_qty=32 remain_work_qty=8',
    'TASKRSRC 41 act_reg_qty=32 remain_qty=8 act_reg_cost=1760 remain_cost=440 remain_qty_per_hr=0.33333333',
  ]);
  expect(readXerSchedule(tables).activities.map(({ percentComplete }) => percentComplete)).toEqual([80, 80, 80, 80]);
});

test('new rows say what P6 never leaves empty', () => {
  const schedule = readXerText(exampleXer);
  // Appends a copy of the first item under an id that is no number, so that it cannot be found in
  // the file and has to get a row of its own.
  const added = <Item extends object>(items: readonly Item[]) => [...items, { ...items[0], id: 'new' }];
  const { activities, wbs, resources } = schedule;
  const grown = { ...schedule, activities: added(activities), wbs: added(wbs), resources: added(resources) };
  // Both ways of making a row are covered: added to the tables of a file, and in a file that is
  // written from nothing.
  for (const { TASK, PROJWBS, RSRC } of [exported(grown), exported({ ...grown, sourceXer: null })]) {
    expect(TASK.at(-1)).toMatchObject({
      est_wt: '1',
      rev_fdbk_flag: 'N',
      auto_compute_act_flag: 'N',
      act_work_qty: '0',
    });
    expect(PROJWBS.at(-1)).toMatchObject({ est_wt: '1', sum_data_flag: 'N', obs_id: '5', orig_cost: '0' });
    expect(RSRC.at(-1)).toMatchObject({ curr_id: '1', cost_qty_type: 'QT_Hour', ot_flag: 'N', timesheet_flag: 'N' });
  }
  const wing = { id: 'w', parentId: null, code: 'W', name: 'Wing', seq: 1 };
  const { OBS, PROJWBS } = exported(exampleProject({ A: {} }, [], { wbs: [wing] }));
  // A project without any OBS still needs one, as its WBS rows have to name an element. One called
  // "Enterprise" is made, and both the project's own row and that of the wing point to it.
  expect([OBS[0].obs_name, ...PROJWBS.map((row) => row.obs_id)]).toEqual(['Enterprise', '1', '1']);
});

test('no two resources have one Resource ID in P6, and those that it knows keep theirs', () => {
  const bridge = readXerText(exampleXer);
  const [known] = bridge.resources;
  // The two newcomers carry the code of a known resource and stand before it in the list. If codes
  // went to whoever comes first, the known one would lose its own.
  const resources = [...['a', 'b'].map((id) => exampleResource(id, { code: known.code })), ...bridge.resources];
  const codes = exported({ ...bridge, resources }).RSRC.map((row) => [row.rsrc_id, row.rsrc_short_name]);
  expect(new Set(codes.map(([, code]) => code)).size).toBe(resources.length);
  expect(codes).toContainEqual([known.id, known.code]);
});

test('a new activity does not take the id of one that only a link from another project names', () => {
  // Activity 2001 belongs to project 3, and nothing but this link mentions it: it has no row in
  // TASK.
  const link = { task_pred_id: '5', task_id: '1001', proj_id: '1', pred_task_id: '2001', pred_proj_id: '3' };
  const schedule = readXerText(xerText({ ...exampleTables, TASKPRED: [link] }));
  const written = exported({
    ...schedule,
    activities: [...schedule.activities, makeActivity({ code: 'N', name: '' })],
  });
  // Counting from the rows of TASK alone would give 2001, the id that a copied activity gets
  // elsewhere in these tests. The link would then lead to the new activity, so 2002 is expected
  // and the link stays as it was.
  expect([written.TASKPRED, written.TASK.at(-1)!.task_id]).toEqual([[link], '2002']);
});

test('a deleted calendar leaves the file, unless another project works by it', () => {
  const [days, ofRoad] = exampleTables.CALENDAR;
  const more = [
    { clndr_id: '98', clndr_name: 'Nights' },
    { clndr_id: '99', clndr_name: 'Region' },
  ];
  // Calendar 99 is the base of calendar 11, by which another project works, while nothing refers
  // to 98.
  const CALENDAR = [days, { ...ofRoad, base_clndr_id: '99' }, ...more];
  const schedule = readXerText(xerText({ ...exampleTables, CALENDAR }));
  const left = exported({ ...schedule, calendars: schedule.calendars.slice(0, 1) }).CALENDAR;
  // All but the first calendar are deleted here. 11 stays for the other project and 99 stays as
  // its base, so the need has to be followed from one calendar to the next; only 98 goes.
  expect(left.map((row) => row.clndr_id)).toEqual(['10', '11', '99']);
});

test('an activity that is set to the default calendar leaves its own', () => {
  const CALENDAR = [...exampleTables.CALENDAR, { clndr_id: '99', clndr_name: 'Nights' }];
  const schedule = readXerText(xerText({ ...exampleTables, CALENDAR }));
  const activities = schedule.activities.map((activity) => ({ ...activity, calendarId: null }));
  // Null stands for the default calendar and must be written as its id, 10, instead of leaving the
  // old one in place. The last row is of another project and keeps 11.
  expect(exported({ ...schedule, activities }).TASK.map((row) => row.clndr_id)).toEqual(['10', '10', '10', '11']);
});

test('codes that share a name are not mistaken for each other', () => {
  const ACTVTYPE = [...exampleTables.ACTVTYPE, { actv_code_type_id: '59', actv_code_type: 'Area', proj_id: '1' }];
  // Values 950 and 959, both called "N", one under each of the two types called "Area". Matching
  // by name alone would run them together.
  const twins = ['50', '59'].map((type) => ({ actv_code_id: `9${type}`, actv_code_type_id: type, short_name: 'N' }));
  const source = parseXerTables(
    xerText({ ...exampleTables, ACTVTYPE, ACTVCODE: [...exampleTables.ACTVCODE, ...twins] }),
  );
  const written = exported(readXerSchedule(source));
  // Nothing was edited, so both tables must come back row for row, in the same order and with the
  // same ids.
  expect([written.ACTVTYPE, written.ACTVCODE]).toEqual([source.ACTVTYPE, source.ACTVCODE]);
});

test('an activity keeps its codes and user fields of one name apart', () => {
  const table = (name: string, ...rows: XerRow[]) => ({ [name]: [...exampleTables[name], ...rows] });
  const type = { actv_code_type_id: '59', proj_id: '1' };
  const schedule = readXerText(
    xerText({
      ...exampleTables,
      ...table('ACTVTYPE', { ...type, actv_code_type: 'Area', actv_code_type_scope: 'AS_Project' }),
      ...table('ACTVCODE', { ...type, actv_code_id: '90', short_name: 'W' }),
      ...table('TASKACTV', { ...type, actv_code_id: '90', task_id: '1001' }),
      ...table('UDFTYPE', { udf_type_id: '68', table_name: 'TASK', udf_type_label: 'Order' }),
      ...table('UDFVALUE', { udf_type_id: '68', fk_id: '1001', udf_text: 'B' }),
    }),
  );
  const unedited = exported(schedule);
  const codeTypes = schedule.codeTypes!.map((one) => ({ ...one, scope: 'global' as const }));
  // Once it becomes global, type 59 meets the other "Area" in the same scope. It is therefore
  // written under a name that sets it apart, and loses its project.
  expect(differences(unedited, exported({ ...schedule, codeTypes }))).toContain(
    'ACTVTYPE 59 actv_code_type=Area (project) actv_code_type_scope=AS_Global proj_id=',
  );
  const { codes, userFields } = schedule.activities[1];
  // The project's own type keeps the plain name and the global one is read as "Area (global)"; the
  // second user field gets a number. Both objects belong to the schedule, so the assignments that
  // follow edit it directly.
  expect([codes, userFields]).toMatchObject([{ Area: 'W' }, { Order: '4500012345', 'Order (2)': 'B' }]);
  Object.assign(codes, { 'Area (global)': 'S' });
  Object.assign(userFields!, { 'Order (2)': 'C' });
  // The added words serve only to find the right type again: the code goes to type 50 and the text
  // to field 68, and neither type is renamed in the file.
  expect(differences(unedited, exported(schedule))).toEqual(['+TASKACTV 1001/50', 'UDFVALUE 1001/68 udf_text=C']);
});

test('codes and user fields that were deleted or renamed do not return, but for what still has them', () => {
  const ACTVCODE = exampleTables.ACTVCODE.map((row) => ({ ...row, parent_actv_code_id: '51' }));
  const project = readXerText(xerText({ ...exampleTables, ACTVCODE }));
  const [area, phase] = project.codeTypes!;
  // Takes away nearly all at once: one value, the name of a type, the resource codes and the user
  // fields, along with the values that activities had of them.
  const edited: Schedule = {
    ...project,
    activities: project.activities.map((activity) => ({ ...activity, codes: {}, userFields: {} })),
    codeTypes: [
      { ...area, values: area.values.filter(({ value }) => value !== 'N') },
      { ...phase, name: 'Stage' },
    ],
    resourceCodeTypes: [],
    udfDefs: [],
  };
  const tables = exported(edited);
  const again = readXerSchedule(tables);
  expect(again.codeTypes).toEqual(edited.codeTypes);
  // Value S was below the deleted N. Its parent must be emptied, or it would name a row that is no
  // longer there.
  expect(tables.ACTVCODE.find((row) => row.short_name === 'S')).toMatchObject({ parent_actv_code_id: '' });
  // The resource still has its code, so the type and the value OWN survive the emptied list,
  // without the other value. The field "Order" likewise outlives its deletion because activities
  // of another project use it.
  expect(again.resourceCodeTypes).toMatchObject([{ name: 'Employer', values: [{ value: 'OWN' }] }]);
  expect(again.udfDefs).toEqual([{ name: 'Order', type: 'text' }]);
});

test('a code value that gets the name of one beside it goes to the top', () => {
  const value = (id: string, parent: string, short: string) => ({
    ...exampleTables.ACTVCODE[0],
    actv_code_id: id,
    parent_actv_code_id: parent,
    short_name: short,
  });
  // Two values "1" under different parents, N and S, and a "2" beside the first of them.
  const ACTVCODE = [...exampleTables.ACTVCODE, value('91', '51', '1'), value('92', '52', '1'), value('93', '51', '2')];
  const project = readXerSchedule({ ...exampleTables, ACTVCODE });
  const [area] = project.codeTypes!;
  const edit = changeCodeValue(area, area.values.find((one) => one.value === '2')!, { value: '1' });
  const tables = exported(withCodeTypeEdit(project, project.codeTypes!, edit));
  // Renamed to "1", value 93 would share both name and parent with 91. Moving it to the top keeps
  // the two apart.
  expect(tables.ACTVCODE.at(-1)).toMatchObject({ actv_code_id: '93', parent_actv_code_id: '', short_name: '1' });
  const names = readXerSchedule(tables).codeTypes![0].values.map((one) => one.value);
  // The one at the top reads as a plain "1", while the others are told apart by their parents as
  // "N.1" and "S.1".
  expect(names.sort()).toEqual(['1', 'N', 'N.1', 'S', 'S.1']);
});

describe('a project that did not come from P6', () => {
  test('is written whole', () => {
    // Without the source tables the export has no old rows to lean on, so all that is compared
    // below must come from the schedule itself.
    const { sourceXer, ...schedule } = readXerText(exampleXer);
    const { sourceXer: tables, ...again } = readXerSchedule(exported(schedule));
    expect(again.wbs).toEqual(schedule.wbs.map((node) => ({ ...node, obsId: '5' })));
    const kept: (keyof typeof again)[] = [
      'relationships',
      'calendars',
      'assignments',
      'roles',
      'curves',
      'costAccounts',
    ];
    kept.push(
      'obs',
      'obsId',
      'udfDefs',
      'resourceCodeTypes',
      'projectCodes',
      'budgetChanges',
      'funding',
      'spendingPlan',
    );
    // The name of the list is passed along so that a failure tells which one differs.
    for (const list of kept) expect(again[list], list).toEqual(schedule[list]);
    expect(again.resources).toMatchObject([
      {
        pricePerUnit: 60,
        rates: [{ from: at('2026-01-01') }, { pricePerUnit: 70 }],
        codes: { Employer: 'OWN' },
      },
      {},
      { shiftId: '7' },
    ]);
    expect(again.activities.map(({ codes, userFields, notebook }) => [codes, userFields, notebook])).toEqual(
      schedule.activities.map(({ codes, userFields, notebook }) => [codes, userFields, notebook]),
    );
    // Here the budget reads 1250.5 and not 1250.50: it was written from the number, as there was
    // no old text to keep.
    expect(again.registers?.expenses?.[0].values).toMatchObject({ Category: 'Permits', 'Budgeted Cost': '1250.5' });
    expect(tables!.PROJECT).toHaveLength(1);
  });

  test('has whole numbers for ids and all columns of activities, also when made of several', () => {
    const members = ['1', '2'].map((projectId) => readXerText(exampleXer, { projectId }));
    const merged = mergeProjects(members.map((schedule) => ({ schedule })));
    // The trip through JSON leaves plain data, as when a project is saved and loaded, and drops
    // properties that are undefined.
    const tables = exported(JSON.parse(JSON.stringify(merged)));
    expect(textIds(tables)).toEqual([]);
    expect(Object.keys(tables.TASK[0])).toEqual(expect.arrayContaining(['guid', 'act_end_date', 'late_end_date']));
    const again = readXerSchedule(tables);
    expect([...wbsPaths(again.wbs).values()]).toEqual([...wbsPaths(merged.wbs).values()]);
    expect([again.currencyCode, again.activities.filter(({ wbsId }) => wbsId).length]).toEqual(['EUR', 4]);
  });

  test('gets numbers for its activities, a calendar, and its notes as memos', () => {
    // Notes and a notebook topic of the same name at once: the export must join them, with the
    // topic first and an empty line between.
    const special = { notes: 'Call first', notebook: { Notes: 'Wet ground' }, start: at('2026-03-09 08:00') };
    const project = exampleProject({ A: special, B: { id: '1' } }, [], { calendars: [], defaultCalendarId: null });
    project.relationships.push({ id: 'r', predecessorId: 'id-A', successorId: '1', type: 'SS', lagHours: 8 });
    const again = readXerSchedule(exported(project));
    // B already has a whole number as its id and keeps 1, so A, whose id is a text, gets 2. The
    // link between them has to follow both, which the check of its text shows.
    expect(again.activities).toMatchObject([
      { id: '2', calendarId: '1', baselineStart: special.start, notebook: { Notes: 'Wet ground\n\nCall first' } },
      { id: '1' },
    ]);
    expect(linkTexts(again)).toEqual(['A SS+8 B']);
    expect(again.plannedStart).toBe(special.start);
  });
});

test('a budget change without a reason comes back without one', () => {
  const change = {
    id: '1',
    wbsId: null,
    date: at('2026-03-09'),
    amount: 5,
    responsible: '',
    status: 'pending',
  } as const;
  // A bare number and a text that starts with one are real reasons. They must come back as typed
  // and not be mistaken for what is filled in when there is no reason.
  const budgetChanges = ['', '7', '7 more piles'].map((reason, index) => ({ ...change, id: `${index + 1}`, reason }));
  const tables = exported(exampleProject({}, [], { budgetChanges }));
  // The column is never left empty in the file, yet the filler must read as no reason again.
  expect(tables.BUDGCHNG[0].chng_short_name).not.toBe('');
  expect(readXerSchedule(tables).budgetChanges).toEqual(budgetChanges);
});

test('what Windows-1252 lacks becomes a question mark and is counted, but not the letters that others have there', () => {
  // Five byte values to which Windows-1252 assigns no letter. Decoding still gives each a
  // character, and writing must turn it back into its byte without counting it as lost.
  const name = decodeXerBytes(Uint8Array.of(129, 141, 143, 144, 157));
  expect(exportXer(exampleProject({ A: { name } }))).toMatchObject({ lostCharacters: 0 });
  expect(exported(exampleProject({ A: { name } })).TASK[0].task_name).toBe(name);
  const project = exampleProject({}, [], { activities: [makeActivity({ code: 'A', name: '€ü Ωμ 🏗' })] });
  const { bytes, lostCharacters } = exportXer(project);
  // The euro sign and the ü exist in Windows-1252, the euro as byte 128. Each Greek letter becomes
  // one question mark. The emoji takes two UTF-16 units and so leaves two marks, though it counts
  // as one lost character: 3 in all, with four marks.
  expect(openXerFile(bytes).TASK[0].task_name).toBe('€ü ?? ??');
  expect(bytes).toContain(128);
  expect(lostCharacters).toBe(3);
  expect(new TextDecoder().decode(bytes)).toMatch(
    /^ERMHDR\t21\.12\t\d{4}-\d\d-\d\d\tProject\tadmin\tVantrel\t.*\r\n%E\r\n$/s,
  );
});

test('the pace on a resource-dependent activity comes from P6, and goes back with a duration that was typed', () => {
  const { TASK, TASKRSRC } = bridgeTables;
  const [work, ...others] = TASKRSRC;
  const read = (lag: string) =>
    readXerText(
      xerText({
        ...bridgeTables,
        TASK: [{ ...TASK[0], task_type: 'TT_Rsrc' }, ...TASK.slice(1)],
        TASKRSRC: [
          { ...work, relag_drtn_hr_cnt: lag },
          { ...others[0], rollup_dates_flag: 'N' },
        ],
      }),
    );
  const paceOf = ({ assignments }: Schedule) => assignments[0].remainingPerHour;
  // 48 units take 24 hours at 2 an hour and 32 hours at 1.5, so the lower pace makes up for just
  // the 8 hours of the lag.
  expect([paceOf(read('0')), paceOf(read('8'))]).toEqual([2, 1.5]);
  expect(read('0').assignments[1].drivesDates).toBe(false);

  const finish = (schedule: Schedule) => scheduleProject(schedule).schedule.activities[0].finish;
  const edited = patchActivity(read('8'), '1000', { remainingDurationHours: 40 });
  const tables = exported(edited);
  // The edit was about the duration, so the quantity keeps the text of the file, zeros included,
  // and the lag stays beside the pace.
  expect(tables.TASKRSRC[0]).toMatchObject({ remain_qty: '48.000', remain_qty_per_hr: '1.5', relag_drtn_hr_cnt: '8' });
  expect(finish(edited)).toBe(at('2026-03-13 17:00'));
  // The finish must be the same before and after the trip through the file; a pace that was lost
  // or written differently would move it.
  expect(finish(readXerSchedule(tables))).toBe(finish(edited));
});
