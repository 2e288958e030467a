/*
 * Checks that the bytes of one line come apart into typed values, and that measures, logicals and
 * escaped texts turn into the right wording.
 */
import { expect, test } from 'vitest';
import { idsIn, ifcValueText, parseStepLine } from './step-line';

/**
 * Needs no semicolon, as the parser takes the end of the bytes for one.
 */
const parse = (text: string) => parseStepLine(Buffer.from(text), 0);

test('a line is taken apart, whatever its blanks, comments and case', () => {
  const line = parse("IfcThing ( 'a,(b);' ,\r\n#12, /* it's, */ $,*,.metre.,(1.,(-2.5E-1,.5)),(),IFCSET((#3,#4)) )");
  expect(line).toEqual({
    type: 'IFCTHING',
    values: ['a,(b);', { id: 12 }, null, null, 'METRE', [1, [-0.25, 0.5]], [], { value: [{ id: 3 }, { id: 4 }] }],
  });
  expect(idsIn(line.values)).toEqual([12, 3, 4]);
});

test.each([
  ['$', ''],
  ["IFCLABEL('')", ''],
  ['IFCLENGTHMEASURE(12.50)', '12.5'],
  ['IFCINTEGER(0)', '0'],
  ['IFCBOOLEAN(.F.)', 'false'],
  ['IFCLOGICAL(.U.)', ''],
  ["'O''Brien'", "O'Brien"],
  [String.raw`'W\X2\00E467F1\X0\nde'`, 'Wä柱nde'],
  [String.raw`'\X2\D83DDE00\X0\\X4\0001F600\X0\'`, '😀😀'],
  [String.raw`'m\X\B2'`, 'm²'],
  [String.raw`'T\S\|r \S\' 3'`, 'Tür § 3'],
  [String.raw`'\PB\\S\#ata'`, 'Łata'],
  [String.raw`'C:\\S\\X2\plans\'`, 'C:\\S\\X2\\plans\\'],
])('the text of %s is "%s"', (written, text) => {
  // The second attribute shows that the first text ended at its own quotation mark: the one in
  // `\S\'` belongs to a letter, that after `plans\` ends the text.
  const { values } = parse(`IFCTHING(${written},'next')`);
  expect(values.map(ifcValueText)).toEqual([text, 'next']);
});
