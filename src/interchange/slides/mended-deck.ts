import { strFromU8, strToU8, unzipSync, zipSync } from 'fflate';
import { dashedLines } from './chart-data';

/**
 * A deck of the library as its format wants it. Programs that go by the letter would offer to repair the original: it has
 * elements where none may stand, gives numbers twice, and lists parts that are not there.
 */
export function mendedDeck(deck: Uint8Array): Uint8Array<ArrayBuffer> {
  const files = unzipSync(deck, { filter: ({ name }) => !name.endsWith('/') });
  const change = (path: string, mend: (xml: string) => string) => {
    files[path] = strToU8(mend(strFromU8(files[path])));
  };
  const changeAll = (pattern: RegExp, mend: (xml: string) => string) => {
    for (const path of Object.keys(files).filter((path) => pattern.test(path))) change(path, mend);
  };
  change('[Content_Types].xml', (xml) =>
    xml.replace(/<Override PartName="\/(.*?)".*?\/>/g, (entry, path) => (path in files ? entry : '')),
  );
  change('ppt/presentation.xml', (xml) =>
    xml.replace(/(<p:sldIdLst>.*<\/p:sldIdLst>)(<p:notesMasterIdLst>.*<\/p:notesMasterIdLst>)/, '$2$1'),
  );
  changeAll(/^ppt\/slideMasters\/slideMaster\d+\.xml$/, (xml) => xml.replace('<a:t>null</a:t>', '<a:t>‹#›</a:t>'));
  changeAll(/^ppt\/slides\/slide\d+\.xml$/, (xml) => {
    let shapes = 0;
    return xml.replace(/<p:cNvPr id="\d+"/g, () => `<p:cNvPr id="${++shapes}"`);
  });
  changeAll(/^ppt\/charts\/chart\d+\.xml$/, (xml) =>
    xml
      .replaceAll('<c:lineChart>', '<c:lineChart><c:grouping val="standard"/>')
      .replaceAll('<c:invertIfNegative val="0"/>', '')
      .replace(/(<c:dLbls>(?:(?!<c:dLbls>).)*<\/c:dLbls>)(<c:marker>.*?<\/c:marker>)/gs, '$2$1')
      .replace(/(<c:noMultiLvlLbl val="\d"\/>)\s*(<c:tickLblSkip val="\d+"\/>)/g, '$2$1')
      // Without their lines, areas that lie upon each other cannot be told apart.
      .replace(
        /<a:solidFill><a:srgbClr val="(\w+)"><a:alpha .*?<\/a:solidFill>/g,
        '$&<a:ln w="28575"><a:solidFill><a:srgbClr val="$1"/></a:solidFill></a:ln>',
      )
      // The library has one dash for all lines of a chart.
      .replace(
        /<c:ser>(?:(?!<c:ser>).)*?<c:v>([^<]*)<\/c:v>(?:(?!<c:ser>).)*?<a:prstDash val="solid"\/>/gs,
        (line, name) =>
          dashedLines.test(name) ? line.replace('<a:prstDash val="solid"/>', '<a:prstDash val="sysDash"/>') : line,
      )
      // A third axis is for charts with depth.
      .replace(/((?:<c:axId val="\d+"\/>){2})<c:axId val="\d+"\/>/g, '$1'),
  );
  return zipSync(files);
}
