/*
 * Exports a lesson record on uncertain durations, from three-point estimates through the spread of
 * a path to simulation and a visible reserve. Two sets of figures feed it and must not be
 * confused. The shared case of the bay installation fills the opening paragraph and the worked
 * formula in the body, whereas the question at the end has two activities of its own, from which
 * its deviations, answer and explanation are computed. The path of three activities in the body is
 * fixed text.
 */
import { roundTo } from '../../../../src/basics/numbers';
import { num } from '../../../pieces/numbers';
import { bayInstallation } from '../../cases';
import type { CourseLesson } from '../../records';

/**
 * These three bare names belong to the body. The activities of the question have fields with the
 * same names, so a template that drops the “activity.” prefix would still compile and quietly
 * print the bay’s figures. The body prints the expected duration and the deviation as raw
 * quotients of 6, without rounding, so values in the shared case that do not divide evenly would
 * show a long tail of decimals.
 */
const { optimistic, likely, pessimistic } = bayInstallation;

/** The two activities of the question. */
const asked = [
  { name: 'Cable pulling', optimistic: 13, likely: 17, pessimistic: 31 },
  { name: 'Termination and testing', optimistic: 10, likely: 18, pessimistic: 40 },
];
/**
 * A sixth of the distance between the extremes: (31 − 13) ÷ 6 = 3 and (40 − 10) ÷ 6 = 5. The most
 * likely value has no influence here, although the question states it. Both spans are multiples of
 * 6, and the explanation relies on that, because it prints the deviations and their squares
 * unrounded.
 */
const deviations = asked.map((activity) => (activity.pessimistic - activity.optimistic) / 6);
/**
 * Takes exactly two deviations, in the order of the activities above. A third activity would
 * appear in the question, which maps over the whole list, but would be left out of the answer and
 * the explanation. The wording “Two activities” is fixed as well.
 */
const [first, second] = deviations;
/**
 * Math.hypot squares its arguments, adds the squares and takes the root, which is just the rule
 * for variances along a path: √(3² + 5²) = √34, about 5.83. Adding the deviations themselves would
 * give 8, the mistake that the lesson warns of. The rule presumes that the two activities have
 * separate reasons to be late.
 */
const deviation = Math.hypot(first, second);

/**
 * The check stores 5.83 rounded to one decimal place, 5.8, as the question demands. The tolerance
 * of 0.05 still admits a reader who answers 5.83, but not 5.9 or the tempting 8. Rounding happens
 * at the very end, on the unrounded deviation; the explanation shows both the second and the first
 * decimal, so that the step can be followed. Its intermediate sums, 9 + 25 = 34 and 3 + 5 = 8, are
 * computed in the templates and follow the question’s figures. The path of 4, 2 and 5 days in the
 * body does not: its 11 and 6.7 are written out.
 */
