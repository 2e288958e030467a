/** Cells from the clipboard: separated by tabs, rows by line breaks; quoted cells may hold both. */
export function parseTabText(text: string): string[][] {
  return Array.from(textRows(text, '\t'), ([row]) => row);
}

/** The rows of a text whose cells end at a separator, each with the share of the text that has been read by then. */
export function* textRows(text: string, separator: ',' | ';' | '\t'): Generator<[row: string[], share: number], void> {
  const cell = new RegExp(
    String.raw`(?:"([^"]*(?:""[^"]*)*)(?:"|$))?([^${separator}\r\n]*)(${separator}|\r\n|\n|\r|$)`,
    'y',
  );
  let row: string[] = [];
  while (cell.lastIndex < text.length) {
    const [, quoted = '', plain, end] = cell.exec(text)!;
    row.push(quoted.replaceAll('""', '"') + plain);
    if (end === separator && cell.lastIndex < text.length) continue;
    if (end === separator) row.push('');
    yield [row, cell.lastIndex / text.length];
    row = [];
  }
}

/** Cells as text that spreadsheets take from the clipboard. */
export function toTabText(rows: readonly (readonly string[])[]): string {
  const quoted = (cell: string) => (/[\t\r\n"]/.test(cell) ? `"${cell.replaceAll('"', '""')}"` : cell);
  return rows.map((row) => row.map(quoted).join('\t')).join('\r\n');
}
