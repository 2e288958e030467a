/*
 * Holds four decision exercises, each a situation with four options, and for each option a grade
 * and the outcome it leads to. The amounts of the first are computed from the constants above the
 * list, and the sums for delay in the second and third from the shared day rates. The template
 * strings are filled in once, when the module loads, so what readers of the list receive is
 * finished text. Many other numbers are typed into the prose and have to agree with the computed
 * ones.
 */
import { money } from '../pieces/numbers';
import { dayRates } from './cases';
import type { LevelNumber } from './records';

/**
 * These are labels without a numeric value, so code that ranks them has to define the order
 * itself. In the list below, each scenario has exactly one strong option, while weak and
 * defensible may occur twice: DC1 has two defensible answers, and the other three have two weak
 * ones.
 */
export type Grade = 'strong' | 'defensible' | 'weak';

/**
 * The outcome texts lean on facts given in the scenario, so the two have to be edited together.
 * DC2, for example, says that the logic of the works as built was never recorded, and that gap is
 * what makes the collapsed as-built option weak.
 */
export interface DecisionScenario {
  /** "DC1" to "DC4"; the choice is kept under it. */
  id: string;
  /**
   * The list is not sorted by this: its levels run 3, 4, 4, 2.
   */
  lvl: LevelNumber;
  title: string;
  /**
   * Plain text with its amounts already filled in. It must contain what is needed to tell the
   * options apart, as DC3 does with the 42 days that the engineer had to respond.
   */
  scenario: string;
  /** What to do, how well it can be defended, and what comes of it. */
  opts: { t: string; v: Grade; o: string }[];
}

/**
 * Taken from the shared cases, so that a new rate reaches every sum computed from it. At 145,000 a
 * day, the 140 days of DC2 come to 20,300,000. Prolongation enters only where the works are
 * suspended in DC3: 21 days at 145,000 + 62,000 make 4,347,000.
 */
const { damages, prolongation } = dayRates;

/** The package of DC1, in AED million. */
const budget = 420;
/**
 * Exactly half of the budget, and the scenario says so in words. Another value here would leave
 * the phrase about half of the work behind.
 */
const earned = 210;
/**
 * The story needs this to be above earned and below budget. Below earned, the CPI would exceed 1
 * and the overrun would turn negative; equal to budget, the required efficiency of (420 - 210) /
 * (420 - 231) = 1.11 would become a division by zero.
 */
const spent = 231;
/**
 * Set directly, not calculated, because the scenario gives no planned value. It has to stay below
 * 1: at 1, atBoth would equal atCpi and the cautious figure would add nothing to the other.
 */
const spi = 0.9;
/**
 * 210 / 231 is 0.909…, which the texts show as 0.91. The unrounded value goes into the forecasts;
 * with 0.91 the budget divided by the CPI would give about 461.5 instead of 462.
 */
const cpi = earned / spent;
/**
 * What is spent plus the remaining work at its budgeted cost: 231 + 420 - 210 = 441. That is 21
 * more than the budget, the same 21 by which spending already exceeds the earned value.
 */
const atBudget = spent + budget - earned;
/**
 * 420 / (210 / 231) = 462, which is 42 over the budget and 21 more than atBudget. The texts print
 * it without rounding, which works because this quotient comes out as a whole number. Other inputs
 * could put a long fraction into the prose unless it is rounded there, as atBoth is.
 */
const atCpi = budget / cpi;
/**
 * Only the remaining work is made dearer; what has been spent stays as it is. The divisor is 0.909
 * × 0.9 = 0.818, so the 210 still to do cost 256.67 and the total is 487.67, shown as 488. The gap
 * to atCpi is 25.67 and appears as 26, which matches 488 - 462 as a reader would work it out.
 */
const atBoth = spent + (budget - earned) / (cpi * spi);

/**
 * The constants above must be initialised before this list, since its strings read them while the
 * module loads. Hand-typed numbers depend on each other across options. In DC2, 84 days less the 3
 * lost are the 81 that bring back 11,745,000, and 81 less the tribunal's 60 are the 21 priced in
 * the last option. In DC3, 40 days granted and 15 referred add up to the 55 claimed. In DC4, 41
 * constraints removed and 5 kept are the 46 of the scenario. Whoever changes one of these has to
 * change its partners.
 */
