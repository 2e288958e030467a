/*
 * Feeds the portfolio functions stored values of mixed quality, then follows one portfolio through
 * ticking, unticking and copying.
 */
import { expect, test } from 'vitest';
import { copyOfPortfolio, portfoliosOf, withProjectInPortfolio } from './project-portfolio';

test('malformed portfolios are passed over, and what one lacks is filled in', () => {
  const bridges = { id: 'a', name: 'Bridges', description: '', projectIds: ['1', '2'] };
  const stored = [
    bridges,
    null,
    7,
    { name: 'without an id' },
    { ...bridges, name: 'twin' },
    { id: 'b', name: 5, projectIds: ['1', 2] },
  ];
  // The id is the one required field, and the first record with an id wins, so the twin is
  // dropped. A name of the wrong type becomes the empty default, and a bad project id is left out
  // alone.
  expect(portfoliosOf(stored)).toEqual([bridges, { id: 'b', name: '', description: '', projectIds: ['1'] }]);
  expect(portfoliosOf({ id: 'a' })).toEqual([]);
});

test('a project is in a portfolio once, in the order of ticking; a copy has a life of its own', () => {
  const [portfolio] = portfoliosOf([{ id: 'a', name: 'Bridges', projectIds: ['1', 'deleted'] }]);
  // Ticking takes the id out before adding it at the end, so the second tick leaves one entry.
  const ticked = withProjectInPortfolio(withProjectInPortfolio(portfolio, '2', true), '2', true);
  expect(ticked.projectIds).toEqual(['1', 'deleted', '2']);
  expect(withProjectInPortfolio(ticked, '1', false).projectIds).toEqual(['deleted', '2']);
  const copy = copyOfPortfolio(ticked);
  expect(copy).toMatchObject({ name: 'Bridges (copy)', projectIds: ticked.projectIds });
  expect(copy.id).not.toBe('a');
});
