/*
 * Times the readers of typed or sent texts, and of long chains of records, on input made to be as
 * slow as possible. Each case is a function that is called once and has to return within half a
 * second. What it returns is not looked at, but an exception fails the case. The inputs are built
 * once, up here, and shared by the cases.
 */
import { expect, it } from 'vitest';
import { parseTypedDate } from '../src/basics/dates';
import { onOneLine } from '../src/basics/texts';
import { stripTrailingSlashes } from '../src/basics/web-address';
import { epsPathOf } from '../src/core/company/eps-path';
import { epsTree } from '../src/core/company/eps-tree';
import { columnContext } from '../src/core/fields/column-context';
import { columnsFor } from '../src/core/fields/columns';
import { isReadableRule } from '../src/core/fields/filters';
import { coerceCellValue } from '../src/core/fields/sheet-values';
import { splitAddresses } from '../src/core/reports/addresses';
import { exampleProject } from '../src/core/schedule/example-project.fixture';
import { obsPath } from '../src/core/schedule/obs';
import type { Schedule } from '../src/core/schedule/schedule';
import { parseQuantity } from '../src/core/schedule/typed-text';
import { isNoDate } from '../src/core/tasks/cells/typed-values';
import { parseRateMoney } from '../src/core/tasks/resources/resource-texts';
import { parseDurationText } from '../src/core/tasks/texts/duration-text';
import { parseResourceNames } from '../src/core/tasks/texts/resource-names';
import { withBaselinesById } from '../src/interchange/baselines-by-id';
import { batchAddress } from './aisoc/events';
import { restAddress } from './p6/eppm/session';

/**
 * Mostly followed by a sign that does not fit. A pattern that starts anew at each blank and runs
 * to the end would take about 100,000² / 2, or five billion, steps before it gives up.
 */
const blanks = ' '.repeat(100_000);
/**
 * One run of letters in the quantity; spread out, 100,000 names of one letter for the path of EPS
 * nodes.
 */
const letters = 'a'.repeat(100_000);
/**
 * An "x" follows them in the addresses, so they are not trailing slashes, though a search for
 * those may try from each one.
 */
const signs = '/'.repeat(100_000);
/**
 * The cases need the columns themselves, because a value is read according to its column.
 */
const [start, duration] = ['start', 'od'].map((id) => columnsFor(null).find((column) => column.id === id)!);
const project = exampleProject({ A: {} });
/** So many records, each below the one before, and all called alike. */
const chain = Array.from({ length: 3000 }, (_, id) => ({ id: `${id}`, parentId: `${id - 1}`, name: 'a'.repeat(84) }));
/** Open as one, each with a baseline by Activity ID alone. */
const projects = Array.from({ length: 500 }, (_, place) => ({
  key: `p${place}`,
  rest: { baselines: [{ name: '', dates: {} }] },
}));
/**
 * One activity for each record of the chain. With the 500 projects that makes 1,500,000 pairs, too
 * many to search through one by one.
 */
const { activities } = exampleProject(Object.fromEntries(chain.map(({ id }) => [id, {}])));

// Whoever sends such a text would have the server, or a colleague's browser, do nothing else for minutes.
it.each<[string, () => unknown]>([
  ['the value of a filter', () => isReadableRule({ field: 'start', op: 'eq', value: `DD+1${blanks}x` }, start, 0)],
  [
    'a duration in a spreadsheet',
    () => coerceCellValue(duration, `1${blanks}x`, project.activities[0], columnContext(project)),
  ],
  ['a typed date', () => parseTypedDate(`1${blanks}x`)],
  ['an email address', () => splitAddresses(`a@${'.'.repeat(100_000)}@`)],
  ['a quantity', () => parseQuantity(`${letters}+-1`)],
  ['a missing date', () => isNoDate(`${blanks}x`)],
  ['a rate', () => parseRateMoney(`1${blanks}x`, project)],
  ['a duration', () => parseDurationText(`1${blanks}!`, 8)],
  ['the units of a resource', () => parseResourceNames(`Crane[1${blanks}x]`, [])],
  ['lines', () => onOneLine(`${blanks}x`)],
  ['the address of a server', () => stripTrailingSlashes(`https://a${signs}x`)],
  ['the address of P6', () => restAddress({ id: '', name: '', kind: 'eppm', url: `https://a${signs}x` })],
  ['a chain of command', () => chain.map(({ id }) => obsPath({ obs: chain }, id))],
  ['a path of EPS nodes', () => epsTree([{ id: '', code: '', name: '', eps: epsPathOf({ eps: [...letters] }) }])],
  [
    'the baselines of many projects',
    () => withBaselinesById({ ...project, activities, projects } as unknown as Schedule),
  ],
  ['the address of AiSOC', () => batchAddress(`https://a${signs.slice(0, 2000)}x`)],
])('reads %s of any length without a pause', (_, read) => {
  // The clock starts after the shared inputs exist, but what a case builds inside its own function
  // counts.
  const from = performance.now();
  read();
  expect(performance.now() - from).toBeLessThan(500);
});
