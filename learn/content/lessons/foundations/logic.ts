/*
 * Contains one lesson on the links between activities, closed by a multiple-choice question about
 * a single start-to-start link. Unlike a calculated answer, the right choice is a fixed position
 * in the list of options, and the two numbers in the record only fill in the wording. They can be
 * changed without altering which option is right, as long as both stay above zero: the delay
 * strikes the finish of the trenching, and the link looks at its start. The question, two of the
 * wrong options and the explanation read the same record, so they quote the same days.
 */
import type { CourseLesson } from '../../records';

/** The cable crew of the question starts so many days after the trenching, which finishes so many days late. */
const asked = { lag: 5, late: 15 };

/**
 * Option order matters: the answer is index 0, and the explanation refers to the wrong options as
 * B, C and D, so moving one means changing both. The crew example is typed by hand and hangs
 * together. Trenching runs from day 0 to 20; SS + 3 starts the cable crew on day 3 and FF + 3 ends
 * it on day 23, hence 20 days on the route for 18 of work. Keeping the 18 together gives 23 − 18 =
 * 5. Without the finish link, 3 + 18 = 21, nine days before a trench that takes 30. The bars use
 * one character per day.
 */
export const logic: CourseLesson = {
  id: 'L4',
  lvl: 1,
  t: 'Logic: what waits for what',
  sub: 'The four relationship types, lags and leads, crews that follow each other, and activities that nothing holds in place',
  body: [
    {
      p: 'Type 2,140 activities with their dates into a table, and you have a list: change one date, and nothing else moves. Link the activities, and the list becomes a <b>network</b>, a model that answers questions. Tell it that the GIS arrives three weeks late, and it shows which activities move, by how much, and whether somebody should call the client.',
    },

    { h: 'Linking starts and finishes' },
    {
      p: 'Ask two things about every activity: what has to be there before it can start, and who is waiting for it? The answers are its relationships. Each ties one end of an activity to one end of another, and since activities have two ends, there are four types:',
    },
    {
      tbl: [
        ['Type', 'How it reads on site', 'Use it for'],
        [
          [
            '<b>FS</b> finish to start',
            'The transformer cannot be set until its foundation is finished',
            'Nearly everything',
          ],
          ['<b>SS</b> start to start', 'Cable pulling cannot start until trenching has started', 'Crews on one route'],
          [
            '<b>FF</b> finish to finish',
            'The as-built drawings cannot be finished until the wiring is',
            'Work that keeps pace',
          ],
          [
            '<b>SF</b> start to finish',
            'The temporary supply cannot end until the permanent one has started',
            'Handovers, little else',
          ],
        ],
      ],
    },
    { ig: 'rel4' },
    {
      p: 'About 90% of the links in a healthy network are finish-to-start, and the DCMA checks expect at least that many. FS is the type that a foreman, a lawyer and the software understand in the same way. Use the others where work truly overlaps. The explorer shows what each of them leaves open. Its lag is a wait in days, which the next section explains.',
    },
    { w: 'rel' },

    { h: 'Lags and leads' },
    {
      def: [
        'Lag',
        'A wait between the two ends that a relationship ties together. A negative lag is called a lead: it lets the second activity begin before the first has reached its end.',
      ],
    },
    {
      p: 'A lag should stand for time in which nobody works and nothing can be hurried: 7 days while concrete cures, 28 days of a notice period, 3 days while transformer oil settles. If you can say what is being waited for, the lag is honest.',
    },
    {
      p: 'A lead says that work begins, say, 5 days <i>before</i> another activity finishes. But on that morning nobody knows that it is the morning. The finish from which you count back has not happened yet, and it may not happen when it was planned.',
    },
    {
      warn: [
        'Why there should be no leads at all',
        'A lead ties the start of work to an event that can still move. It falsifies the float, the days by which work may slip (lesson 1.5). And it hides the real condition, such as “once the first 200 m are open”. Split the first activity there, and link to the part that has to be finished.',
      ],
    },
    {
      p: 'Be wary of long lags as well. “Order the transformers, wait 200 days, install them” conceals a factory, a sea voyage and a customs office that have no owner, no cost and no progress. Make them activities, each with a name beside it.',
    },

    { h: 'When one crew follows another' },
    {
      p: 'A crew needs 20 days to dig the trench along the cable route. The cable crew behind it needs 18, and may start as soon as 3 days of trench are open. It cannot end until 3 days after the diggers, since the last stretch has to be dug before cable can lie in it:',
    },
    {
      fx: `day    0         10        20
Trench ████████████████████
       ├──┤ <b>SS + 3</b>  <b>FF + 3</b> ├──┤
Cable     ████████████████████`,
    },
    {
      p: 'The cable crew is now on the route for 20 days, and on two of them it waits for the diggers. (Primavera P6, the software of most large sites, keeps the 18 days together and starts them on day 5.) Now leave out the finish link. The trenching hits rock and takes 30 days, and the programme still has all cable in the ground on day 21, nine days before there is a trench for the end of it. <b>SS alone leaves the finish free.</b>',
    },
    {
      p: 'Leave out the start link instead, and nothing says when the cable crew may begin. If its work is long enough, it is sent out before the first metre is open. <b>FF alone leaves the start free.</b> Work that pursues other work needs both.',
    },
    {
      ok: [
        'Read every link aloud',
        '“The cable crew cannot start until trenching has been under way for three days.” If the foreman nods, the link is right. If you cannot finish the sentence, delete the link.',
      ],
    },

    { h: 'Activities that nothing holds' },
    {
      def: [
        'Open end',
        'An activity without a predecessor or without a successor. A programme should have two: its first activity and its last.',
      ],
    },
    {
      p: 'An activity without a predecessor stands at the start of the project, or wherever somebody pinned it, and no delay will ever push it. It stays on time until the crew arrives and finds nothing to work on.',
    },
    {
      p: 'A missing successor does more harm. The activity can run as late as it likes without moving the end of the project, so it shows a comfortable float and never appears on the critical path, the chain that decides the finish. If nothing follows the fire alarm, it can be four months late, and the programme still promises energisation on the day.',
    },
    {
      p: 'The DCMA checks accept missing logic on up to 5% of the activities. Of our 2,140 that would be 107. Read it as the point at which a reviewer stops believing, and not as a quota to fill. Then look for the open ends that no list shows. If the only successor of the trenching hangs on an SS link, the trenching has a successor, and nothing waits for its finish.',
    },
    {
      tip: [
        'The first three numbers to look at',
        'When a programme lands on your desk, count the open ends, the leads and the hard constraints, imposed dates that no link can move, before you read a date. The log of a scheduling run lists the first (lesson 2.4). For the leads, export the relationships and sort them by lag; for the constraints, filter the activities. That takes ten minutes, and it tells you whether the dates were calculated or typed.',
      ],
    },
  ],
  check: {
    type: 'mcq',
    q: `Cable pulling is tied to trenching by a single link, SS + ${asked.lag}. Trenching starts on time, then hits rock and will finish ${asked.late} days late. <b>What does the programme show for the cable pulling?</b>`,
    opts: [
      'It starts and finishes as planned, although part of its trench will not exist.',
      `It finishes ${asked.late} days late, because its predecessor does.`,
      `It starts ${asked.late} days late, because the lag counts from the end of the trenching.`,
      'It becomes critical, because its predecessor has used up its float.',
    ],
    a: 0,
    hint: 'An SS link ties a start to a start. Has the start of the trenching moved?',
    why: `The link looks only at the start of the trenching, and that was on time. So the cable pulling stays where it was, and the programme lays cable in ground that is still rock. Only an FF link would push its finish (B). The lag counts ${asked.lag} days from the start of the trenching, not from its end (C). And since the cable pulling does not move, its float does not change either (D).`,
  },
};
