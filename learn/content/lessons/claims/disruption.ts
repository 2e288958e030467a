/*
 * Sets out a lesson on lost productivity around two small calculations of the same form, one for
 * the worked example and one for the closing question. Each takes hours per metre from an
 * undisturbed stretch, applies that rate to the metres of a disturbed one, and treats the hours
 * above the result as lost. The constants are evaluated from top to bottom when the module loads,
 * and the lesson's template strings read them afterwards, so they must stay above the export.
 * Changing a measured quantity therefore changes the derived figures in the text, but not the
 * words around them.
 */
import { money, num } from '../../../pieces/numbers';
import type { CourseLesson } from '../../records';

/** Pulling the 33 kV cable, while the crew was alone on the route and while it was not. */
const clean = { metres: 6000, hours: 2400 };
/**
 * These metres come on top of the clean ones and do not contain them, since the introduction adds
 * both to 14,400 m. It also says that more than half of the route was shared, which holds at 8,400
 * of 14,400, about 58%, and has to be checked by hand when either length changes.
 */
const disrupted = { metres: 8400, hours: 5460 };
/**
 * AED for one man-hour. It is printed as it stands and multiplied by the lost hours: 2,100 × 45 =
 * 94,500.
 */
const wage = 45;
/**
 * Hours per metre, not metres per hour, so a higher figure means slower work: 2,400 ÷ 6,000 = 0.4.
 * This rate is the yardstick for the second stretch, and the length it is divided by must not be
 * zero.
 */
const cleanRate = clean.hours / clean.metres;
/**
 * Serves the displayed formula only: 5,460 ÷ 8,400 = 0.65 hours per metre. The loss itself is
 * calculated without it, from the total hours.
 */
const disruptedRate = disrupted.hours / disrupted.metres;
/**
 * Hours worked minus the hours that the same metres would have taken at the clean rate: 5,460 −
 * 0.4 × 8,400 = 5,460 − 3,360 = 2,100. The lesson prints the equivalent form (0.65 − 0.4) × 8,400,
 * which gives the same 2,100. Multiplying by the disturbed metres is essential, because the
 * stretches differ in length and their total hours cannot be compared directly. If the disturbed
 * rate were the lower one, the result would be negative and the text about lost hours would no
 * longer fit.
 */
const lost = disrupted.hours - cleanRate * disrupted.metres;

/** Installing the cable tray of the question. */
const asked = { clean: { metres: 3200, hours: 1600 }, disrupted: { metres: 4500, hours: 3330 } };
/**
 * The question repeats the method with its own figures, so a reader cannot copy the result of the
 * example: 1,600 ÷ 3,200 = 0.5 hours per metre.
 */
const askedRate = asked.clean.hours / asked.clean.metres;
/**
 * Hours the disturbed tray would have needed without disruption, 0.5 × 4,500 = 2,250. The answer
 * is what was worked beyond that, 3,330 − 2,250 = 1,080.
 */
const expected = askedRate * asked.disrupted.metres;

/**
 * The answer and its explanation both subtract the same expected hours, so they cannot drift
 * apart. The explanation also works out the tempting wrong result, 3,330 − 1,600 = 1,730, which
 * lies far outside the tol of 5 and so stays distinct from 1,080. In the advice on fair
 * comparison, 300 hours are typed twice, once in the sentence and once in the subtraction that
 * leaves 1,800; change them together, and keep them below the lost hours. The lines of the formula
 * block start at the margin because a template string keeps indentation and line breaks as part of
 * its text.
 */
