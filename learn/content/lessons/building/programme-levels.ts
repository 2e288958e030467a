/*
 * Holds one lesson as a constant of fixed text, checked against the lesson type when it is
 * compiled and calculating nothing at run time. The body moves from the levels of detail to the
 * rule that summaries come from one set of data, then to the frozen baseline, the reasons for
 * replacing it, and what is handed in with it. That order matters, since the later sections use
 * level 3 and the baseline as terms already explained. The closing question applies the section on
 * replacement to a contractor who is late by his own fault, and its answer rests on the warning
 * given there.
 */
import type { CourseLesson } from '../../records';

/**
 * Several sentences announce a number that the list or table after them has to match: five levels,
 * three baselines, four reasons, eight things to submit. Nothing checks this, so a row added or
 * removed means editing the sentence too. The 2,140 activities have to stay within the 800 to
 * 5,000 of the level 3 row. In the example of the extension, 70 days late less 45 granted leaves
 * the 25 that stay visible. The 3 in the question counts from zero and means the fourth option;
 * the explanation speaks of the other three as A, B and C, so their order is fixed as well.
 */
export const programmeLevels: CourseLesson = {
  id: 'L7',
  lvl: 2,
  t: 'Programme levels and the baseline',
  sub: 'One programme at five levels of detail, the baseline that freezes it, and the few reasons to replace that',
  body: [
    {
      p: 'The board of the utility wants to see our substation on one page. The foreman in the cable trench wants to know about Tuesday. Both look at the same programme, at two resolutions, and trouble begins when somebody keeps two files instead.',
    },

    { h: 'Five levels for five readers' },
    { ig: 'levels' },
    {
      tbl: [
        ['Level', 'Name', 'Lines', 'Who reads it, and what for', 'Updated'],
        [
          ['1', 'Master', '10–25', 'Board, client’s executives: will it be ready?', 'Monthly'],
          ['2', 'Summary', '50–150', 'Project director: which area is slipping?', 'Monthly'],
          ['3', '<b>Control</b>', '800–5,000', 'Project team, engineer: what drives completion?', 'Monthly'],
          ['4', 'Detail', 'As needed', 'Construction managers: what has to be ready next month?', 'Weekly'],
          ['5', 'Look-ahead', 'As needed', 'Foremen and crews: who works where on Tuesday?', 'Weekly'],
        ],
      ],
    },
    {
      p: '<b>Level 3 is the programme of the contract.</b> It is submitted, baselined and measured against, and if it comes to a dispute, it is the one that is taken apart. Ours has 2,140 activities. With far fewer, delays disappear inside long bars. With far more, the monthly update turns into guesswork.',
    },

    { h: 'All levels from one set of data' },
    {
      ok: [
        'Summaries are calculated, not drawn',
        'Levels 1 and 2 come out of the level 3 file at the press of a key, by WBS summaries or by grouping on an activity code, a label such as the area or the trade. If the management summary takes an afternoon, somebody is drawing it.',
      ],
    },
    {
      p: 'A summary that is kept by hand is right on the day it is made. A month later the level 3 forecast has moved by three weeks, the board still sees the old date, and the first to notice is the client.',
    },
    {
      p: 'The same holds downwards. A look-ahead is taken from level 3 and refined with the foremen, and what came of it goes back into level 3 as progress. If it lives in a spreadsheet of its own, the site follows one plan and the contract another.',
    },

    { h: 'The baseline' },
    {
      def: ['Baseline', 'The agreed plan, frozen on a certain date, against which all later progress is measured.'],
    },
    {
      p: 'A baseline is worth something because nobody changes it. Edit a single date “to make it more realistic”, and the delay that it was there to show is gone, together with the evidence of who caused it. In P6, create it as a copy on the day of the approval, and assign it as the project baseline. Without an assigned baseline, P6 compares the programme with itself, and every variance is zero.',
    },
    { ig: 'baseline' },
    { p: 'Three baselines are frozen at the same moment, because each says little without the others:' },
    {
      ul: [
        '<b>Scope.</b> The WBS and its dictionary: what has been promised.',
        '<b>Schedule.</b> Dates, durations and logic: when, and in what order.',
        '<b>Cost.</b> The budget spread over time. Added up month by month, it is the curve of planned value (PV) on which level 3 of this course stands.',
      ],
    },

    { h: 'When a new baseline is justified' },
    {
      p: 'A baseline can be replaced by agreement, when the promise itself has changed or was written down wrongly. Four reasons count:',
    },
    {
      ol: [
        '<b>An approved variation.</b> The client orders additional 33 kV bays, and the scope is no longer the one that was frozen.',
        '<b>An extension of time that has been granted.</b> The contract date itself has moved.',
        '<b>A major reduction of scope.</b> Work that will not be done must not count as planned.',
        '<b>An error that both parties acknowledge in writing.</b> A calendar without public holidays, for instance.',
      ],
    },
    {
      warn: [
        'Being late is not a reason',
        'Give a late project a new baseline, and it is on time again overnight. Lateness calls for a <b>recovery schedule</b>: a plan to regain the date, measured against the baseline that is still in force (lesson 3.5). The monthly report then shows three dates: what was promised, what is forecast, and what the recovery aims at.',
      ],
    },
    {
      p: 'Change only what the reason covers. If 45 days have been granted and the project is 70 days late, the new baseline moves by 45, and the other 25 stay visible. Keep every superseded baseline on file, with the letter that approved its successor. Together they are the history of the project, and in a dispute they are asked for first.',
    },

    { h: 'What belongs in a baseline submission' },
    {
      p: 'A programme is ready when every package has its activities, each duration its quantity and each link its reason, and when the calculated finish meets the contract without a pinned date. A reviewer who receives nothing but the file has to guess at all that, and will not guess in your favour. Submit eight things:',
    },
    {
      tbl: [
        ['Component', 'What it holds', 'Why a reviewer wants it'],
        [
          ['Narrative', 'The basis of schedule (lesson 1.3)', 'To judge the plan and not only its arithmetic'],
          ['Native file', 'Logic, calendars and codes', 'A print cannot be recalculated'],
          ['Critical path', 'The longest path, explained', 'To see whether it can be believed'],
          ['Calendars', 'Days, hours, holidays', 'Their errors move everything'],
          ['Histograms', 'Crews and plant by month', 'Work that cannot be manned cannot be on time'],
          ['S-curve', 'Planned progress and value by month', 'All later reports are measured by it'],
          ['Milestones', 'Each contract date beside its forecast', 'To find the promise that is not kept'],
          ['Register of constraints', 'Every imposed date with its reason', 'Imposed dates hide delay'],
        ],
      ],
    },
    {
      tip: [
        'Enclose your own DCMA report',
        'Run the fourteen checks of lesson 3.3 yourself and justify every one that fails in a sentence. The reviewer runs them anyway. A failure that you explain is a decision; a failure that they find is a defect.',
      ],
    },
    {
      say: [
        'Planning reviewer, project management consultant',
        'I approve programmes with problems in them every month. I return those whose author hoped that I would not notice.',
      ],
    },
  ],
  check: {
    type: 'mcq',
    q: 'A project is 70 days late, through its contractor’s own fault. The contractor proposes a new baseline with today’s forecast dates, “so that the reports become meaningful again”. <b>What is the strongest objection?</b>',
    opts: [
      'The forecast dates will have changed again by next month.',
      'A new baseline means another review and another DCMA report.',
      'The look-aheads of all trades would have to be issued anew.',
      'The 70 days would vanish from the record, and with them the proof of who lost them.',
    ],
    a: 3,
    hint: 'Ask what the baseline is there to show, and whether it could still show it.',
    why: 'Measured against its own forecast, the project is on time from that day on, and nobody can say any more that 70 days were lost, when, or by whom. The right answer to lateness is a recovery schedule against the baseline in force. Forecasts do change (A), and a review and new look-aheads do cost work (B, C), but these are inconveniences; the lost record cannot be made good.',
  },
};
