import { sameJson } from '../../basics/unchanged';
import { scheduleOptionsOf } from '../../core/schedule/lookups';
import type { ScheduleOptions } from '../../core/schedule/options';
import type { Schedule, XerRow, XerTables } from '../../core/schedule/schedule';
import { rowsOf } from '../../core/schedule/xer-source';
import { compact, decoded, encoded } from '../values';
import { criticalPaths, flags, floatTypes, lagCalendars, lagStarts } from './codes';
import { KeyedRows } from './row-edits';
import { formatXerFlag, formatXerHours, parseXerNumber } from './rows';
import { usualTexts } from './usual-texts';

/** The scheduling options that the file states for a project, given by its row; nothing when it states none. */
export function readScheduleOptions(tables: XerTables, project: XerRow): Partial<ScheduleOptions> | undefined {
  const stated = rowsOf(tables, 'SCHEDOPTIONS').find((one) => one.proj_id === project.proj_id);
  const row = stated ?? {};
  const options = compact<Partial<ScheduleOptions>>({
    criticalBy: decoded(criticalPaths, project.critical_path_type),
    criticalFloatHours: parseXerNumber(project.critical_drtn_hr_cnt) ?? undefined,
    openEndsCritical: decoded(flags, row.sched_open_critical_flag),
    outOfSequence: readOutOfSequence(row),
    floatType: decoded(floatTypes, row.sched_float_type),
    lagCalendar: decoded(lagCalendars, row.sched_calendar_on_relationship_lag),
    ssLagFrom: decoded(lagStarts, row.sched_lag_early_start_flag),
    useExpectedFinish: decoded(flags, row.sched_use_expect_end_flag),
  });
  return stated || Object.keys(options).length > 0 ? options : undefined;
}

/** What counts as critical, which stands in the row of the project itself. */
export function criticalFields(schedule: Schedule): XerRow {
  const { criticalBy, criticalFloatHours } = scheduleOptionsOf(schedule);
  return {
    critical_path_type: encoded(criticalPaths, criticalBy) ?? '',
    critical_drtn_hr_cnt: formatXerHours(criticalFloatHours),
  };
}

/** Writes the options that are not as they were read. A project that had no row for them gets one with all of them. */
export function writeScheduleOptions(tables: XerTables, schedule: Schedule, asRead: Schedule): void {
  const read = optionFields(asRead);
  const edited = optionFields(schedule).filter((fields, index) => !sameJson(fields, read[index]));
  if (edited.length === 0) return;
  const keyOf = (row: XerRow) => row.proj_id;
  const rows = new KeyedRows(tables, { table: 'SCHEDOPTIONS', idField: 'schedoptions_id', keyOf, counts: 'first' });
  rows.put(schedule.projectId, Object.assign({}, ...edited), { defaults: scheduleOptionsRow(schedule) });
}

/** A row, as yet without its id, that states the options by which a project is scheduled here. */
export function scheduleOptionsRow(schedule: Schedule): XerRow {
  return Object.assign({ proj_id: schedule.projectId, ...usualTexts.SCHEDOPTIONS }, ...optionFields(schedule));
}

/** The fields of each option, which are only ever written together. */
function optionFields(schedule: Schedule): XerRow[] {
  const options = scheduleOptionsOf(schedule);
  return [
    {
      sched_retained_logic: formatXerFlag(options.outOfSequence === 'retained-logic'),
      sched_progress_override: formatXerFlag(options.outOfSequence === 'progress-override'),
    },
    { sched_float_type: encoded(floatTypes, options.floatType) ?? '' },
    { sched_calendar_on_relationship_lag: encoded(lagCalendars, options.lagCalendar) ?? '' },
    { sched_lag_early_start_flag: encoded(lagStarts, options.ssLagFrom) ?? '' },
    { sched_use_expect_end_flag: formatXerFlag(options.useExpectedFinish) },
    { sched_open_critical_flag: formatXerFlag(options.openEndsCritical) },
  ];
}

function readOutOfSequence(row: XerRow): ScheduleOptions['outOfSequence'] | undefined {
  // A file may say both. Then P6 goes by this one.
  if (row.sched_progress_override === 'Y') return 'progress-override';
  if (row.sched_retained_logic === 'Y') return 'retained-logic';
  return row.sched_retained_logic || row.sched_progress_override ? 'actual-dates' : undefined;
}
