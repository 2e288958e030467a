import { SaxesParser } from 'saxes';
import type { Steps } from '../basics/steps';

/** The children of an element by their name: the text of one without children of its own, a list of those that repeat. */
export type XmlElement = Map<string, XmlNode | XmlNode[]>;
type XmlNode = string | XmlElement;

/** Who takes the items of the lists right under the root, by the name of such an item. */
type ItemReaders = ReadonlyMap<string, (item: XmlElement) => void>;

/** Characters or bytes that are read in one step: some hundredths of a second. */
const stepLength = 1_000_000;

/**
 * Reads a document, as text or in UTF-8, without its attributes, telling after each step what share is done. Throws
 * when it is not well-formed. Entities that it defines count as undefined, so nothing is ever fetched or expanded.
 * Items that have a reader go to it one by one and are not kept, which saves a large file most of its time and memory.
 */
export function* parseXmlInSteps(xml: string | Uint8Array, readers?: ItemReaders): Steps<XmlElement> {
  const parser = new SaxesParser();
  /** The elements that are open, outermost first; null for one that has no children so far. */
  const open: (XmlElement | null)[] = [new Map()];
  let text = '';
  const addText = (more: string) => {
    text += more;
  };
  parser.on('text', addText);
  parser.on('cdata', addText);
  parser.on('opentag', () => {
    open.push(null);
    text = '';
  });
  parser.on('closetag', ({ name }) => {
    const node = open.pop() ?? text.trim();
    const parent = open.at(-1) ?? new Map();
    open[open.length - 1] = parent;
    const read = open.length === 3 && readers?.get(name);
    if (read && typeof node !== 'string') return read(node);
    const earlier = parent.get(name);
    if (Array.isArray(earlier)) earlier.push(node);
    else parent.set(name, earlier === undefined ? node : [earlier, node]);
  });
  parser.on('error', (cause) => {
    throw new Error(`The XML in the file is cut off or damaged (${cause.message.replace(/\.$/, '')}).`, { cause });
  });

  const decoder = new TextDecoder();
  for (let from = 0; from < xml.length; from += stepLength) {
    const slice = xml.slice(from, from + stepLength);
    const part = typeof slice === 'string' ? slice : decoder.decode(slice, { stream: true });
    parser.write(from === 0 ? part.trimStart() : part);
    yield Math.min(1, (from + stepLength) / xml.length);
  }
  parser.close();
  return open[0]!;
}

/** The text of a child; empty when there is none. */
export function childText(element: XmlElement | undefined, name: string): string {
  const child = element?.get(name);
  const first = Array.isArray(child) ? child[0] : child;
  return typeof first === 'string' ? first : '';
}

/** The children of one name that have children of their own, however many there are. */
export function children(element: XmlElement | undefined, name: string): XmlElement[] {
  const found = element?.get(name) ?? [];
  return (Array.isArray(found) ? found : [found]).filter((child) => typeof child !== 'string');
}

export function child(element: XmlElement | undefined, name: string): XmlElement | undefined {
  return children(element, name)[0];
}

/** What may stand in an element; with nothing or the empty text, the element is left out. */
type XmlValue = string | number | null | undefined;

/** Writes elements one to a line, indented by their depth. */
export class XmlWriter {
  readonly out: string[] = [];
  #depth = 0;

  open(tag: string): void {
    this.#line(`<${tag}>`);
    this.#depth++;
  }

  close(tag: string): void {
    this.#depth--;
    this.#line(`</${tag}>`);
  }

  el(tag: string, value: XmlValue): void {
    const text = typeof value === 'string' ? escapeXml(value) : (value ?? '');
    if (text !== '') this.#line(`<${tag}>${text}</${tag}>`);
  }

  /** Several elements, in the order given. */
  els(values: Record<string, XmlValue>): void {
    for (const tag in values) this.el(tag, values[tag]);
  }

  /** An element that holds plain ones, and after them whatever else is written meanwhile. */
  group(tag: string, values: Record<string, XmlValue>, writeMore?: () => void): void {
    this.open(tag);
    this.els(values);
    writeMore?.();
    this.close(tag);
  }

  /** Takes the lines written so far out as one text. */
  takeText(): string {
    return [...this.out.splice(0), ''].join('\n');
  }

  #line(text: string): void {
    this.out.push('  '.repeat(this.#depth) + text);
  }
}

const entities: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' };

/** Control characters but for tabs and line breaks are dropped: a single one would make the whole file unreadable. */
export function escapeXml(text: string): string {
  return text.replace(/[&<>"\p{Cs}\ufffe\uffff]|[^\P{Cc}\t\n\r]/gu, (character) => entities[character] ?? '');
}
