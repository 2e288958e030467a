/*
 * Checks on each sample that work totals agree however they are reached: by summary figures, usage
 * rows by task or by resource, daily loading and project statistics.
 */
import { expect, test } from 'vitest';
import { sum } from '../../basics/numbers';
import { computeProjectStatistics } from '../../core/tasks/project/statistics';
import { summaryFigures } from '../../core/tasks/sheet/task-rows';
import { resourceUsageRows } from '../../core/tasks/usage/resource-usage';
import { taskUsageRows } from '../../core/tasks/usage/task-usage';
import { usageLoading } from '../../core/tasks/usage/usage-loading';
import { buildSampleProject, sampleOrder } from './registry';

test.each(sampleOrder)('%s: sheet, usage views and statistics tell the same work, and its days add up to it', (key) => {
  const schedule = buildSampleProject(key).schedule!;
  const { summaries } = summaryFigures(schedule);
  const rows = taskUsageRows(schedule, new Set());
  for (const row of rows) {
    if (row.kind === 'summary') expect(row.total, row.label).toBeCloseTo(summaries.get(row.record.id)!.work, 6);
    const { quantity, shares } = usageLoading(schedule, row);
    // The shares spread a quantity over time, so together they must give back the total of the
    // row.
    expect(quantity * sum(shares), row.label).toBeCloseTo(row.total, 6);
  }
  const { work } = computeProjectStatistics(schedule);
  // Materials are left out, since their quantities are not work.
  const ofPeople = resourceUsageRows(schedule).filter(
    (row) => row.kind === 'resource' && row.record.type !== 'material',
  );
  expect(sum(ofPeople.map(({ total }) => total))).toBeCloseTo(work.current, 1);
  // Only task rows are added up: a summary already holds the work of its tasks, which would count
  // twice.
  expect(sum(rows.flatMap(({ kind, total }) => (kind === 'task' ? total : [])))).toBeCloseTo(work.current, 1);
});
