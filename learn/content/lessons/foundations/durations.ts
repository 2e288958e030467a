/*
 * Holds one lesson on deriving durations from quantities, crews and rates, followed by a question
 * that applies the same arithmetic in reverse: the time is given and the number of crews is
 * sought. The volume, the daily output and the available days sit in one record, and two divisions
 * turn them into the answer when the module loads. The question, the accepted value and the
 * explanation all read these constants, so a change to the record reaches all three. The examples
 * in the lesson body are fixed text about other work and do not follow the record.
 */
import type { CourseLesson } from '../../records';

/** The concrete of the question: in all, by one crew in a day, and the days that there are. */
const asked = { volume: 1260, perCrew: 35, days: 9 };
/**
 * The time one crew would need alone: 1260 ÷ 35 = 36 days. It is kept as a step of its own because
 * the hint sends the learner there first and the explanation prints it before the second division.
 * The daily output must be above zero, since JavaScript would give Infinity for a division by zero
 * instead of raising an error, and that would pass straight into the answer and the text. A volume
 * that is a multiple of the daily output keeps the printed figure free of decimals.
 */
const oneCrew = asked.volume / asked.perCrew;
/**
 * Spreading the 36 days of one crew over the 9 that are available gives 36 ÷ 9 = 4 crews. Nothing
 * rounds the quotient, while the question asks for a whole number, so the three figures have to be
 * chosen to divide evenly. With 10 days instead of 9 the value would be 3.6, and a learner who
 * sensibly answered 4 would be off by far more than the tolerance of 0.01. As a cross-check, 4
 * crews at 35 a day place 140, and 9 such days give the full 1260.
 */
const crews = oneCrew / asked.days;

/**
 * Two kinds of number meet in this object. Those in the body are typed in and must be kept
 * consistent by hand: 14,400 ÷ 480 = 30 days, twice the rate gives 15, and 240 man-hours give 6
 * days for four people and 3 for eight. The hidden allowance of 8 days is likewise 18 − 10. Those
 * in the check are filled in from the constants. The volume is formatted with a fixed locale, so
 * it reads 1,260 on every machine and matches the comma style of the body; the other figures are
 * below a thousand and are printed as they are.
 */