export const risk: CourseLesson = {
  id: 'L15',
  lvl: 3,
  t: 'Uncertainty and contingency',
  sub: 'Three-point estimates, why variances add and deviations do not, simulation, and a reserve that anyone can see',
  body: [
    {
      p: `“${likely} days” sounds like a fact. What the foreman means is: ${likely} if all goes as usual, ${optimistic} if everything is at hand, and ${pessimistic} if the gas handling unit breaks down again. A single duration stands for a range, and leaving the range out of the programme does not take it off the site.`,
    },

    { h: 'Three durations instead of one' },
    {
      p: 'Ask the foreman who will do the work for three values, and for the two extremes first, so that they do not huddle around the middle one. For the pessimistic one, ask what went wrong the last time, and how long it took then:',
    },
    {
      ul: [
        '<b>Optimistic (O).</b> Everything goes right. It is hardly ever done faster.',
        '<b>Most likely (M).</b> What you would bet on.',
        '<b>Pessimistic (P).</b> What can go wrong does, short of a catastrophe. It hardly ever takes longer.',
      ],
    },
    {
      fx: `te       = (O + 4M + P) ÷ 6
SD       = (P − O) ÷ 6
variance = SD × SD`,
    },
    {
      p: 'The first is the <b>expected duration</b>. The most likely value counts four times in it, and yet it is usually longer: work has more ways of taking long than of being quick, and the long tail pulls. The <b>standard deviation</b> tells how far the real duration tends to stray from the expected one. For the installation of our GIS bays:',
    },
    {
      fx: `te = (${optimistic} + 4 × ${likely} + ${pessimistic}) ÷ 6
   = <b>${(optimistic + 4 * likely + pessimistic) / 6} days</b>
SD = (${pessimistic} − ${optimistic}) ÷ 6 = <b>${(pessimistic - optimistic) / 6} days</b>`,
    },
    { w: 'pert' },

    { h: 'One name for two things' },
    {
      warn: [
        'PERT may mean something else',
        'Three-point estimating is often called PERT, after the method that it comes from. Many people use the same word for any network diagram of boxes and arrows. If somebody asks you for “the PERT”, find out which of the two they want before you spend an evening on the other.',
      ],
    },

    { h: 'Uncertainty along a path' },
    {
      p: 'The calculator opens with three activities that follow each other. They are expected to take 26, 15⅔ and 32⅓ days, with deviations of 4, 2 and 5 days. Their durations add up to 74 days. How uncertain is the whole path? The tempting answer is wrong:',
    },
    {
      fx: `deviations added: wrong
4 + 2 + 5 = 11 days`,
    },
    {
      fx: `variances added: right
√(16 + 4 + 25) = <b>6.7 days</b>`,
    },
    {
      p: 'The sum of variances is right as long as the activities have different reasons to be late. So ask what they have in common: the same crew, the same crane, the same inspector who comes on Tuesdays. If one cause can hold up all three, the path strays further than 6.7 days, and in the worst case the 11 are true after all. Put such a cause into the risk register by its name.',
    },
    {
      p: 'What is that good for? It tells you what to promise. Promise day 74, and you break your word every second time. One standard deviation later, on day 81, it is about one time in six, and two later, on day 87, one in forty. The client will ask for day 74. Now you can say what that is worth.',
    },

    { h: 'Simulating the whole network' },
    {
      p: 'A project is more than one path. Suppose that four chains meet at energisation, and that each has an even chance of being on time. All four are on time in one case out of sixteen. This is called <b>merge bias</b>, and a calculation with single durations cannot see it. Better odds help less than you would think, as the box in the figure shows.',
    },
    {
      p: 'A simulation can. It draws a duration for each activity from its range, schedules the network, notes the finish, and begins again, several thousand times. The result is a spread of dates:',
    },
    { ig: 'montecarlo' },
    {
      tbl: [
        ['Level', 'What it means', 'Use it as'],
        [
          ['<b>P50</b>', 'Missed as often as met', 'The team’s own target'],
          ['<b>P80</b>', 'Met in 8 cases out of 10', 'The date that you promise'],
          ['<b>P90</b>', 'Met in 9 cases out of 10', 'The date when being late would be ruinous'],
        ],
      ],
    },
    {
      p: 'In the figure, P50 lies in month 26 and P80 in month 29. The three months between them are the time contingency: what you have to hold in reserve to turn an even bet into a promise. The contract says month 24, and only about one run in four gets there. That is worth knowing before somebody signs it.',
    },
    { def: ['Criticality index', 'The share of simulation runs in which an activity is on the critical path.'] },
    {
      p: 'It exposes what a single calculation hides. If the 33 kV switchgear is off your critical path and yet critical in 45% of the runs, visit its factory before you need to.',
    },

    { h: 'Where the contingency lives' },
    {
      ok: [
        'In one place, with an owner',
        'Put the reserve in front of completion as an activity of its own, and into the hands of the project manager. Write down what it may be used for, and record every withdrawal. If three months were put there and five weeks are gone by the summer, everybody can see it, and ask whether the rest will do.',
      ],
    },
    {
      warn: [
        'A hidden reserve is a lost one',
        'Contingency inside the durations is used up by whoever comes first (lesson 1.3). It also leaves you without an answer when a reviewer asks why a GIS bay takes so long. A visible reserve can be explained. A padded duration can only be cut.',
      ],
    },
  ],
  check: {
    type: 'calc',
    q: `Two activities follow each other. ${asked.map((activity) => `${activity.name}: optimistic ${activity.optimistic}, most likely ${activity.likely}, pessimistic ${activity.pessimistic} days.`).join(' ')} <b>What is the standard deviation of the path?</b> Answer in days, to one decimal place.`,
    a: roundTo(deviation, 1),
    tol: 0.05,
    unit: 'days',
    hint: 'Work out both deviations, square them, add the squares, and take the root.',
    why: `The deviations are (${asked[0].pessimistic} − ${asked[0].optimistic}) ÷ 6 = ${first} and (${asked[1].pessimistic} − ${asked[1].optimistic}) ÷ 6 = ${second} days. Their variances add up to ${first ** 2} + ${second ** 2} = ${first ** 2 + second ** 2}, and the root of that is <b>${num(deviation, 2)} days</b>, ${num(deviation, 1)} to one decimal place. ${first} + ${second} = ${first + second} days would mean that both always go wrong together.`,
  },
};
