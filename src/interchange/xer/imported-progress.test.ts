/*
 * Checks which activities importedProgress reports and with what figures. Three rows are read, two
 * of the resulting activities are altered and one is added, and the report has to list those three
 * alone.
 */
import { expect, it } from 'vitest';
import { resultOf } from '../../basics/steps';
import { type Activity, makeActivity } from '../../core/schedule/activity';
import { at } from '../../core/schedule/example-project.fixture';
import { rows } from './example-file.fixture';
import { importedProgress } from './imported-progress';
import { readXerSchedule } from './read-schedule';

it('holds what P6 had of the activities that have changed since, and of no others', () => {
  const imported = readXerSchedule({
    ERMHDR: [{ import: 'monday' }],
    PROJECT: [{ proj_id: '1' }],
    TASK: rows(
      'task_id|proj_id|task_code|status_code|act_start_date|act_end_date|remain_drtn_hr_cnt|phys_complete_pct',
      '1|1|SAME|TK_Complete|2026-03-02 08:00|2026-03-06 17:00|0|60',
      '2|1|BEGUN|TK_Active|2026-03-02 08:00||24|60',
      '3|1|MEASURED|TK_NotStart|||40|20',
    ),
  });
  // Keyed by activity code; SAME has no entry, so spreading its undefined change leaves it as it
  // was read.
  const changes: Record<string, Partial<Activity>> = {
    BEGUN: { percentComplete: 80 },
    MEASURED: { physicalPercent: 50 },
  };
  const activities = imported.activities.map((activity) => ({ ...activity, ...changes[activity.code] }));
  // No row has this id, so its expected progress is made up: nothing done and the original 16
  // hours remaining, whatever percentage it has by now.
  const added = makeActivity({ id: 'added', code: 'NEW', name: '', originalDurationHours: 16, percentComplete: 50 });
  const notBegun = { actualStart: null, actualFinish: null, percent: 0 };
  // BEGUN returns with the 60 of its row, not the 80 set since. SAME is left out although its row
  // says 60 and the activity 100, as the row is read the same way before the two are compared.
  expect(resultOf(importedProgress({ ...imported, activities: [...activities, added] }))).toEqual({
    importId: 'monday',
    changed: [
      {
        id: '2',
        progress: { actualStart: at('2026-03-02 08:00'), actualFinish: null, remainingHours: 24, percent: 60 },
      },
      { id: '3', progress: { ...notBegun, remainingHours: 40, percent: 20 } },
      { id: 'added', progress: { ...notBegun, remainingHours: 16 } },
    ],
  });
});
