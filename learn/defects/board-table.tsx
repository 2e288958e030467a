import type { KeyboardEvent } from 'react';
import type { DefectBoard } from '../content/defect-boards';
import { DataTable } from '../pieces/data-table';
import { Markup } from '../pieces/markup';

interface BoardTableProps {
  board: DefectBoard;
  /** The places of the rows that the learner holds for defects. */
  flagged: number[];
  isSubmitted: boolean;
  onToggle: (place: number) => void;
}

/** The extract. Its rows are switches until the board is submitted; then each shows how it was judged. */
export function BoardTable({ board: { title, cols, rows }, flagged, isSubmitted, onToggle }: BoardTableProps) {
  return (
    <DataTable head={['#', ...cols]} label={title}>
      {rows.map(({ c, bad }, place) => {
        const isFlagged = flagged.includes(place);
        const judged = isSubmitted ? judgements[`${isFlagged ? 'flagged' : 'left'} ${bad ? 'defect' : 'clean'}`] : null;
        const toggling = {
          role: 'button',
          tabIndex: 0,
          'aria-pressed': isFlagged,
          onClick: () => onToggle(place),
          onKeyDown: (event: KeyboardEvent) => {
            if (event.key !== 'Enter' && event.key !== ' ') return;
            event.preventDefault();
            onToggle(place);
          },
        };
        return (
          <tr key={c[0]} className={judged?.look ?? (isFlagged ? 'sel' : undefined)} {...(!isSubmitted && toggling)}>
            <td>
              <span className="sr">{judged?.says ?? 'Row'} </span>
              {place + 1}
            </td>
            {c.map((cell, column) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: columns never move
              <td key={column}>
                {/* As a switch, a row is read without the heads of its columns. */}
                {!isSubmitted && <span className="sr">{cols[column]}: </span>}
                <Markup text={cell} />
              </td>
            ))}
          </tr>
        );
      })}
    </DataTable>
  );
}

const judgements: Record<string, { look?: string; says: string }> = {
  'flagged defect': { look: 'hit', says: 'Defect found:' },
  'flagged clean': { look: 'miss', says: 'Clean, but flagged:' },
  'left defect': { look: 'was', says: 'Defect missed:' },
  'left clean': { says: 'Clean:' },
};
