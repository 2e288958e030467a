const byText = new Intl.Collator('en');
const byNumbersToo = new Intl.Collator('en', { numeric: true });

/** Compares two texts as lists of codes are sorted. */
export const compareText = byText.compare;

/** Compares two texts as the user's own language sorts them. */
export const compareLocalText = new Intl.Collator().compare;

/**
 * Compares two texts in natural order, where A2 comes before A10. Most codes of a list begin alike and go on with
 * letters or numbers; these are told apart without the collator, which is many times slower.
 */
export function compareNatural(a: string, b: string): number {
  const shorter = Math.min(a.length, b.length);
  let i = 0;
  while (i < shorter && a.charCodeAt(i) === b.charCodeAt(i)) i++;
  if (i === a.length || i === b.length) return a.length - b.length;
  const first = a.charCodeAt(i);
  const second = b.charCodeAt(i);
  if (isDigit(first) || isDigit(second)) {
    let start = i;
    while (start > 0 && isDigit(a.charCodeAt(start - 1))) start--;
    const endOfFirst = numberEnd(a, i);
    const endOfSecond = numberEnd(b, i);
    // Numbers without leading zeros: the longer one is the larger, and of equal length the first digit decides.
    const isPlain = a.charCodeAt(start) !== zero && b.charCodeAt(start) !== zero;
    if (isPlain && endOfFirst > start && endOfSecond > start) return endOfFirst - endOfSecond || first - second;
  } else {
    const letter = letterOf(first);
    const other = letterOf(second);
    if (letter > 0 && other > 0 && letter !== other) return letter - other;
  }
  return byNumbersToo.compare(a, b);
}

/** A text as every file can hold it: of control characters, only line feeds stay. */
export function plainText(text: string): string {
  return text.replaceAll('\r\n', '\n').replace(/[^\P{Cc}\n]+|[\p{Cs}\ufffe\uffff]/gu, ' ');
}

/** A text without its line breaks: a blank stands for each, and for the blanks around it. */
export function onOneLine(text: string): string {
  return text.replace(/\s+/g, (blanks) => (blanks.includes('\n') ? ' ' : blanks));
}

/** What planners call a record: by its code as long as it has no name. */
export function nameOrCode({ name, code = '' }: { name: string; code?: string }): string {
  return name || code;
}

/** A record by code and name; once where both are the same, as resources from other programs often have it. */
export function codeAndName({ code, name }: { code: string; name: string }, between = ' – '): string {
  return [...new Set([code, name])].filter(Boolean).join(between);
}

const htmlEntities: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' };

/** A text as it must be written to stand for itself in a web page. */
export function escapeHtml(text: string): string {
  return text.replace(/[&<>"']/g, (character) => htmlEntities[character]);
}

const zero = 48;

function isDigit(code: number): boolean {
  return code >= zero && code < zero + 10;
}

function numberEnd(text: string, from: number): number {
  let end = from;
  while (end < text.length && isDigit(text.charCodeAt(end))) end++;
  return end;
}

/** The place of a plain letter in the alphabet, whatever its case; 0 for any other character. */
function letterOf(code: number): number {
  const letter = code | 32;
  return letter >= 97 && letter <= 122 ? letter - 96 : 0;
}

/** A text as a sentence or a heading begins with it. */
export function withCapital(text: string): string {
  return text.charAt(0).toUpperCase() + text.slice(1);
}

/**
 * A number with the word that fits it: "1 activity", "3 activities". Numbers may come as they are to be written, such as
 * "1,250". Only words whose plural has a form of its own, and phrases that go on after the noun, need both.
 */
export function counted(count: number | string, one: string, many = pluralOf(one)): string {
  return `${count} ${nounFor(count, one, many)}`;
}

/** What some lists have lost: "3 of 12 links and 1 split". Of a list that is empty now it tells the number alone. */
export function lossOf(lists: readonly (readonly [before: number, left: number, noun: string])[]): string {
  return lists
    .filter(([before, left]) => left < before)
    .map(([before, left, noun]) => (left > 0 ? `${before - left} of ` : '') + counted(before, noun))
    .join(' and ');
}

/** The word that fits a number which stands elsewhere, such as in a field. */
export function nounFor(count: number | string, one: string, many = pluralOf(one)): string {
  return /^[+-]?1$/.test(`${count}`) ? one : many;
}

function pluralOf(word: string): string {
  return /[^aeiou]y$/.test(word) ? `${word.slice(0, -1)}ies` : `${word}s`;
}

/** A share from 0 to 1 in whole percent: "87%". */
export function wholePercent(share: number): string {
  return `${Math.round(share * 100)}%`;
}

/** What is being done, with how far it is: "Reading… 87%". It never says 100%: something may still have to be written. */
export function withProgress(work: string, share: number): string {
  return `${work} ${Math.min(99, Math.floor(share * 100))}%`;
}

/** A prefix with the first number, from a given one on, that makes a text which is not taken yet: "R4". */
export function firstFree(prefix: string, from: number, taken: Iterable<string>, step = 1): string {
  const inUse = taken instanceof Set ? taken : new Set(taken);
  let number = from;
  while (inUse.has(prefix + number)) number += step;
  return prefix + number;
}

/** A text as a part of a file name: whatever is no plain letter, digit, "_" or "-" becomes "_". */
export function fileNamePart(text: string): string {
  return text.replace(/[^\w-]+/g, '_');
}

/** What ends a list that is cut. */
export function andMore(count: number): string {
  return `… and ${count} more`;
}

/** A sentence has room for this many. */
const mostListed = 12;

/** "3: A, B, C"; of a long list, the first few. */
export function countedList(texts: readonly string[], separator: string): string {
  if (texts.length === 0) return 'none';
  const first = texts.slice(0, mostListed).join(separator);
  return `${texts.length}: ${first}${texts.length > mostListed ? '…' : ''}`;
}

/** "North, South and 3 more": at most five names, and only as many as a number of letters take. */
export function fewOf(values: readonly string[], room = Infinity): string {
  const most = Math.min(values.length, 5);
  let named = 1;
  while (named < most && values.slice(0, named + 1).join(', ').length <= room) named++;
  const others = values.length - named;
  return values.slice(0, named).join(', ') + (others > 0 ? ` and ${others} more` : '');
}
