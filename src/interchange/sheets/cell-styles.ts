/** What cells can hold, with the format in which a spreadsheet shows it. */
const formats = {
  text: 'General',
  number: 'General',
  date: 'dd-mmm-yy',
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
  alignment?: string;
}

/** On as many lines as the column needs. */
const wrapped = 'vertical="center" wrapText="1"';
const right = `horizontal="right" ${wrapped}`;
const reportHeaderStyle = { isBold: true, color: 'FFFFFFFF', fill: 'FF1F2123' } as const;

/** How cells look, whatever they hold. Titles over numbers and dates stand on the right, as these do. */
const looks = {
  plain: {},
  title: { isBold: true, alignment: wrapped },
  rightTitle: { isBold: true, alignment: right },
  reportTitle: { ...reportHeaderStyle, alignment: wrapped },
  rightReportTitle: { ...reportHeaderStyle, alignment: right },
  /** Leaves room for the button of a filter. */
  rightFilterTitle: { ...reportHeaderStyle, alignment: `${right} indent="2"` },
  total: { isBold: true, fill: 'FFDBE5F1' },
} satisfies Record<string, Look>;

export type CellLook = keyof typeof looks;

const lookNames = Object.keys(looks) as CellLook[];
const formatCodes = [...new Set(Object.values(formats))];

/**
 * The place of a style in the list of all. The first, 0, need not be named. A text that begins like a formula is guarded:
 * it shall not become one when somebody edits the cell.
 */
export function styleOf(look: CellLook, kind: CellKind, isGuarded = false): number {
  const place = lookNames.indexOf(look) * 2 + Number(isGuarded);
  return place * formatCodes.length + formatCodes.indexOf(formats[kind]);
}

/** The list of all styles: each look, unguarded and guarded, with each format. */
export function stylesXml(namespace: string): string {
  const all: readonly Look[] = Object.values(looks);
  const styles = all.flatMap(({ fill, alignment }, font) =>
    ['', ' quotePrefix="1"'].flatMap((guard) =>
      formatCodes.map((_, place) => {
        const ids = `numFmtId="${formatId(place)}" fontId="${font}" fillId="${fill ? font + 2 : 0}"`;
        const uses = 'borderId="0" xfId="0" applyNumberFormat="1" applyFont="1" applyFill="1" applyAlignment="1"';
        return `<xf ${ids} ${uses}${guard}>${alignment ? `<alignment ${alignment}/>` : ''}</xf>`;
      }),
    ),
  );
  const ownFormats = formatCodes.map((code, place) => `<numFmt numFmtId="${formatId(place)}" formatCode="${code}"/>`);
  // Programs take the first two fills for these, whatever a workbook says.
  const fixedFills = ['none', 'gray125'].map((type) => `<fill><patternFill patternType="${type}"/></fill>`);
  return (
    `<styleSheet xmlns="${namespace}">` +
    listXml('numFmts', ownFormats.slice(1)) +
    listXml('fonts', all.map(fontXml)) +
    listXml('fills', [...fixedFills, ...all.map(fillXml)]) +
    '<borders count="1"><border><left/><right/><top/><bottom/><diagonal/></border></borders>' +
    '<cellStyleXfs count="1"><xf numFmtId="0" fontId="0" fillId="0" borderId="0"/></cellStyleXfs>' +
    listXml('cellXfs', styles) +
    '<cellStyles count="1"><cellStyle name="Normal" xfId="0" builtinId="0"/></cellStyles></styleSheet>'
  );
}

/** The general format is number 0; own ones begin with 164. */
function formatId(place: number): number {
  return place === 0 ? 0 : 163 + place;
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
