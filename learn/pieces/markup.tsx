import type { ReactNode } from 'react';

const spans = /<(b|i)>(.*?)<\/\1>|<span class="mono">(.*?)<\/span>/gs;

/**
 * A text of the course. Bold, italic and monospace spans become elements, and character entities their characters;
 * whatever else stands there is shown as it is.
 */
export function Markup({ text }: { text: string }): ReactNode {
  const parts: ReactNode[] = [];
  let end = 0;
  for (const { 0: whole, 1: Tag, 2: inner, 3: mono, index } of text.matchAll(spans)) {
    parts.push(characters(text.slice(end, index)));
    const Element = (Tag ?? 'span') as 'b' | 'i' | 'span';
    parts.push(
      <Element key={index} className={Tag ? undefined : 'mono'}>
        <Markup text={inner ?? mono} />
      </Element>,
    );
    end = index + whole.length;
  }
  return [...parts, characters(text.slice(end))];
}

/** The bare words of a text of the course, for labels. */
export function plainText(text: string): string {
  return characters(text.replaceAll(/<\/?(b|i|span)( class="mono")?>/g, ''));
}

const entities: Record<string, string> = { '&lt;': '<', '&gt;': '>', '&amp;': '&' };

function characters(text: string): string {
  return text.replaceAll(/&(lt|gt|amp);/g, (entity) => entities[entity]);
}
