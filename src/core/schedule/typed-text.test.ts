/*
 * Pins down which typed texts become a date, a number or an amount, and which give null. Apart
 * from dates, the parsers build on each other: a price goes through the amount field, that through
 * money, then a quantity, then the plain number, so a refusal lower down reaches the callers
 * above.
 */
import { expect, test } from 'vitest';
import { parseDateText } from '../../basics/dates';
import { at } from './example-project.fixture';
import { parseAmountText, parseMoney, parseNumber, parsePrice, parseQuantity } from './typed-text';

test('dates are read in their fixed forms only', () => {
  const day = at('2026-03-31');
  for (const text of ['2026-03-31', '31-Mar-26', '31-mar-2026', ' 2026-03-31 ']) expect(parseDateText(text)).toBe(day);
  expect(parseDateText('2026-03-31T08:30')).toBe(at('2026-03-31 08:30'));
  for (const text of ['', '31/03/2026', '2026-02-30', '31-Foo-26', 'next week']) expect(parseDateText(text)).toBeNull();
});

test('a comma is taken for thousands only where it can be that', () => {
  expect(['1,200', '1 200.5', '-3', '.5', '12,345,678'].map(parseNumber)).toEqual([1200, 1200.5, -3, 0.5, 12345678]);
  // The first group before a comma must begin with 1 to 9, so "0,125" is refused; 400 nines have
  // the right form but exceed what a number can hold.
  for (const text of ['7,5', '1,20', '0,125', '', '-', '5d', '1.2.3', '1e3', '9'.repeat(400)])
    expect(parseNumber(text)).toBeNull();
});

test('a figure as other countries write it is read where it can mean only one number', () => {
  const prices = ['12,5', '12,50 €', '1.234,50', 'R$ 1.234.567,891', '1.234.567', '1 234,5', "1'234.50", '0,125'];
  expect(prices.map(parsePrice)).toEqual([12.5, 12.5, 1234.5, 1234567.891, 1234567, 1234.5, 1234.5, 0.125]);
  for (const text of ['1.23,5', '1.2345,6', '12.34.567', "5'6", '0.125,5']) expect(parsePrice(text)).toBeNull();
});

test('amounts keep their sign and their multiple', () => {
  // In "Rs.500" the point follows a letter and belongs to the words, which gives 500 and not 0.5.
  const amounts = ['$1,200.50', '-$5', '$-5', 'Rs.500', '1200 EUR', '€2M', '3.5k', '2 mn USD', 'none', '7,5'];
  expect(amounts.map(parseMoney)).toEqual([1200.5, -5, -5, 500, 1200, 2e6, 3500, 2e6, null, null]);
  expect(parseQuantity('about 8 Weeks')).toEqual({ value: 8, unit: 'weeks' });
  // The number found is 5, and the digits left over in "-10 days" rule the text out.
  expect(parseQuantity('5-10 days')).toBeNull();
});

test('a field for an amount takes no digits as 0, and refuses what could mean another amount', () => {
  const readable = ['', 'none', '2.5M', '12,345.67', '-500'];
  expect(readable.map(parseAmountText)).toEqual([0, 0, 2.5e6, 12345.67, -500]);
  for (const text of ['1,5', '(500)', '(5', '3 crates', '9'.repeat(400)]) expect(parseAmountText(text)).toBeNull();
});
