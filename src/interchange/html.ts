import { escapeHtml } from '../basics/texts';

/** Text that is markup already. All other text that enters a page is escaped. */
export interface Markup {
  readonly markup: string;
}

/** Takes the next part of a page. */
export type WriteMarkup = (part: Markup) => void;

export type Content = Markup | readonly Markup[] | string | number | null | undefined;

/** Writes markup, such as html`<td>${name}</td>`. A missing value leaves nothing. */
export function html(written: TemplateStringsArray, ...contents: Content[]): Markup {
  let markup = written[0];
  for (const [place, content] of contents.entries()) markup += markupOf(content) + written[place + 1];
  return { markup };
}

function markupOf(content: Content): string {
  if (content == null) return '';
  if (typeof content !== 'object') return escapeHtml(String(content));
  return 'markup' in content ? content.markup : content.map(({ markup }) => markup).join('');
}
