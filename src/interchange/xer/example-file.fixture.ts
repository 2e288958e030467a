/** An XER text from tables of rows, with quotation marks doubled as P6 does; each table's fields are those of its rows. */
export function xerText(tables: Record<string, Record<string, string>[]>): string {
  // Lines are gathered without their endings, which the last statement adds to all of them at
  // once. The header goes in first and is fixed, date and currency included, so the same tables
  // give the same text on every run. A key ERMHDR among the tables would not replace it, but come
  // out as one more %T table.
  const lines = ['ERMHDR\t19.12\t2026-03-09\tProject\tadmin\tadmin\tdb\tProject Management\tEUR'];
  // Tables come out in the order in which their keys were added to the object, so for
  // exampleTables PROJECT is the first. The rows of this loop hide the function of that name
  // further down. A table without rows still gets its %T line and a bare %F, with no %R after it.
  for (const [name, rows] of Object.entries(tables)) {
    // Rows may have different fields, so the columns are the union of their keys, each once, in
    // the order in which they are first met. In ACTVCODE the first row gives six, and
    // parent_actv_code_id becomes the seventh only because the last four rows have it. One order
    // for the whole table is what lets a single %F line speak for each %R line.
    const fields = [...new Set(rows.flatMap((row) => Object.keys(row)))];
    // One call adds two lines, the name and then the fields. The marker %F takes the first place
    // of its line, as %R does below, so names and values at the same position belong together.
    lines.push(`%T\t${name}`, ['%F', ...fields].join('\t'));
    // Values follow the order of the fields, not that of the row's own keys. A field that the row
    // lacks becomes an empty text: the road in PROJECT has no plan_start_date, so its line ends in
    // a tab. Leaving the place out instead would shift later values under wrong names. The WBS
    // name with 24" goes out with 24"" in it. Tabs and line breaks are not escaped, so a text must
    // hold none.
    for (const row of rows)
      lines.push(['%R', ...fields.map((field) => row[field]?.replace(/"/g, '""') ?? '')].join('\t'));
  }
  // Joining puts no ending after the last line, so one is added before the closing %E, which gets
  // its own too. Without any tables the text is just the header and %E.
  return `${lines.join('\r\n')}\r\n%E\r\n`;
}

/** The ids in some tables that are no whole numbers. */
export function textIds(tables: Record<string, Record<string, string>[]>): string[][] {
  // The rows are taken apart into pairs of field and text, in the order of the tables. flatMap
  // removes one level at a time, so the pairs themselves stay whole. Which table or row a pair
  // came from is lost, and an id that occurs in several rows yields several pairs.
  const fields = Object.values(tables).flatMap((table) => table.flatMap((row) => Object.entries(row)));
  // Only the ending of the name counts, so parent_wbs_id and fk_id are tested, but guid is not. An
  // empty text passes, since the pattern also matches no digits at all; the empty parent_obs_id of
  // OBS 5 is thus not reported. A sign, a point or a letter makes an id a text: task_id with
  // 'rel-1' would be in the result, with '1000' not. For exampleTables the list is empty.
  return fields.filter(([field, text]) => field.endsWith('_id') && !/^\d*$/.test(text));
}

/**
 * Each day from 2 to 6 gets two spans of 4 hours, which makes the 8 that day_hr_cnt states for
 * calendar 10; days 1 and 7 get no entry. The brackets of each piece are balanced, so the pieces
 * can be joined with nothing between them and set inside DaysOfWeek() below. The hours in TASK
 * agree with this: A1000 is planned for 40 on the five days from 2 to 6 March. The constant must
 * stand before exampleTables, which uses it while the module loads.
 */
const fiveDays = [2, 3, 4, 5, 6]
  .map((day) => `(0||${day}()((0||0(s|08:00|f|12:00)())(0||1(s|13:00|f|17:00)())))`)
  .join('');

/** Rows from lines whose texts are parted by "|"; the first line names the fields. */
export function rows(fieldList: string, ...lines: string[]): Record<string, string>[] {
  // Names are matched to texts by position alone, so each line has to keep the order of this list.
  // Nothing escapes a "|" within a text: the calendar data, which is full of them, could not pass
  // through here and stands in an object instead.
  const fields = fieldList.split('|');
  // split keeps empty texts, so two bars in a row, or one at the end, give a field that is there
  // but empty: '50|Area|AS_Global|' has proj_id ''. A line with fewer texts than names leaves the
  // last fields out of its record, while one with more would file the surplus under the key
  // 'undefined'. Values remain strings, so the color '000000' keeps its zeros.
  return lines.map((line) => Object.fromEntries(line.split('|').map((text, at) => [fields[at], text])));
}

/**
 * Two projects that show most of what an XER file can hold: "BRIDGE" with a few activities, and "ROAD" with one. A field that
 * is newly read belongs here too: only so is the writer held against the reader.
 */
export const exampleTables: Record<string, Record<string, string>[]> = {
  PROJECT: [
    {
      proj_id: '1',
      proj_short_name: 'BRIDGE',
      clndr_id: '10',
      last_recalc_date: '2026-03-09 08:00',
      plan_start_date: '2026-03-02 08:00',
    },
    { proj_id: '2', proj_short_name: 'ROAD', clndr_id: '10', last_recalc_date: '2026-04-01 08:00' },
  ],
  CALENDAR: [
    {
      clndr_id: '10',
      clndr_name: 'Five days',
      default_flag: 'Y',
      clndr_type: 'CA_Base',
      day_hr_cnt: '8',
      clndr_data: `(0||CalendarData()((0||DaysOfWeek()(${fiveDays}))(0||Exceptions()((0||0(d|46115)())\x7f\x7f(0||1(d|46130)((0||0(s|08:00|f|12:00)())))))))`,
    },
    { clndr_id: '11', clndr_name: 'Of the road', proj_id: '2', clndr_type: 'CA_Project', day_hr_cnt: '0' },
  ],
  PROJWBS: [
    {
      wbs_id: '100',
      proj_id: '1',
      proj_node_flag: 'Y',
      wbs_short_name: 'BRIDGE',
      wbs_name: 'River bridge',
      obs_id: '5',
    },
    { wbs_id: '101', proj_id: '1', parent_wbs_id: '100', seq_num: '1', wbs_short_name: 'FND', wbs_name: 'Foundations' },
    {
      wbs_id: '102',
      proj_id: '1',
      parent_wbs_id: '101',
      seq_num: '2',
      wbs_short_name: 'PIL',
      wbs_name: 'Piles of 24" pipe',
      orig_cost: '900',
    },
    { wbs_id: '200', proj_id: '2', proj_node_flag: 'Y', wbs_short_name: 'ROAD', wbs_name: 'Access road' },
  ],
  ACTVTYPE: rows(
    'actv_code_type_id|actv_code_type|actv_code_type_scope|proj_id',
    '50|Area|AS_Global|',
    '53|Client|AS_EPS|900',
    '54|Phase|AS_Project|1',
    '55|Phase|AS_Project|2',
    '56|Trade|AS_Global|',
  ),
  ACTVCODE: [
    {
      actv_code_id: '52',
      actv_code_type_id: '50',
      short_name: 'S',
      actv_code_name: 'South',
      seq_num: '2',
      color: '0000FF',
    },
    { actv_code_id: '51', actv_code_type_id: '50', short_name: 'N', actv_code_name: 'North', seq_num: '1' },
    ...rows(
      'actv_code_id|actv_code_type_id|short_name|actv_code_name',
      '56|53|CITY|City council',
      '57|53|RAIL|Railway',
      '1500001|54|P1|First phase',
      '1500002|54|P2|Second phase',
      '58|55|P1|Earthworks',
    ),
    ...rows(
      'actv_code_id|actv_code_type_id|short_name|actv_code_name|parent_actv_code_id|color',
      '40|56|1|Mechanical||000000',
      '41|56|2|Electrical||000000',
      '42|56|1|Pumps|40|000000',
      '43|56|1|Cables|41|FF8000',
    ),
  ],
  UDFTYPE: [
    { udf_type_id: '60', table_name: 'TASK', udf_type_label: 'Permit', logical_data_type: 'FT_STATICTYPE' },
    { udf_type_id: '61', table_name: 'TASK', udf_type_label: 'Handed over', logical_data_type: 'FT_END_DATE' },
    ...rows(
      'udf_type_id|table_name|udf_type_label|logical_data_type',
      '62|TASK|Order|FT_TEXT',
      '63|TASK|Pours|FT_INT',
      '64|TASK|Volume|FT_FLOAT_2_DECIMALS',
      '65|TASK|Claim|FT_MONEY',
      '66|TASK|Inspected|FT_START_DATE',
      '67|RSRC|Order|FT_TEXT',
    ),
  ],
  MEMOTYPE: [{ memo_type_id: '70', memo_type: 'Scope' }],
  RSRC: [
    {
      rsrc_id: '20',
      rsrc_short_name: 'CREW',
      rsrc_name: 'Piling crew',
      rsrc_type: 'RT_Labor',
      clndr_id: '10',
      level_flag: 'Y',
    },
    { rsrc_id: '21', rsrc_short_name: 'CONC', rsrc_name: 'Concrete', rsrc_type: 'RT_Mat', level_flag: 'N' },
    {
      rsrc_id: '22',
      rsrc_short_name: 'RIG',
      rsrc_name: 'Rig',
      rsrc_type: 'RT_Equip',
      shift_id: '7',
      role_id: '30',
      level_flag: 'N',
    },
  ],
  RSRCRATE: rows(
    'rsrc_rate_id|rsrc_id|start_date|cost_per_qty|cost_per_qty2|max_qty_per_hr|shift_period_id',
    '1|20|2027-01-01 00:00|70.00||3|',
    '2|20|2026-01-01 00:00|60.00|80|2|',
    '3|21|2026-01-01 00:00|120||9|',
    '4|22|2026-01-01 00:00|300||2|71',
  ),
  ROLES: [{ role_id: '30', role_short_name: 'FOR', role_name: 'Foreman', role_descr: 'Leads &lt;one&gt; crew' }],
  TASK: [
    {
      task_id: '1000',
      proj_id: '1',
      wbs_id: '102',
      clndr_id: '10',
      task_code: 'A1000',
      task_name: 'Drive piles',
      task_type: 'TT_Task',
      status_code: 'TK_Active',
      complete_pct_type: 'CP_Drtn',
      phys_complete_pct: '10',
      priority_type: 'PT_High',
      act_start_date: '2026-03-02 08:00',
      restart_date: '2026-03-09 08:00',
      reend_date: '2026-03-11 17:00',
      target_start_date: '2026-03-02 08:00',
      target_end_date: '2026-03-06 17:00',
      target_drtn_hr_cnt: '40',
      remain_drtn_hr_cnt: '24',
    },
    {
      task_id: '1001',
      proj_id: '1',
      wbs_id: '101',
      clndr_id: '10',
      task_code: 'A1010',
      task_name: 'Pour pile caps',
      status_code: 'TK_NotStart',
      complete_pct_type: 'CP_Phys',
      priority_type: 'PT_Normal',
      target_start_date: '2026-03-12 08:00',
      target_end_date: '2026-03-18 17:00',
      target_drtn_hr_cnt: '40',
      remain_drtn_hr_cnt: '40',
      cstr_type: 'CS_MSOA',
      cstr_date: '2026-03-16 08:00',
      late_start_date: '2026-03-16 08:00',
      guid: 'kept',
    },
    {
      task_id: '1002',
      proj_id: '1',
      wbs_id: '100',
      clndr_id: '99',
      task_code: 'A1020',
      task_name: 'Site handed over',
      task_type: 'TT_Mile',
      status_code: 'TK_Complete',
      complete_pct_type: 'CP_Drtn',
      act_start_date: '2026-03-02 08:00',
      total_float_hr_cnt: '-8',
    },
    {
      task_id: '2000',
      proj_id: '2',
      wbs_id: '200',
      clndr_id: '11',
      task_code: 'R1000',
      task_name: 'Lay base course',
      complete_pct_type: 'CP_Units',
      target_drtn_hr_cnt: '80',
      remain_drtn_hr_cnt: '80',
    },
  ],
  TASKPRED: [
    { task_pred_id: '1', task_id: '1001', pred_task_id: '1000', proj_id: '1', pred_type: 'PR_FS', lag_hr_cnt: '8' },
    { task_pred_id: '2', task_id: '1000', pred_task_id: '1002', proj_id: '1', pred_type: 'PR_SS', lag_hr_cnt: '' },
    { task_pred_id: '3', task_id: '1001', pred_task_id: '2000', proj_id: '1', pred_type: 'PR_FS', lag_hr_cnt: '0' },
    { task_pred_id: '4', task_id: '2000', pred_task_id: '1000', proj_id: '2', pred_type: 'PR_FS', lag_hr_cnt: '0' },
  ],
  TASKACTV: rows(
    'task_id|actv_code_id|actv_code_type_id|proj_id',
    '1000|52|50|1',
    '1001|56|53|1',
    '1001|1500001|54|',
    '2000|58|55|2',
    '1002|43|56|1',
  ),
  UDFVALUE: [
    { udf_type_id: '60', fk_id: '1000', udf_text: 'UDF_G3' },
    { udf_type_id: '61', fk_id: '1000', udf_date: '2026-05-04 00:00' },
    ...rows(
      'udf_type_id|fk_id|udf_text|udf_number|udf_date',
      '62|1001|4500012345||',
      '63|1001||3|',
      '64|1001||12.50|',
      '65|1001||900.00|',
      '66|1001|||2026-03-17 14:30',
      '62|2000|77||',
      '67|1000|of a resource||',
    ),
  ],
  TASKPROC: [
    { proc_id: '81', task_id: '1000', seq_num: '2', proc_name: 'Cut heads', complete_pct: '0', proc_wt: '1' },
    { proc_id: '80', task_id: '1000', seq_num: '1', proc_name: 'Drive', complete_flag: 'Y', proc_wt: '3' },
  ],
  TASKMEMO: [
    {
      memo_id: '90',
      task_id: '1000',
      memo_type_id: '70',
      task_memo: '<P class="first">Piles &amp; caps</P><P></P><P>24" wide</P>',
    },
    { memo_id: '91', task_id: '2000', memo_type_id: '70', task_memo: '<P>Gravel</P>' },
  ],
  TASKRSRC: [
    {
      taskrsrc_id: '40',
      task_id: '1000',
      proj_id: '1',
      rsrc_id: '20',
      target_qty: '80',
      act_reg_qty: '30',
      act_ot_qty: '2',
      remain_qty: '48.000',
      remain_qty_per_hr: '2.000',
      rollup_dates_flag: 'Y',
      target_cost: '50000000.00',
      curv_id: '8',
      acct_id: '13',
    },
    {
      taskrsrc_id: '41',
      task_id: '1001',
      proj_id: '1',
      role_id: '30',
      target_qty: '40',
      cost_per_qty_source_type: 'ST_Custom',
      cost_per_qty: '55',
      acct_id: '17',
    },
    { taskrsrc_id: '42', task_id: '1001', proj_id: '1', role_id: '31', target_qty: '40' },
    { taskrsrc_id: '43', task_id: '2000', proj_id: '2', rsrc_id: '21', target_qty: '500' },
  ],
  COSTTYPE: [{ cost_type_id: '3', cost_type: 'Permits' }],
  PROJCOST: [
    {
      cost_item_id: '4',
      proj_id: '1',
      task_id: '1001',
      cost_name: 'Road closure',
      cost_type_id: '3',
      acct_id: '16',
      target_cost: '1250.50',
      auto_compute_act_flag: 'Y',
    },
  ],
  OBS: rows(
    'obs_id|parent_obs_id|obs_name|obs_descr',
    '5||Contractor|<html>\x7f <p>Contractor</p></html>',
    '6|5|Site office|',
  ),
  PROJISSU: rows('issue_id|proj_id|obs_id', '1|1|6'),
  ROLERATE: rows('role_rate_id|role_id|start_date|cost_per_qty', '1|30|2026-01-01 00:00|45.5000'),
  RSRCROLE: rows('rsrc_id|role_id|skill_level', '20|30|1'),
  SHIFT: rows('shift_id|shift_name', '7|Two shifts'),
  SHIFTPER: rows('shift_period_id|shift_id|shift_start_hr_num', '70|7|6', '71|7|14'),
  RSRCCURVDATA: rows('curv_id|curv_name|default_flag|pct_usage_0|pct_usage_1', '8|Early|Y|60.0|40.0'),
  ACCOUNT: rows(
    'acct_id|parent_acct_id|acct_short_name|acct_name',
    '12||CIV|Civil',
    '13|12|PILE|Piling',
    '14||1|Mechanical',
    '15||2|Electrical',
    '16|14|1|Pumps',
    '17|15|1|Cables',
  ),
  RCATTYPE: rows('rsrc_catg_type_id|rsrc_catg_type', '1|Employer'),
  RCATVAL: rows('rsrc_catg_id|rsrc_catg_type_id|rsrc_catg_short_name|rsrc_catg_name', '1|1|OWN|Own', '2|1|SUB|Hired'),
  RSRCRCAT: rows('rsrc_id|rsrc_catg_type_id|rsrc_catg_id', '20|1|1'),
  PCATTYPE: rows('proj_catg_type_id|proj_catg_type', '1|Region'),
  PCATVAL: rows('proj_catg_id|proj_catg_type_id|proj_catg_short_name|proj_catg_name', '1|1|E|East'),
  PROJPCAT: rows('proj_id|proj_catg_type_id|proj_catg_id', '1|1|1', '2|1|1'),
  BUDGCHNG: rows(
    'budg_chng_id|proj_id|wbs_id|chng_date|cost|chng_short_name|chng_descr|status_code',
    '1|1|102|2026-02-20 00:00|5000.00|CO-1|Longer piles, as the ground is soft|CS_NotAppr',
    '2|2|200|2026-02-21 00:00|70|CO-9||CS_Appr',
  ),
  FUNDSRC: rows('fund_id|fund_name', '1|State grant'),
  PROJFUND: rows('proj_fund_id|proj_id|fund_id|fund_cost|fund_wt', '1|1|1|80000.00|100'),
  WBSBUDG: rows('wbs_budg_id|proj_id|wbs_id|start_date|spend_cost', '1|1|100|2026-03-02 00:00|4000.00'),
  CURRTYPE: rows('curr_id|curr_symbol|curr_type', '1|€|Euro – €'),
};

/**
 * The text is made once, when the module loads, so later changes to exampleTables do not reach it.
 * Some ids in it have no row of their own: calendar 99 of A1020 and role 31 of assignment 42. Some
 * rows stand out of order, such as step 2 of A1000 before step 1, and the rate of 2027 before that
 * of 2026. bridgeTables below shares its tables other than PROJECT with exampleTables, so they
 * still hold the rows of the road, and a change to one of them shows in both.
 */
export const exampleXer = xerText(exampleTables);

/** The bridge alone. */
export const bridgeTables: typeof exampleTables = { ...exampleTables, PROJECT: exampleTables.PROJECT.slice(0, 1) };
