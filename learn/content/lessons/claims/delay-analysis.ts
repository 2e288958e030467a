/*
 * Builds one lesson record on finding out who caused a delay, mixing fixed prose with figures
 * worked out from shared case data. Two totals are summed from the delay windows while the module
 * loads, and the exported object then writes them, and amounts made from them and the day rates,
 * into its text. The table of windows runs over the same list, so its rows and the totals come
 * from one source. The list of evidence is kept here and joined to the windows by position alone.
 * Figures typed into the prose do not follow the case data.
 */
import { sum } from '../../../../src/basics/numbers';
import { money } from '../../../pieces/numbers';
import { dayRates, delayWindows } from '../../cases';
import type { CourseLesson } from '../../records';

/**
 * Days from all windows that count for the employer, kept apart from the contractor's because each
 * sum has its own consequence: this one becomes extra time, the other is priced at the damages
 * rate. The two are added only to give the total delay. The warning prints this sum minus the
 * contractor's as an extension that is left over, so it has to stay the larger of the two. With 50
 * and 20 days it reads 50 − 20 = 30; with 20 and 50 it would speak of −30 days of extension.
 */
const employerDays = sum(delayWindows.map(({ employer }) => employer));
/**
 * The contractor's share, which the text multiplies by the damages rate. The warning's factor of
 * two follows from the algebra: the total is employer + contractor, the wrongly netted extension
 * is employer − contractor, and what remains without an extension is twice the contractor's days.
 * With 50 and 20 days, 70 are late, 30 would be excused and 40 would be charged instead of 20.
 * That is why the text can say that the bill doubles whatever the case data hold, as long as this
 * sum is above zero.
 */
const contractorDays = sum(delayWindows.map(({ contractor }) => contractor));

/** Where the days of each window can be looked up. */
const evidence = [
  'The handover record of the site',
  'The report of the failed test',
  'The variation order for the bays',
  'Daily reports of the wiring crews',
];

/**
 * The row built for each window takes its proof from the evidence list by index, so both lists
 * need the same order and length; a fifth window would get undefined in its last cell. A row names
 * one party: with employer 12 and contractor 5 it shows the 12, while the 5 still enters the
 * contractor's total, so the column matches the totals only if each window belongs to one side.
 * The prose also says four windows in words. In the question the answer 3 counts from zero and
 * means the fourth option; the explanation calls the first three A to C, so reordering options
 * touches both.
 */
