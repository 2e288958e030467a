/*
 * Small made-up projects are routed on a fixed scale, so that the expected pixels can be worked
 * out by hand, from the ends and turns of single links to the limit on their number and the final
 * SVG path.
 */
import { expect, test } from 'vitest';
import { at, exampleProject } from '../../core/schedule/example-project.fixture';
import type { Schedule } from '../../core/schedule/schedule';
import { linkRoutes, routePath } from './link-routes';
import { timescaleOver } from './timescale';

/**
 * Ten pixels a day from 1 March put the 6th at 50 and the 21st at 200.
 */
const scale = timescaleOver(at('2026-03-01'), 30, 10, 0);
const days = (start: string, finish: string) => ({ start: at(`2026-03-${start}`), finish: at(`2026-03-${finish}`) });

/** Every activity has a row of 20 pixels, but for those whose Activity ID begins with "hidden". */
function routesOf({ activities, relationships }: Schedule, ...drawn: string[]) {
  const placed = new Map(activities.map((activity, row) => [activity.id, { activity, y: row * 20 + 10 }]));
  const placeOf = (id: string) => (id.startsWith('id-hidden') ? undefined : placed.get(id));
  const ids = drawn.map((code) => `id-${code}`);
  return linkRoutes(relationships, ids, placeOf, scale);
}

test.each([
  ['A FS B', 50, 94, 100],
  ['A SS B', 10, 94, 100],
  ['A FF B', 50, 208, 200],
  ['A SF B', 10, 208, 200],
  ['B FS A', 200, 204, 10],
  ['B FF A', 200, 208, 50],
])('%s runs from %d, turns at %d and ends at %d', (link, from, turn, to) => {
  const [route] = routesOf(exampleProject({ A: days('02', '06'), B: days('11', '21') }, [link]), 'A');
  expect([route.from.x, route.turn, route.to.x]).toEqual([from, turn, to]);
});

test('a link is drawn once when it touches a drawn row and both its ends have a row and a date', () => {
  const dated = days('02', '06');
  const critical = { ...dated, critical: true };
  // "A FS B" is found from both drawn rows but kept once, by its position in the list, which also
  // puts "C FS B" first although A is looked up before B.
  const schedule = exampleProject({ A: critical, B: critical, C: dated, D: dated, hidden: dated, undated: {} }, [
    'C FS B',
    'A FS B',
    'C FS D',
    'A FS hidden',
    'undated FS B',
  ]);
  const drawn = routesOf(schedule, 'A', 'B').map(({ link, critical }) => [link.id, critical]);
  expect(drawn).toEqual([
    ['C FS B', false],
    ['A FS B', true],
  ]);
});

test('of too many links the first 1501 that can be drawn are taken', () => {
  // The 100 hidden links give no route and must not count towards the limit. A and B share the
  // rest, so their finds have to be merged in list order before the cut.
  const codes = Array.from({ length: 4000 }, (_, index) => (index < 100 ? `hidden${index}` : `P${index}`));
  const activities = Object.fromEntries([...codes, 'A', 'B'].map((code) => [code, days('02', '06')]));
  const links = codes.map((code, index) => `${code} FS ${index % 10 === 0 ? 'B' : 'A'}`);
  const routes = routesOf(exampleProject(activities, links), 'A', 'B');
  expect(routes.map(({ link }) => link.id)).toEqual(links.slice(100, 1601));
});

test('a path counts from the corner of its area, and stops just outside it', () => {
  const [route] = routesOf(exampleProject({ A: days('02', '06'), B: days('11', '21') }, ['A FS B']), 'A');
  // The start at 50 is 30 left of the area and is pulled to -10, then half a pixel less; the end's
  // height of 30 becomes 25, ten below the area.
  expect(routePath(route, { left: 80, top: 0, width: 100, height: 15 })).toBe('M-10.5 9.5H13.5V24.5H19.5');
});