export const disruption: CourseLesson = {
  id: 'L20',
  lvl: 4,
  t: 'Disruption and lost productivity',
  sub: 'A loss that no bar chart shows, its usual causes, the measured mile, and records to keep from the start',
  body: [
    {
      p: `All ${money(clean.metres + disrupted.metres)} m of cable were in the trench on the planned day. The bar chart shows a perfect activity. The wages show ${money(lost)} man-hours too many, because on more than half of the route the crew shared the trench with the client’s drainage contractor, and needed more people to keep its date. That is disruption. It costs money even if nothing is late, and it is harder to prove than delay.`,
    },

    { h: 'Lost time and lost productivity' },
    {
      tbl: [
        ['', 'Delay', 'Disruption'],
        [
          ['What is lost', 'Time at the end of the project', 'Output in each hour worked'],
          ['Where it shows', 'In the programme', 'In man-hours and quantities'],
          ['Claimed as', 'Extension of time and prolongation', 'Additional labour and plant'],
          ['Without the other', 'Yes: a crew that waits is not slow', 'Yes: a slow crew may still be on time'],
        ],
      ],
    },
    {
      p: 'They often come together, and have to be kept apart in a claim. An hour that has been claimed as prolongation cannot be claimed again as disruption, and that is what the other side looks for first.',
    },

    { h: 'What disrupts a site' },
    {
      ul: [
        '<b>Trade stacking.</b> Four trades share a room that was planned for one after the other.',
        '<b>Working out of sequence.</b> The crew does what is possible instead of what comes next, and has to come back.',
        '<b>Long overtime.</b> After some weeks of sixty hours, the last hour of the day produces little besides mistakes.',
        '<b>Diluted crews.</b> Twenty new people arrive, and the experienced ones spend the day explaining.',
        '<b>Repeated re-mobilisation.</b> Pack up, move, and return three weeks later for the last 50 m.',
        '<b>Rework after design changes.</b> What was built yesterday comes down today.',
      ],
    },

    { h: 'Six ways to prove it' },
    {
      p: 'AACE International compares the methods in its recommended practice 25R-03 on lost labour productivity. The closer the evidence lies to your own site, the more it is worth:',
    },
    { ig: 'disruption' },
    {
      tbl: [
        ['#', 'Method', 'What it compares with', 'What the other side says'],
        [
          [
            '1',
            '<b>Measured mile</b>',
            'The same work on the same job, undisturbed',
            '“Your good month was an easy one”',
          ],
          [
            '2',
            '<b>Earned value, baseline</b>',
            'The productivity that the project had planned',
            '“You never reached it, not even in peace”',
          ],
          ['3', '<b>Comparable work</b>', 'Similar work on other jobs', '“That was another site”'],
          ['4', '<b>Industry studies</b>', 'Published factors', '“That was another country”'],
          [
            '5',
            '<b>Modified total cost</b>',
            'The tender, with one’s own mistakes taken out',
            '“Here is one that you forgot”',
          ],
          ['6', '<b>Total cost</b>', 'The tender', '“It was too low”'],
        ],
      ],
    },
    {
      warn: [
        'Why total cost claims fail',
        '“It has cost AED 9 million more than we tendered, so you owe us 9 million.” That holds only if the tender was right, the contractor made no mistakes, and everything else was the client’s fault. One bad week of your own brings it down.',
      ],
    },

    { h: 'The measured mile' },
    {
      def: [
        'Measured mile',
        'A stretch of work that was done without disruption. It shows what the same people achieve when they are left alone.',
      ],
    },
    {
      p: `In April our cable crew had the trench to itself, and pulled ${money(clean.metres)} m. From May on the drainage contractor was in its way, and it needed more hours for each metre. Divide the hours by the metres for both stretches, and charge the difference on the metres of the second:`,
    },
    {
      fx: `undisturbed
${money(clean.hours)} h ÷ ${money(clean.metres)} m = ${num(cleanRate)} h/m

disrupted
${money(disrupted.hours)} h ÷ ${money(disrupted.metres)} m = ${num(disruptedRate)} h/m

lost man-hours
(${num(disruptedRate)} − ${num(cleanRate)}) × ${money(disrupted.metres)} = <b>${money(lost)}</b>

their cost
${money(lost)} × AED ${wage} = <b>AED ${money(lost * wage)}</b>`,
    },
    {
      ok: [
        'What makes the comparison fair',
        `Compare the same work, done by the same kind of crew, on similar ground. Let the clean stretch be long enough to be typical. And take out the hours that you lost yourself: if your own winch stood still for 300 of them, claim ${money(lost - 300)}, before somebody else does the sum.`,
      ],
    },
    {
      p: 'If the job was disturbed from its first day, there is no clean stretch. Then compare with the rates of your baseline, or with similar work elsewhere. Both are weaker, because you compare with an intention or with somebody else’s job.',
    },

    { h: 'Records from the first month' },
    {
      p: 'Disruption is proved with records that look pointless while you make them. In the first month, nobody knows which stretch will turn out to be the clean one.',
    },
    {
      p: 'If all hours are booked to “cable works”, the good metres can never be told from the bad. So put a code for the activity and one for the area on the timesheet, before the first one is filled in. Six records a week are enough:',
    },
    {
      ul: [
        '<b>Man-hours by activity,</b> and not by trade.',
        '<b>Man-hours by area,</b> so that one stretch can be compared with another.',
        '<b>Installed quantities</b> for the same activities and areas.',
        '<b>Daily allocation sheets:</b> who worked where.',
        '<b>Photographs</b> with their date and place.',
        '<b>A log of constraints:</b> what stood in the way, and from when to when.',
      ],
    },
    {
      tip: [
        'Divide once a month',
        'Work out the man-hours for each metre, cubic metre and panel every month, and plot them. When a line jumps, write down the reason on that day. You have just marked both ends of your measured mile.',
      ],
    },
    {
      say: [
        'Quantity surveyor, cabling subcontractor',
        'We knew that we had been disrupted. All that our records could show was that we had been expensive.',
      ],
    },
  ],
  check: {
    type: 'calc',
    q: `While it was undisturbed, a crew installed ${money(asked.clean.metres)} m of cable tray in ${money(asked.clean.hours)} man-hours. Later, with other trades in the same rooms, it installed ${money(asked.disrupted.metres)} m in ${money(asked.disrupted.hours)} man-hours. <b>How many man-hours were lost to disruption?</b> Answer with a whole number.`,
    a: asked.disrupted.hours - expected,
    tol: 5,
    unit: 'man-hours',
    hint: 'How many man-hours would the second stretch have taken at the rate of the first?',
    why: `Undisturbed, a metre took ${money(asked.clean.hours)} ÷ ${money(asked.clean.metres)} = ${num(askedRate)} man-hours. At that rate ${money(asked.disrupted.metres)} m take ${money(expected)}. The crew needed ${money(asked.disrupted.hours)}, so ${money(asked.disrupted.hours)} − ${money(expected)} = <b>${money(asked.disrupted.hours - expected)} man-hours</b> were lost. The difference between the two totals, ${money(asked.disrupted.hours - asked.clean.hours)}, says nothing, since the stretches are not of the same length.`,
  },
};
