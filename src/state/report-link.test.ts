/*
 * Runs reportLinkRoute against stubbed location and history globals, checking both the link it
 * returns and the address it writes back.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { reportLinkRoute } from './report-link';

const replaceState = vi.fn();

afterEach(() => {
  vi.unstubAllGlobals();
  // Unstubbing the globals does not empty this shared mock, so its calls would carry over into the
  // next test.
  replaceState.mockClear();
});

function routeOf(hash: string) {
  vi.stubGlobal('location', { hash, origin: 'https://plan.example' });
  vi.stubGlobal('history', { state: null, replaceState });
  return reportLinkRoute();
}

it.each([
  ['#report=d%201&project=p', { dashboardId: 'd 1', projectId: 'p', backend: { label: 'This browser' } }],
  ['#report=d&server=https://other.example', { projectId: null, backend: { label: 'This browser' } }],
  ['#report=d&token=t', { backend: { base: 'https://plan.example', token: 't', user: null, caps: { pdf: true } } }],
  ['#report=d&token=t&server=http%3A%2F%2F127.0.0.1%3A81', { backend: { base: 'http://127.0.0.1:81' } }],
])('reads the link %s', (hash, link) => {
  // Compares only the properties that a row lists, so rows can leave out the rest of the backend.
  expect(routeOf(hash)).toMatchObject(link);
});

// The rows with a server need a token too: without one the server is ignored and the local backend
// is returned, not null.
it.each([
  '',
  '#display=gantt&id=1',
  '#report=d&token=t&server=data:application/json,{}',
  '#report=d&token=t&server=javascript:alert(1)',
  '#report=d&token=t&server=//other.example',
])('sees no report in "%s"', (hash) => {
  expect(routeOf(hash)).toBeNull();
});

it('leaves all but the token in the address', () => {
  routeOf('#report=d%201&token=t&server=https://other.example');
  // URLSearchParams decodes d%201 to "d 1" and writes the space back as a plus.
  expect(replaceState).toHaveBeenCalledWith(null, '', '#report=d+1&server=https%3A%2F%2Fother.example');
  replaceState.mockClear();
  routeOf('#report=d&project=p');
  expect(replaceState).not.toHaveBeenCalled();
});
