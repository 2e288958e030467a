/*
 * Builds a lesson whose text is mostly fixed but whose closing exercise is calculated from a small
 * table of activities. When the module loads, the budgets are added up, the value earned by each
 * activity is worked out, and the two totals give the weighted percentage. The same constants then
 * feed the question, the expected answer and the explanation, so that these agree when a budget or
 * a percentage in the table changes. The order of the constants matters, because each calculation
 * reads those above it and the lesson object reads them all while it is being created.
 */
import { sum } from '../../../../src/basics/numbers';
import { money } from '../../../pieces/numbers';
import type { CourseLesson } from '../../records';

/** The activities of the question. */
const asked = [
  { name: 'the foundations', budget: 800_000, complete: 90 },
  { name: 'the GIS installation', budget: 1_500_000, complete: 30 },
  { name: 'the earthing', budget: 200_000, complete: 60 },
];
/**
 * The whole budget, here 800,000 + 1,500,000 + 200,000 = 2,500,000. It is the divisor of the
 * weighted percentage and must not be zero, or the result would be NaN or Infinity. Inside the
 * question text, the callback unpacks a budget of its own from each activity, which hides this
 * one: there the name means the budget of a single activity, while in the explanation it means
 * this total.
 */
const budget = sum(asked.map((activity) => activity.budget));
/**
 * One amount in AED per activity, in the order of the table: 800,000 × 90 ÷ 100 = 720,000, then
 * 450,000 and 120,000. The percentages are whole numbers such as 90 and not fractions such as 0.9,
 * hence the division by 100. The amounts are kept apart and not added up here, because the
 * explanation prints them one by one, joined by plus signs, before it gives their sum.
 */
const earned = asked.map((activity) => (activity.budget * activity.complete) / 100);
/**
 * Weighting by budget comes from adding the amounts before dividing: 100 × 1,290,000 ÷ 2,500,000 =
 * 51.6. Averaging the percentages would give (90 + 30 + 60) ÷ 3 = 60, the wrong turn that the
 * explanation warns of. The value is not rounded, and it goes as it is into both the expected
 * answer and the explanation. The question asks for one decimal place, so choose activities whose
 * result comes out short; otherwise the reader sees a long row of decimals.
 */
const percent = (100 * sum(earned)) / budget;

/**
 * Only the closing exercise follows the table of activities; examples in the body are written out
 * by hand. There 20.0 + 22.5 + 3.0 makes 45.5%, and from it follow AED 910,000, 6.5 points and AED
 * 130,000, so these change together. The weights example is a template string whose spaces and
 * line breaks belong to the text: indenting it anew shifts its columns. The explanation ends with
 * AED 200,000 and AED 1,500,000 typed in, which have to be kept equal to the table. Passing money
 * straight to map also hands it the index, which a second parameter would receive.
 */
