/*
 * Checks the guide reader and the text renderer, first on small samples and then on the real
 * pages. The last test joins the two: what readGuide yields is rendered by GuideText and searched
 * for Markdown that neither has consumed.
 */
import { readFileSync } from 'node:fs';
import { createElement } from 'react';
import { renderToStaticMarkup } from 'react-dom/server';
import { expect, test } from 'vitest';
import { GuideText } from './guide-text';
import { readGuide } from './read-guide';

/**
 * The blank line inside the code block and the heading after the end mark matter: the first must
 * not split the block, the second must not appear.
 */
const page = `# Sharing

Broken
lines.

> **Try it**
> first.

1. One
   step.
2. Two.

| a | b |
|---|---|
| \`c\` | d |

\`\`\`sh
one

two
\`\`\`

<!-- The application shows this page up to here. -->

## For others
`;

test('a page is read in its parts, up to what is for those who build the application', () => {
  expect(readGuide(page)).toEqual({
    title: 'Sharing',
    blocks: [
      { kind: 'paragraph', text: 'Broken lines.' },
      { kind: 'note', text: '**Try it** first.' },
      { kind: 'steps', items: ['One step.', 'Two.'] },
      {
        kind: 'table',
        rows: [
          ['a', 'b'],
          ['`c`', 'd'],
        ],
      },
      { kind: 'code', text: 'one\n\ntwo' },
    ],
  });
});

const htmlOf = (text: string) => renderToStaticMarkup(createElement(GuideText, { text }));

test('a text shows its marks, opens only web pages, and takes nothing for HTML', () => {
  expect(htmlOf('**Add `x`** [here](https://a.example/) or [there](../README.md) <img>')).toBe(
    '<b>Add <code>x</code></b> <a class="link" href="https://a.example/" target="_blank" rel="noreferrer">here</a> or there &lt;img&gt;',
  );
});

test.each(['CLOUD_STORAGE', 'SERVER'])('no mark of %s is left unread', (name) => {
  const { title, blocks } = readGuide(readFileSync(`docs/${name}.md`, 'utf8'));
  const texts = blocks.flatMap((block) => {
    // Code is shown raw, so marks in it are legitimate.
    if (block.kind === 'code') return [];
    if (block.kind === 'table') return block.rows.flat();
    return 'items' in block ? block.items : [block.text];
  });
  // Code elements go together with their content, other tags alone, which leaves the words a
  // reader sees outside code.
  const shown = [title, ...texts].map((text) => htmlOf(text).replaceAll(/<code>.*?<\/code>|<[^>]+>/g, ''));
  expect(shown.filter((text) => /[`|]|\*\*|\]\(|!\[|^(#|- |\d+\. )|&lt;/.test(text))).toEqual([]);
});
