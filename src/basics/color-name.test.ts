import { expect, test } from 'vitest';
import { colorName } from './color-name';

test.each([
  ['#FFFFFF', 'White'],
  ['#eef4fb', 'Pale blue'],
  ['#1e1e1e', 'Black'],
  ['#808080', 'Grey'],
  ['#0b4f8a', 'Dark blue'],
  ['#0b2a8a', 'Navy'],
  ['#0000ff', 'Blue'],
  ['#1baf7a', 'Sea green'],
  ['#008300', 'Green'],
  ['#00ff00', 'Bright green'],
  ['#ff0000', 'Red'],
  ['#8a5a3b', 'Brown'],
])('%s is called "%s"', (color, name) => {
  expect(colorName(color)).toBe(name);
});
