/*
 * Holds multiple-choice drills on critical path, earned value, schedule checks, contract claims
 * and estimating. The questions are written out ready to show, and each points to its right answer
 * by a number, so nothing is calculated here and nothing checks the content. The order of the
 * answers and that number form one unit. Some wrong answers would be right under another
 * condition, so the wording of a question decides as much as the number does. Limits are plain
 * text and can recur elsewhere: the 44 working days of DR3 also stand in the explanation of C1060
 * on the first defect board.
 */
import type { LevelNumber } from './records';

/**
 * `a` is an index into `o` and counts from 0: the question on early finish has 2 and thus means
 * the third answer, early start + duration. Its type is a plain number, so an index past the end
 * or a stale one compiles. Whoever sorts or swaps answers has to move `a` along. The two questions
 * on the fully detailed claim show how easily a slip hides: under FIDIC 1999, 84 days is a wrong
 * answer at index 2 and 42 days the right one at 3; under FIDIC 2017, 84 days stands at 0 and is
 * right.
 */
export interface DrillSet {
  /** "DR1" to "DR5"; the best score is kept under it. */
  id: string;
  /**
   * Levels neither follow the order of the sets nor are they unique: DR1 to DR5 have 1, 3, 3, 4
   * and 2. Code that wants the drills of one level has to filter by this field, since neither the
   * place in the list nor the digit in the id tells it. DR5 comes last and belongs to level 2. One
   * of its questions names lesson 3.4 in its text, which has to be changed by hand if the lessons
   * are renumbered.
   */
  lvl: LevelNumber;
  /**
   * The title bounds the topic, but a question still has to state its own conditions. In “Earned
   * value”, BAC ÷ CPI is right only because the cost efficiency so far continues; if the rest cost
   * what was budgeted, AC + BAC − EV would be right, and that is on offer as well. Likewise, TCPI
   * divides by BAC − AC because the question says “within the budget”; measured against a new
   * estimate it would divide by EAC − AC, the third answer. Dropping such a phrase leaves two
   * answers that can be defended.
   */
  title: string;
  /** Ten questions, each with four answers and the place of the right one. */
  qs: { q: string; o: string[]; a: number }[];
}

/**
 * Whoever changes a number in a question has to work out its answers anew. At completion EV equals
 * PV, so SPI is 1.00 even three months late, while 24 ÷ 27 = 0.89 would be SPI(t). CPLI is (200 −
 * 10) ÷ 200 = 0.95, exactly on the limit. Float is shared along a chain: 8 − 5 leaves B 3 days.
 * With 6 days of total float and no free float, 4 days late moves a successor but not completion.
 * Deviations add as squares, √(9 + 16) = 5, and the weighted progress is 50 + 15 + 0 = 65%.
 */