export const progress: CourseLesson = {
  id: 'L9',
  lvl: 2,
  t: 'Measuring progress',
  sub: 'Weights that turn many activities into one figure, credits for steps that anyone can see, and percentages that mislead',
  body: [
    {
      p: '“We are about half way.” Half of the activities, of the money, of the concrete, or of the time? Progress measurement is a set of rules by which a site gives one answer to that question, and the same one whoever asks.',
    },

    { h: 'One measure in two units' },
    {
      p: 'Each activity gets a <b>weight</b>: its share of the total budget, here counted in money. Multiply each weight by the percent complete of its activity, add up, and you have the progress of the whole. Three activities with a budget of AED 2 million together are 100%, 45% and 10% complete:',
    },
    {
      fx: `  weight    done
A    20%  × 100%  =  20.0%
B    50%  ×  45%  =  22.5%
C    30%  ×  10%  =   3.0%
                     ─────
                     <b>45.5%</b>`,
    },
    {
      p: '45.5% of AED 2 million, the <b>budget at completion</b> (BAC), is AED 910,000. That is the <b>earned value</b> (EV): the same measure, told in money. Do the same with the percentages that the baseline has for today, and you can compare. If it wanted 52%, or AED 1,040,000, you are 6.5 points behind, or AED 130,000. All of level 3 builds on this.',
    },
    { ig: 'weightage' },

    { h: 'Choosing the weight' },
    { p: 'Cost is not the only possible weight. There are four, and each of them flatters somebody:' },
    {
      tbl: [
        ['Weight by', 'Strength', 'Weakness', 'Best for'],
        [
          ['<b>Cost</b>', 'One unit for everything', 'Dear equipment outweighs hard work', 'The project as a whole'],
          ['<b>Man-hours</b>', 'Follows the effort on site', 'Blind to what is bought', 'Construction packages'],
          ['<b>Quantity</b>', 'Anyone can count it', 'Metres and cubic metres do not add up', 'A single trade'],
          ['<b>Duration</b>', 'Always at hand', 'A long easy task outweighs a short hard one', 'A first draft'],
        ],
      ],
    },
    {
      warn: [
        'When the equipment outweighs the work',
        'GIS and other equipment make up 41% of our substation. Weighted by cost alone, the project looks nearly half built when the ships have docked. Use cost for the project as a whole, man-hours within the construction packages, and report construction as a figure of its own. Civil works are 32% of the project; a foundation that takes 5% of their man-hours then counts 1.6% of the whole.',
      ],
    },

    { h: 'Credits for steps that anyone can see' },
    {
      def: [
        'Rule of credit',
        'A fixed share of an activity’s weight that is earned when a defined step has been finished, and not before.',
      ],
    },
    {
      p: 'Ask two engineers how complete a foundation is, and you hear 60% and 80%. Give them steps, and there is nothing left to argue about:',
    },
    {
      tbl: [
        ['Foundation', 'Credit', 'Adds up to'],
        [
          ['Excavated', '15%', '15%'],
          ['Formwork set', '20%', '35%'],
          ['Reinforcement inspected', '30%', '65%'],
          ['Concrete poured', '25%', '90%'],
          ['Backfilled and released', '10%', '100%'],
        ],
      ],
    },
    {
      ok: [
        'Yes or no',
        'Every step is an event that can be inspected, and that has happened or has not. “Reinforcement inspected” comes with a signed sheet. “Reinforcement well advanced” comes with an opinion. For a group, add up: of 12 equal foundations 5 are released, 4 poured and 3 excavated, which makes (5 × 100 + 4 × 90 + 3 × 15) ÷ 12 = 75%.',
      ],
    },

    { h: 'Credits for documents' },
    {
      p: 'A drawing is finished when somebody else says so. The credit therefore follows it through its cycle:',
    },
    {
      tbl: [
        ['Drawing', 'Credit', 'Adds up to'],
        [
          ['Started', '10%', '10%'],
          ['Drawn and checked internally', '40%', '50%'],
          ['Issued for review', '20%', '70%'],
          ['Approved by the client', '20%', '90%'],
          ['Issued for construction', '10%', '100%'],
        ],
      ],
    },
    {
      p: 'A drawing that waits for the client stays at 70%, however long it waits. If forty of them wait, the report shows where design stands still, and on whose desk. Without that cap, design is “95% complete” for half a year. If a drawing comes back with comments that mean drawing it again, take the credit back to 50%, and say so in the report.',
    },

    { h: 'Credits for bought equipment' },
    {
      p: 'The GIS, the transformers and the panels are made in factories that you visit twice. Eight steps cover the way from the requisition to the site:',
    },
    {
      tbl: [
        ['Equipment', 'Credit', 'Adds up to'],
        [
          ['Requisition issued', '5%', '5%'],
          ['Bids evaluated', '5%', '10%'],
          ['Order placed', '10%', '20%'],
          ['Manufacturer’s drawings approved', '10%', '30%'],
          ['Manufacture complete', '35%', '65%'],
          ['Factory acceptance test passed', '15%', '80%'],
          ['Shipped', '5%', '85%'],
          ['Delivered and inspected on site', '15%', '100%'],
        ],
      ],
    },
    {
      p: 'Manufacture and its factory test earn half of the credit, because that is where the time goes and where delays begin. Placing the order feels like progress, and no steel has been cut. Between 30% and 65% lie months without a single step, so ask the manufacturer for monthly photographs and the dates of the next parts, and visit when they stop coming.',
    },

    { h: 'Measured work and elapsed time' },
    {
      p: 'Software offers several kinds of percent complete, and the most convenient one misleads. After 36 of its 60 days, a trench is 60% complete by duration. Whoever walks along it sees 25%.',
    },
    {
      ul: [
        '<b>Duration percent</b> measures the calendar. It rises by itself, also while the crew is away.',
        '<b>Physical percent</b> measures the work. Somebody has to look, and enter it by the rules of credit.',
      ],
    },
    {
      warn: [
        'Two things that P6 leaves to you',
        'P6 accepts that our trench is 25% complete and will be finished in 24 days. With the physical type, neither the actual units nor the forecast finish follows from the percentage. Enter both yourself: the units that are installed, and a remaining duration that you believe in (lesson 2.4).',
      ],
    },
    {
      p: 'Keep duration percent for level-of-effort work, where time truly is the measure. Whatever produces something gets physical percent. The simulator shows how far apart the two can drift, and what this means for the remaining duration.',
    },
    { w: 'pct' },
  ],
  check: {
    type: 'calc',
    q: `Three activities are under way: ${asked.map(({ name, budget, complete }) => `${name} (budget AED ${money(budget)}, ${complete}% complete)`).join(', ')}. <b>What is their weighted percent complete?</b> Answer in per cent, to one decimal place.`,
    a: percent,
    tol: 0.15,
    unit: '%',
    hint: 'Work out what each activity has earned in AED, add that up, and divide it by the whole budget.',
    why: `They have earned ${earned.map(money).join(' + ')} = AED ${money(sum(earned))} of a budget of AED ${money(budget)}: <b>${percent}%</b>. The plain average of the three percentages is ${sum(asked.map((activity) => activity.complete)) / asked.length}%. It treats AED 200,000 of earthing like AED 1,500,000 of GIS installation.`,
  },
};
