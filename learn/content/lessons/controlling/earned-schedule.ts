/*
 * Turns an amount of earned value into a point in time on the planned curve, and builds a lesson
 * around the result. The shared case supplies the earned value, the current month and the planned
 * duration, and the curve supplies the planned value by month. The constants go step by step from
 * the two neighbouring months to a fraction, a time and an index, each relying on the one before.
 * The exported lesson prints every step, and closes with a question that has its own figures and
 * starts from a given earned schedule.
 */
import { roundTo } from '../../../../src/basics/numbers';
import { num } from '../../../pieces/numbers';
import { earnedScheduleCase, plannedValue } from '../../cases';
import type { CourseLesson } from '../../records';

/**
 * The earned amount must be in the same unit as the planned curve, AED million, since the two are
 * subtracted and divided directly.
 */
const { earned, month, plannedMonths } = earnedScheduleCase;
/**
 * Looks planned values up by month number instead of by position in the list, so the curve need
 * not start at month 0 or 1. It has to contain the current month as well as the two months around
 * the earned value. Should a month occur twice, the later entry wins.
 */
const valueAt = new Map(plannedValue);

/** The last whole month that has been earned, and what has been earned of the next. */
const whole = 10;
/**
 * The lower end of the interval, which must not be above the earned value. The month is fixed by
 * hand and not searched for, so new case figures may require another one. The exclamation mark
 * only silences the type checker: for a month that is not on the curve the value is undefined, and
 * every figure derived from it becomes NaN.
 */
const from = valueAt.get(whole)!;
/**
 * The upper end, which has to lie above the earned value. If it equalled the lower end, the next
 * line would divide by zero.
 */
const to = valueAt.get(whole + 1)!;
/**
 * Linear interpolation, which assumes that value is planned evenly within the month. If 64 were
 * planned by the lower month, 80 by the next, and 70 were earned, the result would be 6 ÷ 16 =
 * 0.375. With the right month chosen it is at least 0 and below 1.
 */
const fraction = (earned - from) / (to - from);
/**
 * Months on the planned curve, not months that have passed. A fraction of 0.375 would give 10.375.
 */
const schedule = whole + fraction;
/**
 * Dividing by the months that have passed makes values below 1 mean late: 10.375 after 12 months
 * would be about 0.865. The planned duration divided by this index gives the forecast, so a lower
 * index means a longer project.
 */
const index = schedule / month;

/** The project of the question, in months. */
const asked = { planned: 20, elapsed: 12, earned: 9.9 };
/**
 * The elapsed share comes first, 9.9 ÷ 12 = 0.825, and then 20 ÷ 0.825 gives about 24.24 months.
 * It is left unrounded here; the answer and the explanation each bring it to one decimal, 24.2.
 */
const forecast = asked.planned / (asked.earned / asked.elapsed);

/**
 * Some wording holds only while the case is late. The minus sign before the variance is typed and
 * the number after it is month minus schedule, so an early project would show two signs. The table
 * prints the first six entries of the curve, which should include the months the steps refer to,
 * and "almost nine more than planned" is plain text. In the question, merely adding the 2.1 lost
 * months gives 22.1, which is more than the tol of 0.3 away from 24.2 and so does not pass for the
 * right method.
 */
