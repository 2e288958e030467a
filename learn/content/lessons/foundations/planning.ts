/*
 * Introduces planning as a discipline in one lesson object, and puts a price on late records by
 * means of the day rates of the shared case. The two rates come from the cases module, are added
 * together here, and are then multiplied by a number of proven days inside one of the tips, so
 * that passage follows the case when its rates change. The rest of the body is fixed text. The
 * closing question is multiple choice and uses none of these amounts; its answer is a position in
 * the option list. All the arithmetic runs once, when the module is loaded.
 */
import { money } from '../../../pieces/numbers';
import { dayRates } from '../../cases';
import type { CourseLesson } from '../../records';

/**
 * The full cost of one day of delay to the contractor, made up of the damages it owes and the site
 * costs that go on running. Both rates must be plain numbers in AED per day: if one were a
 * formatted string, the plus sign would join the two as text instead of adding them. For that
 * reason the formatting with money happens only where the amounts are printed. The tip shows the
 * two parts and then this sum, so a reader can check the addition, and the same sum is the basis
 * for the value of the register.
 */
const perDay = dayRates.damages + dayRates.prolongation;
/** Days of late access that a register proves. */
const proven = 20;

/**
 * The tip multiplies the proven days by the daily sum, divides by a million and keeps one decimal:
 * at 150,000 a day, for instance, 20 days would read 3.0 million. The sentence goes on to compare
 * that amount with two years of planning costs, so the comparison needs another look whenever the
 * rates or the days change. In the check, the answer is index 1, counted from zero, which is
 * option B. The explanation calls the other three A, C and D, so the options cannot be reordered
 * alone. Each table row needs three cells to match the headings.
 */
