/*
 * Checks the page rule for the style sheet and the filling of tokens in headers and footers.
 */
import { expect, test } from 'vitest';
import { at, exampleProject } from '../../core/schedule/example-project.fixture';
import { loadPageSetup, pageText, paperRule } from './page-setup';

test('paper that browsers do not know by name is given in lengths, turned for landscape', () => {
  const setup = loadPageSetup();
  // The default orientation, landscape, puts the longer side first.
  expect(paperRule({ ...setup, size: 'A1' })).toContain('size: 841mm 594mm;');
  expect(paperRule({ ...setup, size: 'Tabloid', orientation: 'portrait' })).toContain('size: 11in 17in;');
});

test('header and footer name project, data date and page, whatever the project is called', () => {
  const project = exampleProject({}, [], { projectCode: 'B-1', projectName: '$& Tower', dataDate: at('2026-03-02') });
  // As a plain replacement string, "$&" would insert the matched "{project}". Only the first token
  // is filled in.
  expect(pageText('{project} / {project}', project, 3)).toBe('B-1 – $& Tower / {project}');
  expect(pageText('Data date {datadate} · Page {page}', project, 3)).toBe('Data date 02-Mar-26 · Page 3');
  // The part about the data date goes together with its separator.
  expect(pageText('Data date {datadate} · Page {page}', { ...project, dataDate: null }, 3)).toBe('Page 3');
});
