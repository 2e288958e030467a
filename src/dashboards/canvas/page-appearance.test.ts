/*
 * Checks which classes and style properties a dashboard's theme and page settings lead to, and
 * which texts its head and footer carry on screen and on paper.
 */
import { expect, it, test } from 'vitest';
import type { Dashboard } from '../../core/reports/dashboard/dashboard';
import { pageFooterText, pageHeadTexts } from '../../core/reports/dashboard/dashboard-texts';
import { at, exampleBaseline, exampleProject } from '../../core/schedule/example-project.fixture';
import { pageAppearance } from './page-appearance';

// Each row gives the settings, the classes and the style. A gap of 0 must come out as `0px`, since
// only an undefined gap is left to the style sheet. A background equal to the theme's adds neither
// `page-dark` nor `page-light`.
it.each<[Pick<Dashboard, 'theme' | 'page'>, string, object]>([
  [{}, 'orient-landscape', {}],
  [
    // An empty colour is the usual one.
    { theme: 'report', page: { accent: '', background: '' } },
    'theme-report orient-landscape',
    { '--page-accent': '#0b2a8a', '--page-bg': '#ffffff' },
  ],
  [
    { theme: 'executive', page: { orientation: 'portrait', dense: true, gap: 0 } },
    'theme-exec orient-portrait dense',
    { '--page-accent': '#3a86ff', '--page-bg': '#0f1724', '--dash-gap': '0px' },
  ],
  // What is written on a background of its own must be legible on it, whatever the theme.
  [{ page: { background: '#1B2330' } }, 'orient-landscape page-dark', { '--page-bg': '#1B2330' }],
  [
    { theme: 'executive', page: { background: '#fff8e8' } },
    'theme-exec orient-landscape page-light',
    { '--page-accent': '#3a86ff', '--page-bg': '#fff8e8' },
  ],
])('%j looks like %s', (dashboard, className, style) => {
  // The classes are compared as one string, so their order counts too.
  expect(pageAppearance(dashboard)).toEqual({ className, style });
});

test('paper names the project and the dashboard where the page has no texts of its own', () => {
  const slices = [{ dimension: 'wbs1', values: ['Civil'] }];
  const dashboard = { name: 'Weekly', page: { header: '{project}', showDataDate: true }, slices };
  const dates = [at('2026-03-02'), at('2026-03-06')] as const;
  const project = exampleProject({ A: {} }, [], {
    // Its name stands in the data date, too.
    baselines: [exampleBaseline({ A: [...dates] }, { id: 'b', name: 'Mar-26' })],
  });
  // On the screen, a page without texts of its own gets none, not even the dashboard's name.
  expect(pageHeadTexts({ name: 'Weekly' }, project, false)).toEqual({
    ...{ header: '', subtitle: '', facts: '', dataDate: '' },
  });
  // The header already names the project, so the facts hold just the filter and the baseline.
  expect(pageHeadTexts(dashboard, project, true)).toEqual({
    header: 'EX – Example',
    subtitle: 'Weekly · Data date 09-Mar-26',
    facts: 'Filter: WBS level 1 = Civil · Baseline: Current dates (no baseline assigned)',
    dataDate: '09-Mar-26',
  });
  const titled = { name: 'Weekly', page: { header: 'Our works', subtitle: 'Held against {baseline}' } };
  // Here the subtitle names the baseline and nothing names the project, so the facts are left with
  // the project alone.
  expect(pageHeadTexts(titled, project, true).facts).toBe('EX – Example');
  // Without a project name, the dash goes as well.
  expect(pageHeadTexts(titled, { ...project, projectName: '' }, true).facts).toBe('EX');
  // Without a project, the dashboard's name takes the place of `{project}`, and the date in the
  // subtitle becomes a dash.
  expect(pageHeadTexts({ ...dashboard, slices: [] }, null, true)).toEqual({
    header: 'Weekly',
    subtitle: 'Weekly · Data date –',
    facts: '',
    dataDate: '',
  });
  const compared = { ...dashboard, slices: [], baselineId: 'b' };
  expect(pageHeadTexts(compared, project, true).facts).toBe('Baseline: Mar-26');
  // The time is fixed, as it ends every footer. A footer text of its own replaces the filter and
  // the baseline.
  const footerOf = (special: Pick<Dashboard, 'page' | 'slices' | 'baselineId'>) =>
    pageFooterText(special, project, at('2026-03-09 08:59'));
  expect(footerOf({ page: { footer: 'As of {datadate}' } })).toBe('As of 09-Mar-26 · Vantrel 4D · 09-Mar-26 08:59');
  expect(footerOf({ slices, baselineId: 'b' })).toBe(
    'Filter: WBS level 1 = Civil · Baseline: Mar-26 · Vantrel 4D · 09-Mar-26 08:59',
  );
});
