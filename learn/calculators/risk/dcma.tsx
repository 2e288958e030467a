/*
 * Runs nine schedule quality checks on typed-in counts and turns the number of failures into a
 * verdict on the dates. The values go to testsOf, which puts each figure into the form its check
 * expects and lets test hold it against the limit from dcmaChecks. Separately, canBe asks whether
 * the counts can belong together at all; if they cannot, a hint replaces the verdict of Trust,
 * although the table still appears. Zero totals are raised to 1 for the divisions, while canBe
 * sees the raw values and refuses them.
 */
import { counted } from '../../../src/basics/texts';
import { dcmaChecks } from '../../content/cases';
import { Callout } from '../../pieces/callout';
import { DataTable } from '../../pieces/data-table';
import { Kpi, Tiles } from '../../pieces/kpi';
import { numBeside } from '../../pieces/numbers';
import { Advice } from '../kit/advice';
import { calculator, type openingValues } from '../kit/calculator';
import { number } from '../kit/controls';

/**
 * The keys are the names under which work, canBe and testsOf receive the values, and the type
 * Values is derived from them. Float on the driving path has no lower bound, since a late
 * programme has negative float.
 */
const controls = {
  activities: number('Total activities', 2140, 10, 1),
  relationships: number('Total relationships', 3880, 10, 1),
  openEnds: number('Missing predecessor/successor', 206, 1),
  leads: number('Leads (negative lags)', 31, 1),
  lags: number('Relationships with lags', 174, 1),
  finishToStart: number('Finish-to-Start relationships', 3240, 10),
  constraints: number('Hard constraints', 58, 1),
  highFloat: number('Activities TF > 44 d', 162, 1),
  negativeFloat: number('Activities with negative float', 0, 1),
  longActivities: number('Activities duration > 44 d', 94, 1),
  pathLength: number('Critical path length (d)', 780, 5, 1),
  pathFloat: number('Total float on driving path', 34, 1, Number.NEGATIVE_INFINITY),
};

/**
 * One finished row of the table. The texts are already formatted, so the verdict is kept beside
 * them and not read back from them.
 */
interface Test {
  /** Its place among the fourteen checks. */
  number: number;
  name: string;
  result: string;
  limit: string;
  basis: string;
  isPassed: boolean;
}

interface Figures {
  total: number;
  fails: number;
  /**
   * Kept apart from the rows because its tile needs the number, whereas the row holds a formatted
   * text.
   */
  cpli: number;
  tests: Test[];
  /** Whether a programme can have such figures. */
  isPossible: boolean;
}

export const dcma = calculator({
  t: 'DCMA checker',
  tag: 'nine thresholds · verdict on the dates',
  controls,
  columns: 4,
  note: 'The file of another substation, as large as ours, with two and a half years still to go.',
  work(values): Figures {
    // An empty or zero length would make the division below fail, so it counts as 1 here.
    const path = Math.max(1, values.pathLength);
    // At 1 the path has no float to spare or to recover. The opening values give (780 + 34) / 780,
    // about 1.044; a float of −39 gives 741 / 780 = 0.95, which just meets the threshold of the
    // tile.
    const cpli = (path + values.pathFloat) / path;
    const tests = testsOf(values, cpli);
    const fails = tests.filter(({ isPassed }) => !isPassed).length;
    return { total: values.activities, fails, cpli, tests, isPossible: canBe(values) };
  },
  chal: {
    text: 'Keep the total at 2,140 activities, and change the other figures until all nine tests pass.',
    // The total is fixed so that a larger programme cannot dilute the percentages. isPossible
    // closes the other way out: a count of −1 would stay under an upper limit, but no programme
    // has it.
    test: ({ total, fails, isPossible }) => total === 2140 && fails === 0 && isPossible,
  },
  Result: ({ fails, cpli, tests, isPossible }) => (
    <>
      <Tiles>
        <Kpi k="Tests run" v={tests.length} />
        <Kpi k="Passed" v={tests.length - fails} tone="good" />
        <Kpi k="Failed" v={fails} tone={fails > 0 ? 'bad' : 'good'} />
        <Kpi k="CPLI" v={numBeside(0.95, cpli, 3)} sub="threshold 0.95" tone={cpli >= 0.95 ? 'good' : 'bad'} />
      </Tiles>
      <DataTable head={['#', 'Test', 'Result', 'Threshold', 'Basis', 'Verdict']} label="Results of the nine tests">
        {tests.map(({ number, name, result, limit, basis, isPassed }) => (
          <tr key={number} style={{ background: `var(--${isPassed ? 'grn' : 'red'}-lt)` }}>
            <td>{number}</td>
            <td>{name}</td>
            <td>
              <b>{result}</b>
            </td>
            <td>{limit}</td>
            <td>{basis}</td>
            <td className={isPassed ? 'tick' : 'cross'}>{isPassed ? 'PASS' : 'FAIL'}</td>
          </tr>
        ))}
      </DataTable>
      {isPossible ? (
        <Trust fails={fails} />
      ) : (
        <Advice kind="hint" lead="No programme has such figures.">
          A part is larger than its whole, something that every programme has is missing, or a count is below 0. Check
          what you have typed before you read the verdicts.
        </Advice>
      )}
      <Callout kind="warn" title="Do not game the tests">
        <p>
          Every failure has a cosmetic cure. Tie the open ends to the finish milestone, pin high float down with
          constraints, cut long activities at day 44: the test passes and the programme is worse than before. A reviewer
          who finds some 200 activities tied straight to completion stops believing the rest of the file.
        </p>
      </Callout>
    </>
  ),
});