export const planning: CourseLesson = {
  id: 'L1',
  lvl: 1,
  t: 'Planning as a discipline',
  sub: 'What a plan is beyond its chart, the duties of a planner, and the two sides of the table',
  body: [
    {
      p: 'Ask on any site for the plan, and somebody will print you a bar chart. The chart may even be right, but it is only what planning leaves behind, as a drawing is what design leaves behind. Planning is choosing how the work is to be done, and then comparing what happens with what you chose, without fooling yourself. This course does it on one project, from the scope to the last claim: a 220/33 kV substation on the Gulf coast, for AED 300 million in 24 months.',
    },

    { h: 'A plan is not yet a schedule' },
    {
      p: 'A <b>plan</b> is a set of choices. On our substation somebody has to decide whether the cable trenches are dug while the control building goes up or after it; whether one crew of specialists installs the five bays of gas-insulated switchgear (GIS) in turn, or two crews share them; whether the transformers are set on their foundations in April, or in August, when outdoor work has to pause at midday. Each choice has a price and a risk, and each rules out others.',
    },
    {
      p: 'A <b>schedule</b>, which contracts call the <b>programme</b>, is the arithmetic of these choices: durations, links and calendars, turned into dates. The arithmetic can be faultless and the plan foolish. And a schedule without a plan behind it cannot be defended, because the first thing that a reviewer asks is why the work runs in this order, and arithmetic does not know.',
    },
    {
      say: [
        'Project manager, main contractor',
        'Anyone can make the bars line up. I need somebody who tells me in March that the September I am promising the client does not exist.',
      ],
    },

    { h: 'What a planner answers for' },
    {
      p: 'Titles differ from one company to the next; the duties hardly do. If one of these is not being done on your project, find out who believes that you are doing it.',
    },
    {
      ol: [
        '<b>Define the work.</b> Break the contract scope down until every part has a place in the programme (lesson 1.2).',
        '<b>Put it in order.</b> Decide what has to wait for what, and be able to say why (lesson 1.4).',
        '<b>Estimate it.</b> Derive each duration from quantities, crews and calendars (lessons 1.3 and 1.6).',
        '<b>Fix a baseline.</b> Freeze the agreed plan as the yardstick for all that follows (lesson 2.1).',
        '<b>Measure progress.</b> Record what is done by rules that do not depend on anybody’s mood (lesson 2.3).',
        '<b>Forecast.</b> Work out where the job will end from where it stands, while something can still be done about it (lesson 2.4).',
        '<b>Record delays as they occur.</b> Write down the event, its cause and its date in the week it happens (lesson 2.5).',
      ],
    },
    {
      tip: [
        'The last duty pays for the others',
        `Each day of delay to our substation costs its contractor AED ${money(dayRates.damages)} in damages and AED ${money(dayRates.prolongation)} in site costs, AED ${money(perDay)} together. A few lines in a register that later prove ${proven} days of late access are worth AED ${((proven * perDay) / 1e6).toFixed(1)} million, more than the planning department costs in two years. The same lines written two years afterwards are worth very little.`,
      ],
    },

    { h: 'Planning over the life of a project' },
    {
      p: 'A planner’s influence and a planner’s workload run in opposite directions. At tender, an hour of thinking can still change the method, the layout of the site and the price. A year later the foundations are poured and the equipment is ordered, and most hours go into recording what can no longer be changed. Put the effort in early, before anyone asks for it.',
    },
    { ig: 'lifecycle' },
    {
      tbl: [
        ['Phase', 'What planning produces', 'What it can still change'],
        [
          ['Tender', 'The method, an outline programme, priced risks', 'Method, layout, price'],
          ['Award', 'The detailed programme and its baseline', 'The order of the work'],
          [
            'Engineering, procurement',
            'Documents and deliveries timed by when the site needs them',
            'What is ordered first',
          ],
          ['Construction', 'Updates, look-aheads, recovery plans, delay records', 'Crews and shifts'],
          [
            'Testing, commissioning',
            'Sequences by the hour, systems handed over one by one',
            'Which system comes next',
          ],
          ['Close-out', 'The as-built programme, claims, real durations', 'The next project'],
        ],
      ],
    },

    { h: 'The contractor’s side and the client’s side' },
    {
      p: 'Our contractor does the engineering, the procurement and the construction, in short EPC. Its planner <b>builds</b> the programme: sits with the site engineers, turns their methods into activities, updates the file every month, and gathers the evidence that the company will need when something goes wrong. Half of that work is asking. The foreman knows why the trench cannot start on Monday, and he will not write it in a programme by himself.',
    },
    {
      p: 'On the other side are the client, whom the contract calls the employer, its consultant, and <i>the engineer</i>: no site engineer, but the firm that administers the contract. Their planners build nothing and <b>review</b> everything. Does the logic calculate? Can these crews exist? Is the reported progress to be seen on site? Who caused the delay that is now being claimed?',
    },
    {
      p: 'Both sides use the same technical core, which is why people change sides so easily, and why this course teaches both at once. When you build, ask yourself what a reviewer will test first. When you review, find out what the builder was trying to achieve before you write that it is wrong.',
    },
    {
      ok: [
        'Read the programme clause on your first day',
        'Find out when the first programme is due, what it has to show, and what happens if nobody objects to it. Our contract is a standard form, the FIDIC Yellow Book of 1999 (lesson 4.1). Under it the contractor owes the programme within 28 days of the notice that the works commence, and the engineer then has 21 days to say what is wrong with it. That is one page of the contract, and it governs every argument about two thousand activities.',
      ],
    },

    { h: 'Why programmes lose respect' },
    {
      p: 'There is a quick test for a programme. Ask the construction manager which decision they took last week because of it. On many jobs you get a polite silence: the file is updated for the monthly report, the report is filed, and the site is run from a notebook.',
    },
    {
      p: 'It seldom begins with laziness. The file was too detailed to keep up, so updates came late. They came late, so the site stopped using them, and soon nobody minded whether they were right. The way back is one weekly meeting that runs on the programme, with three questions for every section: what should have been finished this week, what was, and what does that move? Detail that never comes up there can go.',
    },
    {
      warn: [
        'The completion date that never moves',
        'The commonest sign of a dead programme is a finish that stays where it is, whatever happens on site. Usually a constraint, a date typed in by hand, pins it, or remaining durations are shortened until the answer is right, or a link has been cut out of the delayed chain. The delay is still there; only the warning is gone. To see it again, take a copy of the file, delete the constraints, restore the links and durations of the last update that moved, and reschedule.',
      ],
    },
  ],
  check: {
    type: 'mcq',
    q: 'The longest path of our substation runs through the delivery of the GIS, which has slipped by five weeks. Yet all of the last four monthly updates show completion on the same day. <b>What do you look into first?</b>',
    opts: [
      'Whether the site can work overtime until the five weeks are made up.',
      'Whether a constraint, a cut link or shortened durations hold the date in place.',
      'Whether the baseline should be replaced by one with the new delivery date.',
      'Whether the client has accepted that the equipment arrives later.',
    ],
    a: 1,
    hint: 'A date that is calculated moves when the work that drives it moves. What could keep it from doing so?',
    why: 'If the longest path is five weeks late and nothing after it has become shorter, completion has to move. That it stays put means that it is no longer being calculated, and until you know why, no other figure of the programme can be trusted. Overtime (A) is a remedy, and would show as shorter durations. A new baseline (C) changes the yardstick and not the forecast. What the client accepts (D) does not alter the arithmetic.',
  },
};