export const DECISIONS: DecisionScenario[] = [
  {
    id: 'DC1',
    lvl: 3,
    title: 'One number for the board',
    scenario: `The board meets today and wants a single figure: what will the EPC package with its budget of AED ${budget} million cost in the end? Half of the work is done. The earned value is AED ${earned} million, the actual cost AED ${spent} million. The CPI has stood at ${cpi.toFixed(2)} for seven months, and no single event explains it. The SPI is ${spi.toFixed(2)}: some work waits for design approvals, and nobody is being paid to hurry. The next board meeting is in three months.`,
    opts: [
      {
        t: `AED ${atBudget} million: what has been spent, plus the remaining work at its budget`,
        v: 'weak',
        o: `The board releases AED ${atBudget - budget} million more. The figure assumes that from tomorrow the work costs what was budgeted, after seven months in which it never did. At the same CPI the money runs out with AED ${atCpi - atBudget} million of bills still to come. You will stand before the same board again, and it will ask what else in your report was hope.`,
      },
      {
        t: `AED ${atBoth.toFixed(0)} million: the remaining work made dearer by both CPI and SPI`,
        v: 'defensible',
        o: `A cautious figure, and the right one where lateness itself costs money, through overtime or a second shift. Here the late work is only waiting. The board sets aside AED ${(atBoth - atCpi).toFixed(0)} million more than the record supports and postpones another project to find it. When finance asks what the ${(atBoth - atCpi).toFixed(0)} million are for, you have no list.`,
      },
      {
        t: `AED ${atCpi} million: the budget divided by the CPI`,
        v: 'strong',
        o: `Seven steady months are the best evidence there is of what the rest will cost. The board sees an overrun of AED ${atCpi - budget} million and asks whether the budget can still be met. You have the answer ready: the remaining work would have to be done at an efficiency of ${((budget - earned) / (budget - spent)).toFixed(2)}, against ${cpi.toFixed(2)} so far. So it decides today, with half of the scope still open to change, whether to pay or to build less.`,
      },
      {
        t: 'No figure yet: have the remaining work estimated afresh, which takes four weeks',
        v: 'defensible',
        o: `The new estimate will be better than any formula, and you should order it in any case. But the board decides today. Without a number it leaves the budget at AED ${budget} million, and in the three months until it meets again every order makes it harder to build less. Give the figure from the CPI now and replace it when the estimate is ready.`,
      },
    ],
  },
  {
    id: 'DC2',
    lvl: 4,
    title: 'Which delay analysis?',
    scenario: `Your last substation was completed 140 days late, and the client has kept AED ${money(140 * damages)} in delay damages, AED ${money(damages)} for each day. You say that most of the delay was the client’s, and the tribunal sits in eight months. Your records: the accepted baseline and 28 monthly updates, complete with actual dates. Nobody ever recorded the logic in which the works were really built. Which analysis do you order?`,
    opts: [
      {
        t: 'Impacted as-planned: add the client’s events to the baseline and see how far completion moves',
        v: 'weak',
        o: 'Ready in three weeks, and it gives you 118 days. At the first meeting of the experts the other side lays your own update of month 10 on the table. By then the critical path had moved from the foundations to the GIS delivery; your analysis still runs through the foundations, because it knows of no progress. The tribunal gives it no weight. You pay for it, and then for the analysis that replaces it.',
      },
      {
        t: 'Collapsed as-built: take the client’s events out of the works as built and see what remains',
        v: 'weak',
        o: 'It needs the logic of the works as built, and that is the one record you lack. Two planners spend four months drawing 1,900 links from site diaries. The other side disputes thirty of them, and with those thirty changed your 92 days become 35. What looked like a calculation was an opinion about who had been waiting for whom.',
      },
      {
        t: 'Windows analysis: go from update to update and find what moved completion in each period',
        v: 'strong',
        o: `It uses what you have. The 28 updates show month by month which chain drove completion, and they were made before anybody thought of a tribunal. The result: 84 days for the client, 56 for you. The other side finds two updates with changed logic; you correct them openly and lose 3 days. The remaining 81 days bring back AED ${money(81 * damages)}.`,
      },
      {
        t: 'As-planned versus as-built: compare planned with actual dates and judge what was critical',
        v: 'defensible',
        o: `Quick, cheap and built on dates that nobody disputes. But which work was critical is then your expert’s judgement, where 28 updates could have calculated it. The other expert judges differently, and the tribunal settles on 60 days. Windows would have brought 81; the difference is worth AED ${money(21 * damages)}. With no updates on file, this would have been the method to choose.`,
      },
    ],
  },
  {
    id: 'DC3',
    lvl: 4,
    title: 'The extension that nobody decides',
    scenario: `The client ordered additional 33 kV bays, which delay completion by 55 days. Under your FIDIC contract of 1999 you gave notice on day 9 and sent the fully detailed claim on day 40. That was five months ago. The engineer, who had 42 days to respond, has neither granted nor refused the extension. The date for completion passed 30 days ago, and since then the client has kept AED ${money(damages)} a day, AED ${money(30 * damages)} so far.`,
    opts: [
      {
        t: 'Suspend the works until the extension has been granted',
        v: 'weak',
        o: `The contract lets you suspend over missing payments, not over a missing extension. The engineer, silent for five months, answers within a day: resume work. Each idle day is now a delay of your own making, at AED ${money(damages)} in damages and AED ${money(prolongation)} for a site that stands still. After three weeks you have spent AED ${money(21 * (damages + prolongation))} to weaken a good claim.`,
      },
      {
        t: 'Bring the claim up to date and demand a decision by a set date',
        v: 'strong',
        o: `Your letter holds the 55 days with today’s records, says that the response is overdue, objects to the damages kept, and gives the engineer 21 days before the matter goes to the board. Now silence costs him something. On day 18 he grants 40 days, and AED ${money(40 * damages)} of the damages come back. The other 15 days go to the board with a complete file.`,
      },
      {
        t: 'Declare that time is at large and finish within a reasonable time',
        v: 'weak',
        o: `A tribunal might agree with you one day, since nobody decides on the extension. More likely it will point out that the contract has a way to extend time, and a board that can grant what the engineer has not. Until then the client replies that you have given up the completion date, the engineer puts your claim aside, and the damages go on: AED ${money(30 * damages)} for every further month.`,
      },
      {
        t: 'Refer the matter to the adjudication board today',
        v: 'defensible',
        o: `The board can decide it. But in your contract it is appointed only when there is a dispute, and then it has 84 days. The client argues that there is none yet, since nobody has refused anything, and your particulars are five months old. The decision comes after four months instead of three weeks, and until then AED ${money(damages)} are kept for each day that you need. After a last deadline that has passed, the same step is the right one.`,
      },
    ],
  },
  {
    id: 'DC4',
    lvl: 2,
    title: 'The baseline that came back twice',
    scenario: `The client’s reviewer has rejected your baseline for the second time. Of its 1,860 activities, 310 have no successor; 46 carry hard constraints; and all progress is measured by duration percent complete. Without an accepted baseline there is no first payment, and the application over AED 12 million is due in four weeks. If it misses that date it waits for the next month, which at 8% a year costs you AED ${money((12_000_000 * 0.08) / 12)} in interest.`,
    opts: [
      {
        t: 'Submit it a third time as it is, with a letter that refutes the comments',
        v: 'weak',
        o: `The reviewer needs one afternoon. He counts 310 open ends, as before, and returns the programme with the same list. That takes three weeks, and in the one that is left nothing can be repaired. The AED 12 million come a month later, and from now on everything you submit is read by somebody who expects the worst.`,
      },
      {
        t: 'Repair logic, constraints and progress measurement, and show the reviewer before you submit',
        v: 'strong',
        o: 'Two planners sit down with the site engineers for 12 working days. They ask of each open end what it makes possible, and find 310 successors. Of the constraints, 41 go and 5 stay, each with its reason. Measured steps replace the duration percent. Completion moves by 19 days, which the constraints had been hiding; in month two that can still be won back. The reviewer knows the programme before it arrives and accepts it within the week. The application goes out on time.',
      },
      {
        t: 'Link all open ends to the completion milestone and delete the constraints, so that the tests pass',
        v: 'weak',
        o: 'It takes an afternoon, and the count of open ends is 0. Then the reviewer sorts by successor and finds 310 activities that all lead to the same milestone, the site fence with 400 days of float among them. The third rejection contains the word “cosmetic”. Acceptance would have been worse: a delay to any of the 310 would vanish in float, and your first claim for more time would rest on this network.',
      },
      {
        t: 'Ask for acceptance of the first three months only, and repair the rest within six weeks',
        v: 'defensible',
        o: 'The client can live with that. The 180 activities of the first three months are clean within a week, and the application goes out, less the 10% that he holds back until the whole is accepted: AED 1.2 million. But for six weeks there is no accepted completion date, and a delay in that time can be measured against nothing. A good way out if the repair took longer than the four weeks you have. It takes less than three.',
      },
    ],
  },
];
