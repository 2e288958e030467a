/*
 * Turns the content records of a lesson into elements. Blocks maps over the list and Block picks
 * the rendering by the key that a record carries, such as p for a paragraph or tbl for a table.
 * Running text, list items, table cells and formulas go through Markup, while headings and table
 * heads are passed on as they are.
 */
import type { LessonBlock } from '../content/records';
import { Infographic } from '../figures/infographic';
import { Callout, type CalloutKind } from '../pieces/callout';
import { DataTable } from '../pieces/data-table';
import { Markup } from '../pieces/markup';
import { CalculatorFrame } from './calculator-frame';

/** The content of a lesson or a brief, in reading order. */
export function Blocks({ blocks }: { blocks: LessonBlock[] }) {
  // biome-ignore lint/suspicious/noArrayIndexKey: content never moves
  return blocks.map((block, place) => <Block key={place} block={block} />);
}

/**
 * The tests for named keys come first, since the last branch takes whatever is left to be a
 * callout.
 */
function Block({ block }: { block: LessonBlock }) {
  if ('h' in block) return <h2>{block.h}</h2>;
  if ('p' in block) {
    return (
      <p>
        <Markup text={block.p} />
      </p>
    );
  }
  if ('ul' in block) {
    return (
      <ul>
        <Items texts={block.ul} />
      </ul>
    );
  }
  if ('ol' in block) {
    return (
      <ol>
        <Items texts={block.ol} />
      </ol>
    );
  }
  if ('tbl' in block) {
    const [head, rows] = block.tbl;
    // The joined cells are the React key of a row, so two rows of one table must not have the same
    // texts.
    return (
      <DataTable head={head}>
        {rows.map((row) => (
          <tr key={row.join()}>
            {row.map((cell, column) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: columns never move
              <td key={column}>
                <Markup text={cell} />
              </td>
            ))}
          </tr>
        ))}
      </DataTable>
    );
  }
  if ('fx' in block) {
    return (
      <pre className="fx">
        <Markup text={block.fx} />
      </pre>
    );
  }
  if ('ig' in block) return <Infographic id={block.ig} />;
  if ('w' in block) return <CalculatorFrame id={block.w} />;
  if ('say' in block) {
    const [speaker, quotation] = block.say;
    return (
      <Callout kind="say" title={speaker}>
        <q>
          <Markup text={quotation} />
        </q>
      </Callout>
    );
  }
  // The single key of the record is the kind and its value the pair of title and text: { def:
  // ['Float', 'Spare time'] } gives a callout of kind def with the title Float.
  const [[kind, [title, text]]] = Object.entries(block) as [CalloutKind, [string, string]][];
  return (
    <Callout kind={kind} title={title}>
      <p>
        <Markup text={text} />
      </p>
    </Callout>
  );
}

/**
 * The text serves as the key, so the items of one list must differ.
 */
function Items({ texts }: { texts: string[] }) {
  return texts.map((text) => (
    <li key={text}>
      <Markup text={text} />
    </li>
  ));
}
