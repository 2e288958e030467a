/*
 * Draws the tests of the imported list as numbered cards, seven to a row, with the threshold in
 * the corner. Tests that allow no exception are red, the others teal. Names, limits and the flag
 * come from the case data, but the count of fourteen in the title is fixed text.
 */
import { dcmaChecks } from '../../content/cases';
import { Box, Dot, Figure, Lines, Note, T } from '../kit';

/** Its words on two lines, since a long name is wider than its card. */
function twoLines(name: string): string[] {
  // Splits at the first space: three words give one above and two below. split returns at least
  // one piece here, so the empty default only satisfies the type checker.
  const [first = '', ...rest] = name.split(' ');
  return rest.length ? [first, rest.join(' ')] : [first];
}

export function DcmaTests() {
  return (
    <Figure
      height={254}
      title="FOURTEEN TESTS OF WHETHER A SCHEDULE IS SOUNDLY BUILT"
      label="The fourteen tests of the DCMA assessment with their thresholds. Leads, negative float, invalid dates and resources allow no exception."
    >
      {dcmaChecks.map(({ name, limit, isAbsolute }, place) => {
        // The cards end where the note under them ends.
        const x = 30 + (640 / 6) * (place % 7);
        // Places 0 to 6 are at y = 32, 7 to 13 at 116. A fifteenth test would start at 200 and
        // overlap the note.
        const y = 32 + 84 * Math.floor(place / 7);
        const color = isAbsolute ? 'red' : 'teal';
        // The number of lines sets the start: y + 50 for one, y + 43 for two, so that both sit
        // around the same height.
        const words = twoLines(name);
        return (
          <g key={name}>
            <Box x={x} y={y} w={100} h={68} stroke={color} fill={`${color}-lt`} />
            <Dot x={x + 16} y={y + 16} r={11} color={color} />
            <T x={x + 16} y={y + 20} as="l" anchor="middle">
              {place + 1}
            </T>
            <T x={x + 90} y={y + 20} as="s" anchor="end">
              {limit}
            </T>
            <Lines x={x + 50} y={y + 57 - 7 * words.length} as="k" anchor="middle" lines={words} />
          </g>
        );
      })}
      <Note
        x={30}
        y={202}
        w={740}
        h={44}
        color="amb"
        head="Red tests allow no exception"
        lines={['A cosmetic change passes any test and leaves the schedule worse. Mend the cause, not the score.']}
      />
    </Figure>
  );
}
