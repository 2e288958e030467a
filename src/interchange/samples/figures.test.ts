/*
 * Checks that different reports agree about one schedule: a count on a dashboard with the list
 * behind it, and progress with the earned value analysis. The samples are built once, when the
 * module loads, and the same schedules serve all the tests, so nothing here may change them. The
 * last test pins a few known numbers, because reports that agree could still be wrong together.
 */
import { expect, test } from 'vitest';
import { earnedValueFigures } from '../../core/reports/analysis/earned-value-figures';
import { drillDownList } from '../../core/reports/lists/metric-activities';
import { metricValue } from '../../core/reports/metrics/metric-value';
import { portfolioRow } from '../../core/reports/metrics/portfolio-row';
import { dimensionOptions } from '../../core/reports/progress/dimensions';
import { groupProgress } from '../../core/reports/progress/group-progress';
import { buildSampleProject, sampleOrder } from './registry';

const samples = sampleOrder.map((key) => [key, buildSampleProject(key).schedule!] as const);

test.each(samples)('%s: the count on a figure is that of the list behind it', (_, schedule) => {
  const listed = (id: string) => drillDownList(schedule, id)!.rows.length;
  for (const id of ['activities', 'critical', 'late', 'startingSoon', 'negFloat', 'invalidDates']) {
    expect(metricValue(schedule, id).raw, id).toBe(listed(id));
  }
  // The value of these is text that begins with the count, so `parseInt` reads the digits up to
  // the first other character.
  for (const id of ['missingLogic', 'hardConstraints', 'highFloat', 'longDuration']) {
    expect(Number.parseInt(metricValue(schedule, id).value, 10), id).toBe(listed(id));
  }
  // These tell how many are as planned, and list the others.
  for (const id of ['ppc', 'startsOnTime', 'finishesOnTime']) {
    // A hint that ends in " 12 of 15 planned." leaves 15 − 12 = 3 rows to be listed. With another
    // wording `exec` returns null, and the destructuring throws.
    const [, fine, all] = / (\d+) of (\d+)( planned)?\.$/.exec(metricValue(schedule, id).hint!)!;
    expect(Number(all) - Number(fine), id).toBe(listed(id));
  }
});

test.each(samples)('%s: the progress of dashboards is that of the earned value analysis', (_, schedule) => {
  const { spi, cpi, earnedPct, plannedPct } = earnedValueFigures(schedule, 'cost').metrics;
  expect([metricValue(schedule, 'spi').raw, metricValue(schedule, 'cpi').raw]).toEqual([spi, cpi]);
  expect(portfolioRow('', schedule)).toMatchObject({ spi, cpi, percent: earnedPct });
  for (const { value: dimension } of dimensionOptions(schedule)) {
    const { rows, total } = groupProgress(schedule, { dimension, basis: 'cost' });
    expect([total.actual, total.plan], dimension).toEqual([
      expect.closeTo(earnedPct, 9),
      expect.closeTo(plannedPct, 9),
    ]);
    // The weightages are shares of the whole, so the weighted sum needs no division.
    expect(rows.reduce((sum, row) => sum + row.weightage * row.actual, 0)).toBeCloseTo(total.actual, 9);
  }
});

test('the figures of the samples are known', () => {
  const { gis, hotel } = Object.fromEntries(samples);
  const shown = (ids: string[]) => ids.map((id) => metricValue(hotel, id, { basis: 'hours' }));
  expect(['spi', 'cpi'].map((id) => metricValue(gis, id).value)).toEqual(['0.96', '0.99']);
  expect(shown(['actualPct', 'estUtm', 'gapFtm'])).toMatchObject([
    { value: '77.9' },
    { value: '85.2' },
    { value: '7.3', tone: 'bad' },
  ]);
});
