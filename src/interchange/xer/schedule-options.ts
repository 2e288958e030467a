import type { ScheduleOptions } from '../../core/schedule/options';
import type { XerRow, XerTables } from '../../core/schedule/schedule';
import { compact, decoded } from '../values';
import { flags, floatTypes, lagCalendars, lagStarts } from './codes';
import { rowsOf } from './rows';

/** The scheduling options that the file states for a project; nothing when it has no row for them. */
export function readScheduleOptions(tables: XerTables, projectId: string): Partial<ScheduleOptions> | undefined {
  const row = rowsOf(tables, 'SCHEDOPTIONS').find((one) => one.proj_id === projectId);
  if (!row) return undefined;
  return compact<Partial<ScheduleOptions>>({
    outOfSequence: readOutOfSequence(row),
    floatType: decoded(floatTypes, row.sched_float_type),
    lagCalendar: decoded(lagCalendars, row.sched_calendar_on_relationship_lag),
    ssLagFrom: decoded(lagStarts, row.sched_lag_early_start_flag),
    useExpectedFinish: decoded(flags, row.sched_use_expect_end_flag),
  });
}

function readOutOfSequence(row: XerRow): ScheduleOptions['outOfSequence'] | undefined {
  if (row.sched_retained_logic === 'Y') return 'retained-logic';
  if (row.sched_progress_override === 'Y') return 'progress-override';
  return row.sched_retained_logic || row.sched_progress_override ? 'actual-dates' : undefined;
}
