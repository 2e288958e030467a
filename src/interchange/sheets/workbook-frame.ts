/*
 * Builds the small XML parts that tie a workbook's sheets together: content types, relationships,
 * properties, the sheet list and styles. A sheet's place in the array is the shared key, from
 * which its path, sheet number, relationship id and the scope of its defined names are all
 * derived. The sheet XML itself is written elsewhere under the path from `sheetPath`, so both
 * sides must use the same order.
 */
import { escapeXml } from '../xml';
import { stylesXml } from './cell-styles';

export const xmlHead = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>\n';

const main = 'http://schemas.openxmlformats.org/spreadsheetml/2006/main';
const documents = 'http://schemas.openxmlformats.org/officeDocument/2006/relationships';
/**
 * A common stem, not a namespace by itself: each use appends its own ending, such as
 * "/content-types" or "/relationships".
 */
const packages = 'http://schemas.openxmlformats.org/package/2006';
const sheetTypes = 'application/vnd.openxmlformats-officedocument.spreadsheetml';

/** By this, an import knows our own workbooks. */
export const ownCreator = 'Vantrel 4D';

interface SheetEntry {
  name: string;
  /** The cells that can be filtered, as in "A1:J20". */
  filter?: string | undefined;
}

/** The path of a sheet in the archive, by its place in the workbook from 0. */
export function sheetPath(place: number): string {
  return `xl/worksheets/sheet${place + 1}.xml`;
}

/** Everything in a workbook but its sheets, by the path in the archive. */
export function fixedParts(sheets: readonly SheetEntry[]): [path: string, text: string][] {
  const places = [...sheets.keys()];
  // Keeps the 19 characters up to the seconds, dropping the milliseconds and the "Z", which the
  // template below puts back.
  const now = new Date().toISOString().slice(0, 19);
  // Targets in the workbook's relationships are relative to "xl/", hence the prefix cut from the
  // sheet paths. Sheets must come before the styles there: with three sheets they get rId1 to
  // rId3, which the sheet list refers to, and the styles get rId4.
  const parts = {
    '[Content_Types].xml':
      `<Types xmlns="${packages}/content-types">` +
      '<Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/>' +
      `<Override PartName="/xl/workbook.xml" ContentType="${sheetTypes}.sheet.main+xml"/>` +
      places
        .map((place) => `<Override PartName="/${sheetPath(place)}" ContentType="${sheetTypes}.worksheet+xml"/>`)
        .join('') +
      `<Override PartName="/xl/styles.xml" ContentType="${sheetTypes}.styles+xml"/>` +
      '<Override PartName="/docProps/core.xml" ContentType="application/vnd.openxmlformats-package.core-properties+xml"/>' +
      '</Types>',
    '_rels/.rels': relationships([
      [`${documents}/officeDocument`, 'xl/workbook.xml'],
      [`${packages}/relationships/metadata/core-properties`, 'docProps/core.xml'],
    ]),
    'docProps/core.xml':
      `<cp:coreProperties xmlns:cp="${packages}/metadata/core-properties" xmlns:dc="http://purl.org/dc/elements/1.1/" ` +
      'xmlns:dcterms="http://purl.org/dc/terms/" xmlns:xsi="http://www.w3.org/2001/XMLSchema-instance">' +
      `<dc:creator>${ownCreator}</dc:creator>` +
      `<dcterms:created xsi:type="dcterms:W3CDTF">${now}Z</dcterms:created></cp:coreProperties>`,
    'xl/_rels/workbook.xml.rels': relationships([
      ...places.map((place): [string, string] => [`${documents}/worksheet`, sheetPath(place).replace('xl/', '')]),
      [`${documents}/styles`, 'styles.xml'],
    ]),
    'xl/workbook.xml':
      `<workbook xmlns="${main}" xmlns:r="${documents}"><bookViews><workbookView/></bookViews><sheets>` +
      sheets
        .map(({ name }, place) => `<sheet name="${escapeXml(name)}" sheetId="${place + 1}" r:id="rId${place + 1}"/>`)
        .join('') +
      `</sheets>${hiddenNames(sheets)}</workbook>`,
    'xl/styles.xml': stylesXml(main),
  };
  return Object.entries(parts).map(([path, text]) => [path, xmlHead + text]);
}

/** By hidden names, Excel finds the cells of a filter, and the titles that each printed page repeats. */
function hiddenNames(sheets: readonly SheetEntry[]): string {
  const names = sheets.flatMap(({ name, filter }, place) => {
    const nameOf = (id: string, cells: string, look = '') => {
      // Quotes in the name are doubled, and each run of letters or digits gets a dollar sign to
      // make it absolute: "A1:J20" becomes "$A$1:$J$20", and "1:1" becomes "$1:$1".
      const area = `'${name.replaceAll("'", "''")}'!${cells.replace(/[A-Z]+|\d+/g, '$$$&')}`;
      // `localSheetId` counts from 0, unlike `sheetId` in the sheet list, which starts at 1.
      return `<definedName name="_xlnm.${id}" localSheetId="${place}"${look}>${escapeXml(area)}</definedName>`;
    };
    return [filter ? nameOf('_FilterDatabase', filter, ' hidden="1"') : '', nameOf('Print_Titles', '1:1')];
  });
  return `<definedNames>${names.join('')}</definedNames>`;
}

function relationships(targets: [type: string, path: string][]): string {
  // Ids follow the order of the targets, from rId1, so reordering a list changes what an id points
  // to.
  const entries = targets.map(
    ([type, path], index) => `<Relationship Id="rId${index + 1}" Type="${type}" Target="${path}"/>`,
  );
  return `<Relationships xmlns="${packages}/relationships">${entries.join('')}</Relationships>`;
}