export const DRILLS: DrillSet[] = [
  {
    id: 'DR1',
    lvl: 1,
    title: 'Critical path and float',
    qs: [
      {
        q: 'Early finish = …',
        o: ['Early start + total float', 'Late start + duration', 'Early start + duration', 'Late finish − duration'],
        a: 2,
      },
      {
        q: 'Late start = …',
        o: ['Late finish − duration', 'Early start + duration', 'Late finish − total float', 'Early finish − duration'],
        a: 0,
      },
      {
        q: 'Total float = …',
        o: [
          'Late finish − early start',
          'Early finish − early start',
          'Late start − early finish',
          'Late start − early start',
        ],
        a: 3,
      },
      {
        q: 'Only B follows A, finish to start and without lag. Free float of A = …',
        o: [
          'Late start of B − early finish of A',
          'Early start of B − early finish of A',
          'Early start of B − early start of A',
          'Late finish of A − early finish of A',
        ],
        a: 1,
      },
      {
        q: 'An activity has three predecessors, all finish to start and without lag. It can start at …',
        o: [
          'the early finish of the longest of them',
          'the latest of their early finishes',
          'the latest of their late finishes',
          'the earliest of their early finishes',
        ],
        a: 1,
      },
      {
        q: 'An activity has three successors, all finish to start and without lag. Its late finish is …',
        o: [
          'the latest of their late starts',
          'the earliest of their early starts',
          'the earliest of their late starts',
          'the late start of the longest of them',
        ],
        a: 2,
      },
      {
        q: '“Free float never exceeds total float.” This holds …',
        o: [
          'on one calendar and without imposed dates',
          'in every network that has been calculated',
          'only for activities on the critical path',
          'wherever all links are finish to start',
        ],
        a: 0,
      },
      {
        q: 'A total float of −10 days means that …',
        o: [
          'the activity has started 10 days late',
          'the activity may still slip by 10 days',
          'others have used up 10 days of its float',
          'an imposed date will be missed by 10 days',
        ],
        a: 3,
      },
      {
        q: 'A and B form one chain, and each shows 8 days of total float. A finishes 5 days late. B now has …',
        o: ['8 days', 'no float', '3 days', '5 days'],
        a: 2,
      },
      {
        q: 'An activity with 6 days of total float and no free float finishes 4 days late. What moves?',
        o: [
          'Nothing, since 2 days of float are left',
          'The start of a successor, but not completion',
          'The completion of the project, by 4 days',
          'The completion of the project, by 2 days',
        ],
        a: 1,
      },
    ],
  },
  {
    id: 'DR2',
    lvl: 3,
    title: 'Earned value',
    qs: [
      { q: 'Cost variance = …', o: ['PV − AC', 'EV − PV', 'AC − EV', 'EV − AC'], a: 3 },
      { q: 'SPI = …', o: ['EV ÷ PV', 'EV ÷ AC', 'PV ÷ EV', 'AC ÷ PV'], a: 0 },
      {
        q: 'CPI is 0.80. Every dirham spent has …',
        o: [
          'been 80% of a dirham planned to be spent',
          'earned 80 fils’ worth of budgeted work',
          'gone to work that is 80% complete',
          'earned 1.25 dirhams’ worth of budgeted work',
        ],
        a: 1,
      },
      {
        q: 'The cost efficiency so far continues to the end. Estimate at completion = …',
        o: ['AC + BAC − EV', 'BAC × CPI', 'BAC ÷ CPI', 'BAC ÷ SPI'],
        a: 2,
      },
      { q: 'Estimate to complete = …', o: ['BAC − AC', 'EAC − AC', 'EAC − BAC', 'EAC − EV'], a: 1 },
      { q: 'Variance at completion = …', o: ['EAC − AC', 'EV − AC', 'BAC − AC', 'BAC − EAC'], a: 3 },
      {
        q: 'The efficiency needed to finish within the budget: TCPI = …',
        o: ['(BAC − EV) ÷ (BAC − AC)', '(BAC − AC) ÷ (BAC − EV)', '(BAC − EV) ÷ (EAC − AC)', '(BAC − PV) ÷ (BAC − AC)'],
        a: 0,
      },
      {
        q: 'A project of 24 months is complete after 27. Its SPI is now …',
        o: ['0.89, or 24 ÷ 27', '1.13, or 27 ÷ 24', '1.00, as all planned work is done', '0, as no work remains'],
        a: 2,
      },
      {
        q: 'In earned schedule, SPI(t) = …',
        o: [
          'Earned schedule ÷ planned duration',
          'Actual time ÷ earned schedule',
          'Earned schedule − actual time',
          'Earned schedule ÷ actual time',
        ],
        a: 3,
      },
      {
        q: 'SPI is 0.90 and CPI is 1.05. The project is …',
        o: [
          'behind schedule and under budget',
          'behind schedule and over budget',
          'ahead of schedule and under budget',
          'ahead of schedule and over budget',
        ],
        a: 0,
      },
    ],
  },
  {
    id: 'DR3',
    lvl: 3,
    title: 'The limits of the DCMA assessment',
    qs: [
      {
        q: 'Activities that lack a predecessor or a successor may make up at most …',
        o: ['1%', '5%', '10%', '15%'],
        a: 1,
      },
      {
        q: 'How many leads (negative lags) are allowed?',
        o: ['None', '5% of all links', '10% of all links', 'One on each path'],
        a: 0,
      },
      { q: 'Finish-to-start links should make up at least …', o: ['50%', '75%', '80%', '90%'], a: 3 },
      {
        q: 'High duration and high float share one limit. It is …',
        o: ['20 working days', '30 working days', '44 working days', '60 working days'],
        a: 2,
      },
      { q: 'Links with a lag may make up at most …', o: ['0%', '5%', '10%', '20%'], a: 1 },
      {
        q: 'Which of these tests allows no exception?',
        o: ['Hard constraints', 'High float', 'Negative float', 'Missed tasks'],
        a: 2,
      },
      { q: 'The Baseline Execution Index (BEI) should be at least …', o: ['0.50', '0.80', '0.90', '0.95'], a: 3 },
      {
        q: 'The critical path has 200 working days left and a total float of −10 days. Its CPLI is …',
        o: ['0.95, which just passes', '0.90, which fails', '1.05, which passes', '0.05, which fails'],
        a: 0,
      },
      {
        q: 'The critical path test adds a delay to one activity. How long is it?',
        o: ['44 days', '100 days', '600 days', '1,000 days'],
        a: 2,
      },
      {
        q: 'An actual date is invalid when it lies …',
        o: ['before the baseline date', 'after the data date', 'on a day off', 'before the data date'],
        a: 1,
      },
    ],
  },
  {
    id: 'DR4',
    lvl: 4,
    title: 'Clauses, notices and delay analysis',
    qs: [
      {
        q: 'FIDIC 1999: from when the contractor knows of an event, notice of a claim is due within …',
        o: ['14 days', '28 days', '42 days', '84 days'],
        a: 1,
      },
      {
        q: 'FIDIC 1999: from when the contractor knows of an event, the fully detailed claim is due within …',
        o: ['28 days', '56 days', '84 days', '42 days'],
        a: 3,
      },
      {
        q: 'FIDIC 2017: from when the contractor knows of an event, the fully detailed claim is due within …',
        o: ['84 days', '28 days', '42 days', '56 days'],
        a: 0,
      },
      {
        q: 'FIDIC 1999: which clause sets the deadline for the contractor’s notice of a claim?',
        o: ['8.3', '8.4', '13.3', '20.1'],
        a: 3,
      },
      { q: 'FIDIC 2017: which clause deals with the programme?', o: ['8.3', '8.5', '8.8', '20.2'], a: 0 },
      {
        q: 'FIDIC 1999: the period for the notice of a claim begins when the contractor …',
        o: [
          'sees the event reach the critical path',
          'knows of the event, or should have known',
          'has worked out the delay in days',
          'has the engineer’s reply to the first letter',
        ],
        a: 1,
      },
      {
        q: 'Which method adds the delay events to the baseline and ignores progress?',
        o: ['Time impact analysis', 'Collapsed as-built', 'Impacted as-planned', 'Windows analysis'],
        a: 2,
      },
      {
        q: 'Which method takes the delay events out of the programme as built?',
        o: ['Time impact analysis', 'Impacted as-planned', 'Windows analysis', 'Collapsed as-built'],
        a: 3,
      },
      {
        q: 'Time impact analysis adds an event to …',
        o: [
          'the programme, updated to just before the event',
          'the baseline, as the client accepted it',
          'the programme as built, after completion',
          'the first update after the event has ended',
        ],
        a: 0,
      },
      {
        q: 'Client and contractor delay completion at the same time, each enough by itself. Under the SCL Protocol the contractor gets …',
        o: [
          'neither time nor money',
          'time and money',
          'time, but no money for it',
          'half the time and half the money',
        ],
        a: 2,
      },
    ],
  },
  {
    id: 'DR5',
    lvl: 2,
    title: 'Estimates, structures and progress',
    qs: [
      {
        q: 'PERT (lesson 3.4), with O optimistic, M most likely and P pessimistic: expected duration = …',
        o: ['(O + 4M + P) ÷ 6', '(O + M + P) ÷ 3', '(O + 4M + P) ÷ 4', '(O + 2M + P) ÷ 4'],
        a: 0,
      },
      {
        q: 'PERT, with O optimistic and P pessimistic: standard deviation = …',
        o: ['(P − O) ÷ 2', '(P − O) ÷ 3', '(P + O) ÷ 6', '(P − O) ÷ 6'],
        a: 3,
      },
      {
        q: 'Two independent activities follow each other. Their standard deviations are 3 and 4 days. Together they have …',
        o: ['3.5 days', '5 days', '7 days', '12 days'],
        a: 1,
      },
      {
        q: 'A work breakdown structure divides the project by …',
        o: ['what people do', 'who is responsible', 'what is handed over', 'what the money buys'],
        a: 2,
      },
      {
        q: 'The OBS answers the question …',
        o: ['Who is responsible?', 'What do we deliver?', 'What is the money spent on?', 'In what order do we build?'],
        a: 0,
      },
      {
        q: 'A control account is the place where …',
        o: [
          'the cost of each trade is booked by type',
          'the engineer certifies the monthly payment',
          'the contingency of the project is held',
          'scope, budget and dates meet under one owner',
        ],
        a: 3,
      },
      {
        q: 'The 100% rule: the children of a WBS element hold …',
        o: [
          'all of its scope that is on the critical path',
          'all of its scope and nothing else',
          'all of its scope and a reserve',
          'equal shares of its scope',
        ],
        a: 1,
      },
      {
        q: 'An activity was planned at 20 days, and 5 remain. Its duration percent complete is …',
        o: ['25%', '33%', '75%', 'unknown without a measurement'],
        a: 2,
      },
      {
        q: 'Level-of-effort work, such as site security, earns its value …',
        o: ['as time passes', 'by steps completed', 'by quantity installed', 'when the project ends'],
        a: 0,
      },
      {
        q: 'Three activities weigh 50%, 30% and 20%. They are 100%, 50% and 0% complete. Together that is …',
        o: ['50%', '75%', '80%', '65%'],
        a: 3,
      },
    ],
  },
];
