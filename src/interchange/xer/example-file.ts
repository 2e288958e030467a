/** An XER text from tables of rows; each table's fields are those of its rows. */
export function xerText(tables: Record<string, Record<string, string>[]>): string {
  // The header is not taken from the input: whatever the tables are, it is this line, with USD as
  // its last field. Each entry of the list is one line without its ending, and tabs part the
  // fields within it.
  const lines = ['ERMHDR\t19.12\t2026-03-09\tProject\tadmin\tadmin\tdb\tProject Management\tUSD'];
  // The order of the keys decides the order of the tables in the text. A table with an empty list
  // is not skipped: it gets its name and a %F line without names.
  for (const [name, rows] of Object.entries(tables)) {
    // A column exists as soon as one row has it, and takes its place where it is first met. In
    // RSRCRATE the first row gives rsrc_id, start_date, cost_per_qty and max_qty_per_hr, and the
    // second adds cost_per_qty2, which so becomes the fifth column for all three rows.
    const fields = [...new Set(rows.flatMap((row) => Object.keys(row)))];
    // The names have to be written before the rows, as they alone tell which value of a %R line
    // belongs to which field.
    lines.push(`%T\t${name}`, ['%F', ...fields].join('\t'));
    // Looking the values up by name puts them into the order of %F, whatever order the row has.
    // Missing fields are filled with empty texts to keep the later ones in place: the rate of
    // resource 21 comes out as 21, 2026-01-01 00:00, 120, 9 and an empty fifth value. A missing
    // field and an empty one, such as the lag_hr_cnt of link 2, look alike in the text. Other
    // texts are written unchanged, so none may contain a tab or a line break.
    for (const row of rows) lines.push(['%R', ...fields.map((field) => row[field] ?? '')].join('\t'));
  }
  // Joining puts endings between the lines only; the one before %E closes the last of them.
  return `${lines.join('\r\n')}\r\n%E\r\n`;
}

/**
 * One piece of calendar text for each day from 2 to 6, with 4 hours from 08:00 and 4 from 13:00.
 * That is the day_hr_cnt of 8 in calendar 10, and the dates in TASK count on it: A1010 has 40
 * hours from 12 to 18 March, five working days with a weekend between. Changing the spans alone
 * would put these at odds. The road's calendar 11 has no such text, and 0 hours a day.
 */
const fiveDays = [2, 3, 4, 5, 6]
  .map((day) => `(0||${day}()((0||0(s|08:00|f|12:00)())(0||1(s|13:00|f|17:00)())))`)
  .join('');

/** Two projects that show most of what an XER file can hold: "BRIDGE" with a few activities, and "ROAD" with one. */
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
      clndr_data: `(0||CalendarData()((0||DaysOfWeek()(${fiveDays}))(0||Exceptions()((0||0(d|46115)())))))`,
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
      wbs_name: 'Piles',
      orig_cost: '900',
    },
    { wbs_id: '200', proj_id: '2', proj_node_flag: 'Y', wbs_short_name: 'ROAD', wbs_name: 'Access road' },
  ],
  ACTVTYPE: [{ actv_code_type_id: '50', actv_code_type: 'Area', actv_code_type_scope: 'AS_Global' }],
  ACTVCODE: [
    {
      actv_code_id: '52',
      actv_code_type_id: '50',
      short_name: 'S',
      actv_code_name: 'South',
      seq_num: '2',
      color: '255',
    },
    { actv_code_id: '51', actv_code_type_id: '50', short_name: 'N', actv_code_name: 'North', seq_num: '1' },
  ],
  UDFTYPE: [
    { udf_type_id: '60', table_name: 'TASK', udf_type_label: 'Permit', logical_data_type: 'FT_STATICTYPE' },
    { udf_type_id: '61', table_name: 'TASK', udf_type_label: 'Handed over', logical_data_type: 'FT_END_DATE' },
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
  ],
  RSRCRATE: [
    { rsrc_id: '20', start_date: '2027-01-01 00:00', cost_per_qty: '70', max_qty_per_hr: '3' },
    { rsrc_id: '20', start_date: '2026-01-01 00:00', cost_per_qty: '60', max_qty_per_hr: '2', cost_per_qty2: '80' },
    { rsrc_id: '21', start_date: '2026-01-01 00:00', cost_per_qty: '120', max_qty_per_hr: '9' },
  ],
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
      phys_complete_pct: '40',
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
      priority_type: 'PT_Normal',
      target_start_date: '2026-03-12 08:00',
      target_end_date: '2026-03-18 17:00',
      target_drtn_hr_cnt: '40',
      remain_drtn_hr_cnt: '40',
      cstr_type: 'CS_MSOA',
      cstr_date: '2026-03-16 08:00',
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
      target_drtn_hr_cnt: '80',
      remain_drtn_hr_cnt: '80',
    },
  ],
  TASKPRED: [
    { task_pred_id: '1', task_id: '1001', pred_task_id: '1000', proj_id: '1', pred_type: 'PR_FS', lag_hr_cnt: '8' },
    { task_pred_id: '2', task_id: '1000', pred_task_id: '1002', proj_id: '1', pred_type: 'PR_SS', lag_hr_cnt: '' },
    { task_pred_id: '3', task_id: '1001', pred_task_id: '2000', proj_id: '1', pred_type: 'PR_FS', lag_hr_cnt: '0' },
  ],
  TASKACTV: [{ task_id: '1000', actv_code_id: '52', actv_code_type_id: '50', proj_id: '1' }],
  UDFVALUE: [
    { udf_type_id: '60', fk_id: '1000', udf_text: 'UDF_G' },
    { udf_type_id: '61', fk_id: '1000', udf_date: '2026-05-04 00:00' },
  ],
  TASKPROC: [
    { proc_id: '81', task_id: '1000', seq_num: '2', proc_name: 'Cut heads', complete_pct: '0', proc_wt: '1' },
    { proc_id: '80', task_id: '1000', seq_num: '1', proc_name: 'Drive', complete_flag: 'Y', proc_wt: '3' },
  ],
  TASKMEMO: [
    { memo_id: '90', task_id: '1000', memo_type_id: '70', task_memo: '<P>Piles &amp; caps</P><P></P><P>24 m</P>' },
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
      remain_qty: '48',
    },
    {
      taskrsrc_id: '41',
      task_id: '1001',
      proj_id: '1',
      role_id: '30',
      target_qty: '40',
      cost_per_qty_source_type: 'ST_Custom',
      cost_per_qty: '55',
    },
    { taskrsrc_id: '42', task_id: '1001', proj_id: '1', role_id: '31', target_qty: '40' },
  ],
  COSTTYPE: [{ cost_type_id: '3', cost_type: 'Permits' }],
  PROJCOST: [
    {
      cost_item_id: '4',
      proj_id: '1',
      task_id: '1001',
      cost_name: 'Road closure',
      cost_type_id: '3',
      target_cost: '1250.50',
    },
  ],
};

/**
 * Made when the module loads, and fixed from then on. Both projects are in this one text, and link
 * 3 joins them: A1010 of the bridge waits for R1000 of the road. Calendar 99 and role 31 are named
 * by rows of the bridge but have no rows themselves, so a reader of this text meets ids that lead
 * nowhere. Codes 52 and 51, and steps 81 and 80, stand in the reverse order of their seq_num.
 */
export const exampleXer = xerText(exampleTables);
