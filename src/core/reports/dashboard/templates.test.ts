/*
 * Checks the built-in templates in two steps: what `make` returns, and what
 * `remapTemplateDimensions` then does to it with the fields of a project. The expected dimensions
 * are keyed by widget title, so renaming a widget in a template breaks them.
 */
import { expect, test } from 'vitest';
import { widgetKinds } from '../widget-kinds';
import type { Dashboard } from './dashboard';
import { dashboardTemplates, remapTemplateDimensions } from './templates';

const made = (id: string) => dashboardTemplates.find((template) => template.id === id)!.make(null);

test('each template makes new dashboards that share nothing', () => {
  const ids: string[] = [];
  for (const { make } of dashboardTemplates) {
    const [one, other] = [make('p1'), make(null)];
    expect([one.projectId, other.projectId]).toEqual(['p1', null]);
    expect(one.widgets).not.toHaveLength(0);
    ids.push(one.id, other.id, ...one.widgets.concat(other.widgets).map(({ id }) => id));
    // Shortens the rows of the first dashboard; if templates handed out the same lists again, the
    // next one made would lack those rows.
    for (const widget of one.widgets) widget.rows?.pop();
    expect(make(null).widgets.map(({ rows }) => rows)).toEqual(other.widgets.map(({ rows }) => rows));
  }
  expect(new Set(ids).size).toBe(ids.length);
});

test('widgets are of known kinds and take their size and basis from their template', () => {
  const known = new Set(widgetKinds.map(({ kind }) => kind));
  const widgets = dashboardTemplates.flatMap(({ make }) => make(null).widgets);
  // Comparing the misfits with an empty list makes a failure show the widgets at fault.
  expect(widgets.filter(({ kind, w, h }) => !known.has(kind) || !(w > 0 && w <= 12) || !(h > 0))).toEqual([]);
  // The first widget sets its own height of 2, while its width and basis come from the `common`
  // fields.
  expect(made('eppm-curve').widgets[0]).toMatchObject({ w: 2, h: 2, basis: 'hours' });
  expect(made('planning').widgets[0]).not.toHaveProperty('basis');
});

test('project-control dashboards group by the project’s own fields of the name', () => {
  const dimensions = ({ widgets }: Dashboard) =>
    Object.fromEntries(widgets.flatMap(({ title, dimension }) => (dimension ? [[title, dimension]] : [])));
  const summary = (options: string[]) => dimensions(remapTemplateDimensions(made('eppm-summary'), options));

  const both = ['wbs1', 'code:Discipline', 'user:Discipline'];
  // The user field wins although the activity code stands before it in the options.
  expect(summary(both)).toEqual({ Discipline: 'user:Discipline', 'Scope composition weightage': 'user:Discipline' });
  expect(summary(['code:discipline']).Discipline).toBe('code:discipline');
  // With no exact namesake, an option that ends in ":discipline" will do; "code:Sub-discipline"
  // below has no colon right before the word, so `wbs1` stays.
  expect(summary(['code:Phase:Discipline']).Discipline).toBe('code:Phase:Discipline');
  expect(summary(['wbs1', 'code:Sub-discipline']).Discipline).toBe('wbs1');
  // Slicers look for a field by their title, so "Work package" does not take the code called
  // "Package".
  expect(dimensions(remapTemplateDimensions(made('eppm-curve'), ['code:Package']))).toEqual({
    Discipline: 'wbs1',
    'Work package': 'wbs2',
    Package: 'code:Package',
    Domain: 'wbs1',
  });
  const planning = made('planning');
  expect(remapTemplateDimensions(planning, ['user:other']).widgets).toEqual(planning.widgets);
});
