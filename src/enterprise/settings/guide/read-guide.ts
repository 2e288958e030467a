/** A part of a guide: the few forms that the pages in `docs/` use. */
export type GuideBlock =
  | { kind: 'heading' | 'paragraph' | 'note' | 'code'; text: string }
  | { kind: 'steps' | 'points'; items: string[] }
  | { kind: 'table'; rows: string[][] };

interface Guide {
  title: string;
  blocks: GuideBlock[];
}

/** What follows it on a page is for those who build the application, and is not shown in it. */
const endMark = '<!-- The application shows this page up to here. -->';

/** Reads a page of `docs/`, which begins with its title. */
export function readGuide(page: string): Guide {
  const [title, ...parts] = partsOf(page.split(endMark)[0]);
  return { title: title.replace(/^# /, ''), blocks: parts.map(blockOf) };
}

/** Empty lines part them, but not within code. */
function partsOf(page: string): string[] {
  return page.trim().match(/^```[\s\S]*?^```$|^.+(?:\n.+)*/gm) ?? [];
}

function blockOf(part: string): GuideBlock {
  if (part.startsWith('```')) return { kind: 'code', text: part.replace(/^.*\n/, '').replace(/\n```$/, '') };
  if (part.startsWith('#')) return { kind: 'heading', text: part.replace(/^#+ /, '') };
  if (part.startsWith('>')) return { kind: 'note', text: joined(part.replaceAll(/^> ?/gm, '')) };
  if (part.startsWith('|')) return { kind: 'table', rows: rowsOf(part) };
  if (part.startsWith('- ')) return { kind: 'points', items: itemsOf(part, /^- /m) };
  if (part.startsWith('1. ')) return { kind: 'steps', items: itemsOf(part, /^\d+\. /m) };
  return { kind: 'paragraph', text: joined(part) };
}

/** Lines are broken for whoever reads the page as a text. */
function joined(lines: string): string {
  return lines.trim().replaceAll(/\s*\n\s*/g, ' ');
}

function itemsOf(part: string, mark: RegExp): string[] {
  return part.split(mark).slice(1).map(joined);
}

/** The second line only parts the head from the rest. */
function rowsOf(part: string): string[][] {
  const cellsOf = (line: string) => line.split('|').slice(1, -1).map(joined);
  return part.split('\n').map(cellsOf).toSpliced(1, 1);
}
