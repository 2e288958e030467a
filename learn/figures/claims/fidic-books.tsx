/*
 * Puts the FIDIC books side by side and, under them, a table of clause numbers in two editions
 * beside a panel on the deadline for notices. Both arrays are plain data, and their order is the
 * order on the page. The title counts books and clauses in words, so adding or removing an entry
 * means changing it as well. The text of the panel does not depend on the arrays.
 */
import { Bar, Box, Card, Figure, type Ink, Lines, T } from '../kit';

const books: { name: string; color: Ink; lines: string[] }[] = [
  { name: 'FIDIC Red Book', color: 'red', lines: ['Construction', 'The employer designs'] },
  { name: 'FIDIC Yellow Book', color: 'amb', lines: ['Plant and design-build', 'The contractor designs'] },
  { name: 'FIDIC Silver Book', color: 'vio', lines: ['EPC or turnkey: contractor', 'bears almost all of the risk'] },
];

/**
 * Clause numbers are strings, printed as written: old fills the 1999 column, recent the 2017 one.
 * Extension of time, for example, moves from 8.4 to 8.5, while Programme keeps 8.3.
 */
const clauses: { old: string; recent: string; subject: string; isVital?: true }[] = [
  { old: '8.3', recent: '8.3', subject: 'Programme' },
  { old: '8.4', recent: '8.5', subject: 'Extension of time', isVital: true },
  { old: '8.7', recent: '8.8', subject: 'Delay damages' },
  { old: '20.1', recent: '20.2', subject: 'Claims, with notice within 28 days', isVital: true },
  { old: '2.1', recent: '2.1', subject: 'Access to the site' },
  { old: '13', recent: '13', subject: 'Variations' },
];

export function FidicBooks() {
  return (
    <Figure
      height={262}
      title="THREE BOOKS, SIX CLAUSES AND ONE DEADLINE THAT BARS CLAIMS"
      label="The Red, Yellow and Silver Books of FIDIC, the clauses a planner works to in the 1999 and 2017 editions, and the 28-day notice of claims."
    >
      {books.map(({ name, color, lines }, place) => {
        const x = 26 + 254 * place;
        return (
          <g key={name}>
            <Card x={x} y={32} w={240} h={60} color={color} strip="left" thick={8} />
            <T x={x + 20} y={51} as="k">
              {name}
            </T>
            <Lines x={x + 20} y={67} as="s" lines={lines} />
          </g>
        );
      })}

      <T x={26} y={118} as="s">
        1999
      </T>
      <T x={90} y={118} as="s">
        2017
      </T>
      <T x={160} y={118} as="s">
        Clause
      </T>
      {clauses.map(({ old, recent, subject, isVital }, place) => {
        // This is the baseline of the text. The last one lies at 138 + 22 * 5 = 248 in a figure
        // 262 high, so another row needs more height.
        const y = 138 + 22 * place;
        // The highlight comes first in the group because SVG paints in document order: placed
        // after the texts, it would cover them.
        return (
          <g key={subject}>
            {isVital && <Bar x={20} y={y - 14} w={380} h={20} fill="amb-lt" />}
            <T x={26} y={y} as="k">
              {old}
            </T>
            <T x={90} y={y} as="k">
              {recent}
            </T>
            <T x={160} y={y}>
              {subject}
            </T>
          </g>
        );
      })}

      <Box x={420} y={122} w={354} h={132} stroke="red" fill="red-lt" />
      <T x={436} y={143} as="k">
        28 days, from the day you know
      </T>
      <Lines
        x={436}
        y={161}
        lines={[
          'They run from when you become aware of the event,',
          'which may be long before the programme feels it.',
          'Notice is a condition precedent: give it late, and',
          'the claim is lost, however good it was.',
        ]}
      />
      <Lines
        x={436}
        y={225}
        as="s"
        lines={['The fully detailed claim is due separately:', 'by day 42 (1999 edition), by day 84 (2017).']}
      />
    </Figure>
  );
}