export const durations: CourseLesson = {
  id: 'L3',
  lvl: 1,
  t: 'Durations you can defend',
  sub: 'Quantities and crews instead of guesses, effort against elapsed time, long activities, support work, and hidden allowances',
  body: [
    {
      p: '“How long will the cable pulling take?” “About a month.” Now ask why. If the answer is a quantity, a crew and a rate, you have a duration that can be checked, defended and corrected. If the answer is a shrug, somebody invented it, and when the quantity doubles, the month tells you nothing.',
    },

    { h: 'Four ways to arrive at a duration' },
    {
      p: 'The best way is <b>productivity-based</b>: divide the quantity by what a crew gets done in a day. Our 33 kV circuits need 14,400 m of cable, and one crew pulls 480 m a day. Take such a rate from the daily reports of the last job, or of the first two weeks of this one, and leave the days in on which the crew waited for a drum. The rate of a good day gives you a duration for good days.',
    },
    {
      fx: `One crew   14,400 ÷ 480 = <b>30 days</b>
Two crews  14,400 ÷ 960 = <b>15 days</b>`,
    },
    {
      p: 'By the same arithmetic, ten crews need three days. On site they would share one trench, one winch and one drum trailer, and most of them would watch. Output grows with the number of crews only until they get in each other’s way. Ask the foreman where that point lies; on this trench it comes soon after the second crew.',
    },
    {
      p: '<b>Analogous</b> estimating takes over the duration of a similar job: five GIS bays took 24 days on the last substation, so they will take about 24 days here. That is quick, and good enough for a tender, provided that you write down which job it was and how this one differs.',
    },
    {
      p: '<b>Parametric</b> estimating uses a rate from many jobs. If wiring a protection panel takes one crew two days on average, then 36 panels keep it busy for 72. The rate is only as good as the jobs behind it, so keep their list.',
    },
    {
      p: '<b>Expert judgement</b> is what remains when there is neither a quantity nor a precedent, as with the first energisation of a new type of control system. Use it, and record who gave the figure, when, and on what assumptions. A number with a name beside it can still be questioned next year.',
    },
    {
      warn: [
        'Never work back from the contract date',
        'If you take the time that is left and spread it over the activities, you get a programme that fits perfectly and says nothing. Derive the durations first. If they add up to too much, you have found the problem while the method can still be changed.',
      ],
    },

    { h: 'Effort and elapsed time' },
    {
      p: 'People argue about durations because one means work and the other means time. The <b>work content</b> is the effort, in man-hours. The <b>duration</b> is how long that takes with the people you have. Terminating the control cables of one GIS bay takes 240 man-hours, and everybody works 10 hours a day:',
    },
    {
      fx: `4 people   240 ÷ (4 × 10) = <b>6 days</b>
8 people   240 ÷ (8 × 10) = <b>3 days</b>`,
    },
    { ig: 'effort' },
    {
      p: 'Keep the effort in your notes. When the crew changes, the new duration follows at once, and so does the loading of resources, which lesson 2.2 will ask you for. You can also turn the sum round: to be done in 2 days you need 240 ÷ (2 × 10) = 12 people. Then go and see whether 12 people fit in front of one control cubicle.',
    },
    {
      p: 'Some work ignores all of this. Concrete gains its strength in its own time, transformer oil has to settle, and a high-voltage withstand test lasts as long as its procedure says. Give such work its true duration and a calendar that runs through the night (lesson 1.6).',
    },

    { h: 'Activities that are too long' },
    {
      p: 'The DCMA assessment, a set of fourteen health checks that lesson 3.3 goes through, counts the activities with a baseline duration of more than 44 working days, about two months. They should make up no more than 5% of a programme.',
    },
    {
      p: 'Long activities are hard to control for three reasons. Progress can only be guessed, since nothing in them finishes. Lateness shows when most of the time is gone. And the next trade, which in truth starts somewhere in the middle, has nothing to be linked to. “Cable works, 120 days” becomes useful once it is split by trench section, or into laying, terminating and testing.',
    },
    {
      tip: [
        'A reason to explain, not a ban',
        'The manufacture of the GIS takes nine months, and cutting it into four equal pieces adds nothing that could be checked. Leave such an activity long and give the reason in the <b>basis of schedule</b>, the document that says how the programme was made. Split where something can be seen to finish.',
      ],
    },

    { h: 'Work that only accompanies other work' },
    {
      def: [
        'Level of effort',
        'Support such as site management, safety or security, which produces nothing that could be measured and lasts as long as the work that it supports.',
      ],
    },
    {
      p: 'A level-of-effort activity earns its value by letting time pass. After 6 of 24 months, site management is 25% complete, even if no foundation has been poured. That is harmless while its budget is small. If 15% of the money sits there, a site that stands still reports progress every month.',
    },
    {
      ok: [
        'Keep it small, and keep it apart',
        'Give support work a WBS branch of its own and a few per cent of the budget. Then anyone can read the progress with and without it. It should never drive completion: it follows the real work, and stretches with it.',
      ],
    },

    { h: 'Durations with something hidden inside' },
    {
      p: 'The site engineer estimates 10 days. The foreman adds 2 in case of wind, the section manager makes it 15 to be safe, and the project manager rounds up to 18. Nobody has lied, and 8 days are now hidden in one activity, where no other activity can use them. They are spent all the same:',
    },
    {
      ul: [
        '<b>Hidden allowances.</b> Everybody protects their own figure, so the programme is padded everywhere and protected nowhere.',
        '<b>Parkinson’s law.</b> Work fills the time that it is given. Hardly anyone hands over early.',
        '<b>The student syndrome.</b> With time in hand people start late, and the allowance is gone before the first problem arrives.',
      ],
    },
    {
      p: 'Estimate each activity at a stated confidence instead, about P50: a duration that is exceeded as often as it is kept. Ask: “How long does this take if nothing special happens, and what could happen?” The first answer is the duration, the second a line in the risk register, the list of what may go wrong. Hold the allowances as one visible reserve for the whole project; lesson 3.4 works out how large it has to be.',
    },
    {
      say: [
        'Site manager, civil contractor',
        'I gave them 20 days for a job of 12. They took 21, and they were proud of it.',
      ],
    },
  ],
  check: {
    type: 'calc',
    q: `The transformer foundations need ${asked.volume.toLocaleString('en-US')} m³ of concrete. One crew places ${asked.perCrew} m³ a day, and the foundations have to be finished in ${asked.days} working days. <b>How many crews do you need?</b> Answer with a whole number.`,
    a: crews,
    tol: 0.01,
    unit: 'crews',
    hint: 'First work out how long one crew would take.',
    why: `One crew would need ${asked.volume.toLocaleString('en-US')} ÷ ${asked.perCrew} = ${oneCrew} days. To finish in ${asked.days}, you need ${oneCrew} ÷ ${asked.days} = <b>${crews} crews</b>. Before you promise it, find out whether ${crews} crews have room to work side by side, and whether the batching plant delivers ${crews} × ${asked.perCrew} = ${crews * asked.perCrew} m³ a day.`,
  },
};