export const delayAnalysis: CourseLesson = {
  id: 'L18',
  lvl: 4,
  t: 'Analysing delay',
  sub: 'Looking forward or back, six methods and what they need, time impact analysis, and delay window by window',
  body: [
    {
      p: `Our substation is ${employerDays + contractorDays} days late, and everybody agrees on that. They disagree on whose days these are. There is no single right way to find out; there is only the one that fits the records that you hold and the question that is being asked.`,
    },

    { h: 'Two questions that sort all methods' },
    {
      p: 'Ask of any method when it is used, and what it does with the delay. The figure sorts four of them. Their MIP numbers come from a catalogue that you will meet further down.',
    },
    { ig: 'delaymatrix' },
    {
      ul: [
        '<b>Prospective or retrospective.</b> A prospective analysis estimates, during the works, what an event will do. A retrospective one finds out what it did.',
        '<b>Additive or subtractive.</b> An additive method inserts the delays into a plan and sees how far the finish moves out. A subtractive one removes them from what was built, and sees how far it moves back.',
      ],
    },

    { h: 'Six methods' },
    {
      p: 'The Delay and Disruption Protocol of the Society of Construction Law (SCL) is quoted far beyond England. Its second edition, of 2017, describes six methods:',
    },
    {
      tbl: [
        ['Method', 'Type', 'Records needed', 'Strength', 'Weakness'],
        [
          ['<b>Impacted as-planned</b>', 'Prospective, additive', 'The baseline', 'Quick', 'Ignores what happened'],
          [
            '<b>Time impact analysis</b>',
            'Prospective, additive',
            'The baseline and its updates',
            'Knows the state of the job at each event',
            'Much work, many assumptions',
          ],
          [
            '<b>Time slice windows</b>',
            'Retrospective',
            'Good, regular updates',
            'Follows the critical path as it moves',
            'No better than the updates',
          ],
          [
            '<b>As-planned v as-built windows</b>',
            'Retrospective',
            'The baseline and actual dates',
            'Works without updates',
            'What was critical is a matter of judgement',
          ],
          [
            '<b>Retrospective longest path</b>',
            'Retrospective',
            'A complete as-built programme',
            'Begins with what was built',
            'Sees the path only from the end',
          ],
          [
            '<b>Collapsed as-built</b>',
            'Retrospective, subtractive',
            'The as-built programme with its logic',
            'Needs no baseline',
            'The logic has to be reconstructed',
          ],
        ],
      ],
    },

    { h: 'Impacted as-planned and time impact analysis' },
    {
      p: 'These two are often mistaken for each other, because both insert the event into a programme. It is not the same programme:',
    },
    {
      tbl: [
        ['', 'Impacted as-planned', 'Time impact analysis'],
        [
          ['Base programme', 'The original baseline', 'The last update before the event'],
          ['Progress so far', 'Ignored', 'Taken into account'],
          ['The events', 'Into one programme', 'One after the other, each into its own'],
          ['Reflects', 'What was once intended', 'Where the job stood'],
          ['Credibility', 'Low', 'High, if the updates are sound'],
        ],
      ],
    },
    {
      p: 'In the baseline, the cable chain had 20 days of float. When the client’s event of 55 days struck, that float was long gone. Impacted as-planned still lets the event use it, and finds 35 days of delay; time impact analysis finds 55. The first can even blame a chain that has not been critical for a year.',
    },
    { w: 'tia' },

    { h: 'Time impact analysis in four steps' },
    {
      ol: [
        '<b>Take the programme as it stood</b> just before the event: the last update, with the progress up to that day.',
        '<b>Insert the event</b> as a small network of its own, a fragnet, linked to the work that it holds up: “Order the new bays”, “Deliver them”, “Install them”, and from there to the cable.',
        '<b>Reschedule and measure</b> how far completion has moved. If it goes from 14 March to 8 May, the impact of this event is 55 days.',
        '<b>Go on to the next event</b> in order of date, and begin again with the programme as it stood then.',
      ],
    },
    {
      ok: [
        'Why the order matters',
        'A chain has 10 days of float. The client’s late drawing costs 10 days, and then a crane of yours breaks down for 10. In this order the drawing uses up the float, and the delay is yours. Insert the crane first, and it is the client’s. So take the events as they came.',
      ],
    },

    { h: 'The protocols of AACE International' },
    {
      p: 'AACE International, an association of cost engineers, sorts the same methods more finely in its recommended practice 29R-03. Experts quote its numbers, the method implementation protocols or MIPs. They follow from four questions:',
    },
    {
      fx: `<b>timing</b>
during the works, or after
<b>basic method</b>
observe it, or model it
<b>specific method</b>
static or dynamic,
additive or subtractive
<b>implementation</b>
in one piece or by period,
one programme or several`,
    },
    {
      tbl: [
        ['MIP', 'Family', 'Common name'],
        [
          ['3.1', 'Observed, static', 'As-planned v as-built, over the whole project'],
          ['3.2', 'Observed, static', 'As-planned v as-built, by period'],
          ['3.3', 'Observed, dynamic', 'Windows on the updates as they were'],
          ['3.4', 'Observed, dynamic', 'The same, with progress and changes of logic kept apart'],
          ['3.5', 'Observed, dynamic', 'Windows on corrected or recreated updates'],
          ['3.6', 'Modelled, additive', 'Impacted as-planned'],
          ['3.7', 'Modelled, additive', 'Time impact analysis'],
          ['3.8', 'Modelled, subtractive', 'Collapsed as-built, from a single programme'],
          ['3.9', 'Modelled, subtractive', 'Collapsed as-built, from several programmes'],
        ],
      ],
    },
    {
      tip: [
        'Two numbers worth remembering',
        '3.6 is impacted as-planned, with a single base programme. 3.7 is time impact analysis, with an updated one for each event. If a report calls itself a time impact analysis and uses only the baseline, it is a 3.6.',
      ],
    },

    { h: 'Delay window by window' },
    {
      p: 'Cut the project into periods. Ask for each of them which chain drove completion, how many days it lost, and through whom. The first eighteen months of our substation fall into four windows:',
    },
    { ig: 'windows' },
    {
      p: 'Each window has another driving chain. The project first waited for foundations, then for a factory, then for bays that were not even in the baseline, and in the end for its own electricians. An opinion on who was late is worth little, so write beside each window what shows it:',
    },
    {
      tbl: [
        ['Window', 'What drove completion', 'Days lost', 'What shows it'],
        delayWindows.map(({ id, path, employer, contractor }, place) => [
          `<b>${id}</b>`,
          path.join(' → '),
          employer > 0 ? `${employer}, employer` : `${contractor}, contractor`,
          evidence[place],
        ]),
      ],
    },
    {
      p: `What does that bring? For the days that the employer drove, the contractor gets more time: completion moves by ${employerDays} days, and no damages are due for them. The cost of the longer stay is a claim of its own (lesson 4.3), at AED ${money(dayRates.prolongation)} a day.`,
    },
    {
      p: `For the ${contractorDays} days that it drove itself, the contractor pays damages: at AED ${money(dayRates.damages)} a day, ${money(contractorDays * dayRates.damages)}. Both are judged event by event and then added up for each party. The money of the two sides may meet on one invoice.`,
    },
    {
      warn: [
        'Never set one side’s days off against the other’s',
        `${employerDays} − ${contractorDays} = ${employerDays - contractorDays} is the dearest subtraction in the trade. With only ${employerDays - contractorDays} days of extension, damages run on ${2 * contractorDays} of the ${employerDays + contractorDays} days instead of ${contractorDays}. The bill doubles to AED ${money(2 * contractorDays * dayRates.damages)}.`,
      ],
    },
    {
      ok: [
        'What makes it hold up before a tribunal',
        'The updates were made at the time, and not for the dispute. The windows follow from events and not from the result. Every correction to an update is disclosed. And the site diary tells the same story.',
      ],
    },
    { w: 'windows' },

    { h: 'Choosing a method' },
    { p: 'Ask an expert for the best method, and you get questions back. They come in this order:' },
    {
      ol: [
        '<b>What does the contract say?</b> If it prescribes a method, that is the method.',
        '<b>Which records exist?</b> Without updates there are no time slices.',
        '<b>When is the question asked?</b> During the works you look ahead. Afterwards you look at what happened.',
        '<b>What is at stake?</b> Nobody spends AED 400,000 on a claim worth 300,000.',
      ],
    },
    {
      warn: [
        'Do not name a method before you have seen the records',
        '“We will do a time impact analysis” sounds competent, and it is the commonest wrong answer. If nobody kept the updates, the method that everyone has heard of is the one that you cannot use.',
      ],
    },
    {
      say: [
        'Delay expert, arbitration practice',
        'People want to know my method. I ask for their monthly files, and then I can tell them.',
      ],
    },
  ],
  check: {
    type: 'mcq',
    q: 'Three years after completion, a contractor has to show who delayed the project. It kept sound monthly updates, but there is no as-built programme with logic. <b>Which primary method can be defended best?</b>',
    opts: [
      'Impacted as-planned, since it needs nothing but the baseline.',
      'Collapsed as-built, since it begins with what was really built.',
      'Prospective time impact analysis, since it is the best known.',
      'Time slice windows, since the updates show the critical path as it moved.',
    ],
    a: 3,
    hint: 'The question is asked afterwards. Which of the methods looks back, and lives on the records that exist?',
    why: 'The updates were made at the time, and show month by month which chain drove completion and how far it slipped. Impacted as-planned ignores all that happened (A). Collapsed as-built needs logic that does not exist and would have to be invented (B). A prospective analysis estimates what an event will do, and three years later everybody can see what it did (C).',
  },
};