type Values = ReturnType<typeof openingValues<typeof controls>>;

/**
 * The remaining values are gathered under the name of, so that each reads as a part of its whole.
 */
function canBe({ activities, relationships, pathLength, ...of }: Values): boolean {
  // A part may be 0 or as large as the whole. The parts are compared one by one and not added up,
  // because one activity can be counted under several headings.
  const arePartsOf = (whole: number, ...parts: number[]) =>
    whole > 0 && parts.every((part) => part >= 0 && part <= whole);
  return (
    pathLength > 0 &&
    arePartsOf(activities, of.openEnds, of.constraints, of.highFloat, of.negativeFloat, of.longActivities) &&
    arePartsOf(relationships, of.leads, of.lags, of.finishToStart)
  );
}

function testsOf(values: Values, cpli: number): Test[] {
  // The same floor of 1 as in work, so that the percentages stay finite and the basis of the last
  // check shows the path that the index was worked out with.
  const activities = Math.max(1, values.activities);
  const relationships = Math.max(1, values.relationships);
  const path = Math.max(1, values.pathLength);
  // Multiplying before dividing keeps whole percentages exact: 107 of 2,140 is 10,700 / 2,140 = 5,
  // so a figure right on its limit is not tipped over by rounding. The basis defaults to the count
  // and its whole, such as "206 of 2140".
  const share = (number: number, count: number, all: number, basis = `${count} of ${all}`) =>
    test(number, (100 * count) / all, 1, basis);
  const { openEnds, leads, lags, finishToStart, constraints, highFloat, negativeFloat, longActivities } = values;
  // The first argument is the place among the fourteen checks, hence the jump from 8 to 13. For
  // relationship types only the name and the limit shown are replaced; the verdict still comes
  // from the limit in dcmaChecks, so the two have to be kept in step.
  return [
    share(1, openEnds, activities),
    test(2, leads, 0, 'count'),
    share(3, lags, relationships),
    {
      ...share(4, finishToStart, relationships, `${finishToStart} FS of ${relationships}`),
      name: 'Relationship types',
      limit: '≥ 90% FS',
    },
    share(5, constraints, activities),
    share(6, highFloat, activities, `${highFloat} above 44 d TF`),
    test(7, negativeFloat, 0, 'activities'),
    share(8, longActivities, activities, `${longActivities} above 44 d`),
    test(13, cpli, 3, `(${path} ${values.pathFloat < 0 ? '−' : '+'} ${Math.abs(values.pathFloat)}) ÷ ${path}`),
  ];
}

/** Holds a value against the limit of a check, such as "≤5%", "≥0.95" or "0". */
function test(number: number, value: number, decimals: number, basis: string): Test {
  // The checks are numbered from 1 and the list from 0, so the order of dcmaChecks matters.
  const { name, limit } = dcmaChecks[number - 1];
  // Splits "≤5%" into the sign, 5 and the percent sign; "0" has neither sign nor unit. A limit in
  // another form gives no match, and unpacking it throws.
  const [, sign, digits, unit] = /^([≤≥]?)([\d.]+)(%?)$/.exec(limit)!;
  const bound = Number(digits);
  // Judged on the unrounded value, and a value on the limit passes. Without a sign the value has
  // to equal the limit, so for "0" a single case is a failure.
  const isPassed = sign === '≤' ? value <= bound : sign === '≥' ? value >= bound : value === bound;
  const result = numBeside(bound, value, decimals) + unit;
  // Puts a space after the sign, "≤ 5%". Without a sign, the replacement adds a space at the
  // front, which trim takes away again.
  return { number, name, result, limit: limit.replace(sign, `${sign} `).trim(), basis, isPassed };
}

/**
 * The number of failures alone decides, whichever tests they are. The steps go from none through 1
 * or 2 and 3 or 4 to 5 and more, and each return relies on the ones above it having taken the
 * lower numbers.
 */
function Trust({ fails }: { fails: number }) {
  const lead = 'How much can you trust the dates?';
  if (fails === 0) {
    return (
      <Advice kind="ok" lead={lead}>
        The programme is mechanically sound. Every date comes from logic, and you can start from its critical path and
        its float. Now the real review begins: the method, durations that a crew can keep, a histogram that somebody can
        staff.
      </Advice>
    );
  }
  // One or two failures at this point; the wording changes between "it" and "each" accordingly.
  if (fails <= 2) {
    return (
      <Advice kind="hint" lead={lead}>
        Broadly sound with {counted(fails, 'exception')}. Have {fails === 1 ? 'it' : 'each'} mended, or justified in the
        basis of schedule. After that you can trust the dates, with the caveats written there.
      </Advice>
    );
  }
  if (fails <= 4) {
    return (
      <Advice kind="hint" lead={lead}>
        {fails} tests fail. Float and critical path are open to question, so take the dates as an indication. Have the
        network corrected before anybody uses it to claim time or to be paid.
      </Advice>
    );
  }
  return (
    <Advice kind="no" lead={lead}>
      {fails} tests fail. The network does not calculate reliably. Its critical path, every float and any delay analysis
      built on them are unsound, and the dates cannot be trusted at all.
    </Advice>
  );
}
