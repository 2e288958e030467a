/** What cells can hold, with the format in which a spreadsheet shows it. */
const formats = {
  text: 'General',
  number: 'General',
  date: 'dd-mmm-yy',
  // Excel shows what is meant, and an import reads it.
  days: 'General&quot;d&quot;',
  hours: 'General&quot;h&quot;',
  /** Of 100. */
  percentage: 'General&quot;%&quot;',
  amount: '#,##0',
  quantity: '#,##0.0',
  ratio: '0.00',
  /** Shares of 1. */
  percent: '0.0%',
  finePercent: '0.00%',
};

export type CellKind = keyof typeof formats;

interface Look {
  isBold?: true;
  color?: string;
  fill?: string;
  /** Of titles: how far they keep from the right edge over numbers and dates, which stand there too. */
  indent?: number;
}

const reportHeaderStyle = { isBold: true, color: 'FFFFFFFF', fill: 'FF1F2123', indent: 0 } as const;

/** How cells look, whatever they hold. */
const looks = {
  plain: {},
  title: { isBold: true, indent: 0 },
  reportTitle: reportHeaderStyle,
  /** Leaves room for the button of a filter. */
  filterTitle: { ...reportHeaderStyle, indent: 2 },
  total: { isBold: true, fill: 'FFDBE5F1' },
} satisfies Record<string, Look>;

export type CellLook = keyof typeof looks;

const lookNames = Object.keys(looks) as CellLook[];
const kinds = Object.keys(formats) as CellKind[];

/**
 * The place of a style in the list of all. A text that begins like a formula is guarded: it shall not become one when
 * somebody edits the cell.
 */
export function styleOf(look: CellLook, kind: CellKind, isGuarded = false): number {
  return (lookNames.indexOf(look) * 2 + Number(isGuarded)) * kinds.length + kinds.indexOf(kind);
}

/** The formats before it are those that every program knows. */
const firstFormat = 164;

/** The list of all styles: each look, unguarded and guarded, for each kind of cell. */
export function stylesXml(namespace: string): string {
  const all: readonly Look[] = Object.values(looks);
  const styles = all.flatMap((look, place) =>
    ['', ' quotePrefix="1"'].flatMap((guard) =>
      kinds.map((kind, format) => {
        const ids = `numFmtId="${firstFormat + format}" fontId="${place}" fillId="${look.fill ? place + 2 : 0}"`;
        const uses = 'borderId="0" xfId="0" applyNumberFormat="1" applyFont="1" applyFill="1" applyAlignment="1"';
        return `<xf ${ids} ${uses}${guard}>${alignmentXml(look, kind)}</xf>`;
      }),
    ),
  );
  const ownFormats = Object.values(formats).map(
    (code, place) => `<numFmt numFmtId="${firstFormat + place}" formatCode="${code}"/>`,
  );
  // Programs take the first two fills for these, whatever a workbook says.
  const fixedFills = ['none', 'gray125'].map((type) => `<fill><patternFill patternType="${type}"/></fill>`);
  return (
    `<styleSheet xmlns="${namespace}">` +
    listXml('numFmts', ownFormats) +
    listXml('fonts', all.map(fontXml)) +
    listXml('fills', [...fixedFills, ...all.map(fillXml)]) +
    '<borders count="1"><border><left/><right/><top/><bottom/><diagonal/></border></borders>' +
    '<cellStyleXfs count="1"><xf numFmtId="0" fontId="0" fillId="0" borderId="0"/></cellStyleXfs>' +
    listXml('cellXfs', styles) +
    '<cellStyles count="1"><cellStyle name="Normal" xfId="0" builtinId="0"/></cellStyles></styleSheet>'
  );
}

function alignmentXml({ indent }: Look, kind: CellKind): string {
  if (indent === undefined) return '';
  const side = kind === 'text' ? '' : ` horizontal="right" indent="${indent}"`;
  // On as many lines as the column needs.
  return `<alignment vertical="center" wrapText="1"${side}/>`;
}

function listXml(tag: string, items: readonly string[]): string {
  return `<${tag} count="${items.length}">${items.join('')}</${tag}>`;
}

function fontXml({ isBold, color }: Look): string {
  const paint = color ? `<color rgb="${color}"/>` : '';
  return `<font>${isBold ? '<b/>' : ''}<sz val="11"/>${paint}<name val="Calibri"/><family val="2"/></font>`;
}

function fillXml({ fill }: Look): string {
  const pattern = fill ? `patternType="solid"><fgColor rgb="${fill}"/></patternFill>` : 'patternType="none"/>';
  return `<fill><patternFill ${pattern}</fill>`;
}