export const earnedSchedule: CourseLesson = {
  id: 'L13',
  lvl: 3,
  t: 'Earned schedule',
  sub: 'Why the SPI of a late project ends at 1.00, and how to read its delay in months',
  body: [
    {
      p: `Earned value tells you that the GIS and equipment are AED ${valueAt.get(month)! - earned} million behind. The client asks how late they are, and an amount of money is no answer to that. Earned schedule finds it in the same figures. It needs one more look at the planned curve, and ten minutes a month.`,
    },

    { h: 'Why SPI returns to 1.00' },
    {
      p: 'SPI compares the work that is done with the work that should be done. When a project is finished, all of its work is done, and all of it should be. Both are then equal to the budget, however long it took:',
    },
    {
      fx: `on the last day
EV  = PV = BAC
SPI = BAC ÷ BAC = <b>1.00</b>
SV  = BAC − BAC = <b>0</b>`,
    },
    {
      p: 'Take a job worth AED 100 million that is planned for 20 months and takes 25. In month 20 the plan has asked for all 100, and 80 are done: SPI is 0.80. With 92 done in month 23 it is 0.92, and in month 25 it is 1.00. The work is not going any better; the plan has simply run out of work to ask for. So expect SPI to recover by itself over the last third of a late project.',
    },
    { ig: 'spiconverge' },
    {
      warn: [
        'SPI 0.98, and five months late',
        'How can that be? Clients ask it, and so do interviewers. The project is near its end, where SPI has stopped meaning anything. The level 3 review asks you the same, with figures.',
      ],
    },

    { h: 'Reading the gap in time' },
    {
      p: 'Take today’s earned value, and go along the planned curve to the day on which it should have been earned. How far that day lies behind today is the delay.',
    },
    {
      def: [
        'Earned schedule',
        'The time at which the planned value was equal to today’s earned value. In short: ES, like the early start of lesson 1.5, with which it has nothing to do.',
      ],
    },
    { ig: 'esgap' },
    {
      fx: `C  = last whole month earned
I  = (EV − PV of C)
     ÷ (PV of C+1 − PV of C)
<b>ES = C + I</b>
AT = months that have passed

SV(t)   = ES − AT
SPI(t)  = ES ÷ AT
IEAC(t) = planned ÷ SPI(t)`,
    },

    { h: 'A worked case' },
    {
      p: `The GIS and equipment of our substation, a branch worth AED 123 million (lesson 1.2), are planned for ${plannedMonths} months. At the end of month ${month} they have earned ${earned} million. This is what the baseline had planned by then, added up by month:`,
    },
    {
      tbl: [
        ['End of month', 'Planned value, AED million'],
        plannedValue.slice(0, 6).map(([at, value]) => [String(at), num(value, 1)]),
      ],
    },
    {
      ol: [
        `<b>The whole month.</b> ${earned} lies between month ${whole} (${from}) and month ${whole + 1} (${to}), so C = ${whole}.`,
        `<b>The fraction.</b> I = (${earned} − ${from}) ÷ (${to} − ${from}) = ${num(fraction)}.`,
        `<b>Earned schedule.</b> ES = ${whole} + ${num(fraction)} = ${num(schedule)} months.`,
        `<b>Variance.</b> SV(t) = ${num(schedule)} − ${month} = −${num(month - schedule)} months.`,
        `<b>Index.</b> SPI(t) = ${num(schedule)} ÷ ${month} = ${num(index, 3)}.`,
        `<b>Forecast.</b> IEAC(t) = ${plannedMonths} ÷ ${num(index, 3)} = ${num(plannedMonths / index, 1)} months, almost nine more than planned.`,
      ],
    },
    {
      p: `On the same day the conventional SPI is ${earned} ÷ ${valueAt.get(month)} = ${num(earned / valueAt.get(month)!, 3)}. It looks worse, because the planned curve is steep here and a month of delay costs much value. Neither index is wrong: one is a ratio of money, the other of time. Move the sliders, and watch both gaps.`,
    },
    { w: 'es' },

    { h: 'What SPI(t) tells you' },
    {
      tbl: [
        ['SPI(t)', 'Reading'],
        [
          ['1.00 or more', 'On time or ahead'],
          ['0.95 to 1.00', 'Nearly on time; the trend decides'],
          ['0.85 to 0.95', 'Late, and later each month if nothing changes'],
          ['Below 0.85', 'Seriously late; a forecast that keeps the date needs proof'],
        ],
      ],
    },
    {
      ok: [
        'It stays honest to the last day',
        'A project planned for 24 months is finished after 30. On that day its earned schedule is 24, and 30 months have passed: SPI(t) is 0.80, while SPI shows 1.00. The time that has passed never stops growing, and that keeps the index true.',
      ],
    },

    { h: 'Beside the critical path' },
    {
      p: 'Earned schedule knows nothing of your logic, and the critical path nothing of your productivity. Each sees what the other does not:',
    },
    {
      tbl: [
        ['', 'Earned schedule', 'Critical path'],
        [
          ['Measures', 'The pace of all work', 'The longest chain of work'],
          ['Adds up', 'Everything, into one figure', 'Nothing; one chain decides'],
          ['Is blind to', 'A single late chain on a busy site', 'Slow work off that chain'],
          ['Use it to', 'Question a forecast', 'Make one'],
        ],
      ],
    },
    {
      p: 'A site can be busy everywhere, with an SPI(t) of 1.02, while the one activity that energisation waits for has not begun. It also happens the other way round: the critical path is on time, all else is sinking, and in the last quarter everything becomes critical at once.',
    },
    {
      tip: [
        'Challenge the forecast with it',
        `If the programme says 25 months and IEAC(t) says ${num(plannedMonths / index, 1)}, ask what will be done differently from now on. If the answer is a second crew for the GIS bays, look for it in the histogram. If there is no answer, the programme is hoping.`,
      ],
    },
  ],
  check: {
    type: 'calc',
    q: `A project was planned for ${asked.planned} months. After ${asked.elapsed} months its earned schedule is ${asked.earned} months. <b>What is its IEAC(t)?</b> Answer in months, to one decimal place.`,
    a: roundTo(forecast, 1),
    tol: 0.3,
    unit: 'months',
    hint: 'Divide the earned schedule by the time that has passed, and the planned duration by the result.',
    why: `SPI(t) = ${asked.earned} ÷ ${asked.elapsed} = ${num(asked.earned / asked.elapsed, 3)}, and IEAC(t) = ${asked.planned} ÷ ${num(asked.earned / asked.elapsed, 3)} = <b>${num(forecast, 1)} months</b>. If you only add the ${num(asked.elapsed - asked.earned, 1)} months that are lost already, you get ${num(asked.planned + asked.elapsed - asked.earned, 1)}, and assume that no more will be lost.`,
  },
};
