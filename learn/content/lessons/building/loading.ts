/*
 * Holds one lesson as a single typed constant, with no function and no calculation: the figures in
 * it are finished text. The body is an ordered array, and its argument builds from block to block:
 * kinds of resource first, then the split between progress and money, then what sets a duration,
 * then payment by events, and at last demand against availability. The closing question returns to
 * the mistake from the first section, money entered as labour, so it depends on what the body has
 * explained by then. The import is for the type alone and leaves no trace at run time.
 */
import type { CourseLesson } from '../../records';

/**
 * Figures recur in several strings and must be changed together. AED 40 million at 100 an hour
 * gives 400,000 hours, and at 200 hours a head 2,000 electricians. The shares of the transformer
 * table add up to 100% and its amounts to 24 million: 40% of 24 is 9.6, which the next paragraph
 * repeats, and 30% is 7.2, which the warning repeats. In the question, the 1 counts from zero and
 * means the second option, while the explanation rejects the others by the letters A, C and D.
 * Reordering the options would therefore falsify both the number and the letters.
 */
export const loading: CourseLesson = {
  id: 'L8',
  lvl: 2,
  t: 'People, plant and money',
  sub: 'Three kinds of resource, one for progress and one for cost, payment milestones, and a histogram that fits the site',
  body: [
    {
      p: 'The histogram shows how many people a programme needs in each month, and the first one tends to be a shock. The dates looked reasonable and the logic was sound, and now the busiest month needs 340 people on a site with room for 200. Loading shows whether the plan can be carried out by people who exist, and how much money it needs in each month.',
    },

    { h: 'Labour, plant and material' },
    {
      tbl: [
        ['Type', 'Counted in', 'On the substation', 'How it behaves'],
        [
          ['<b>Labour</b>', 'Hours', 'Electricians, steel fixers', 'Spread over the activity, and limited in number'],
          [
            '<b>Nonlabour</b>',
            'Hours',
            'Cranes, cable winches',
            'Like labour, and it costs money while it stands idle',
          ],
          [
            '<b>Material</b>',
            'Its own unit',
            'Concrete in m³, cable in m',
            'Used up as the work proceeds, takes no hours',
          ],
        ],
      ],
    },
    {
      p: 'The price of equipment is where this goes wrong. Our GIS costs AED 40 million before installation. Somebody loads it as labour at AED 100 an hour, and in the month of its delivery the histogram shows 400,000 man-hours: 2,000 electricians at 200 hours each. From then on it says nothing about people.',
    },

    { h: 'One resource for progress, one for money' },
    {
      p: 'A programme has to answer two questions: how much of the work is done, and how much of the money is due? The answers differ for most of the project’s life. So give each activity two resources:',
    },
    { ig: 'tworesource' },
    {
      ul: [
        '<b>A weightage resource</b> of type labour, at a unit price of 1.00. Its units are the weight of the activity: give the whole project 10,000, and an activity that weighs 0.5% gets 50 (lesson 2.3 tells where the weights come from). At that price, units and cost are the same number. Read the progress as performance percent complete by labour units. The contract money is material, so it stays out of that figure.',
        '<b>A cost resource</b> of type material, at the contract rates. It carries the price, the payment milestones and the cash flow.',
      ],
    },
    {
      ok: [
        'Prices change, progress stays',
        'The client negotiates the payment for mobilisation down from 8% to 5%. Only the cost resource changes. The progress curve, by which the site is judged, does not move.',
      ],
    },
    {
      p: 'Many programmes manage with a single resource that carries money. It has no answer to a client who says: “You report 81%, and I see half-finished foundations.” In the calculator, set the GIS supply to 100%: the delivery alone does that. Then see what the weightage says.',
    },
    { w: 'dollar' },

    { h: 'Whether resources set the duration' },
    {
      def: [
        'Driving assignment',
        'An assignment whose work decides how long its activity takes. Change its units or its people, and the duration is calculated anew.',
      ],
    },
    {
      p: 'That is what you want where work truly is hours divided by people, as in a design office or a workshop: 160 hours of drawing take one designer 20 days of 8 hours, and two of them 10. Elsewhere it is how somebody corrects the hours of a crane, and sixty durations change without a word.',
    },
    {
      p: 'On most EPC projects the duration comes from the method, the access and the crew that the foreman has in mind. Make the assignments non-driving there, and let the loading follow the dates.',
    },
    {
      tip: [
        'Choose the duration type once',
        'When you change a duration, its units or its units per time, one of the other two gives way, and P6’s duration type decides which. Choose one type for the whole project and state it in the basis of schedule. “Fixed Duration & Units” suits most construction work. With mixed types, the same edit has different results in different rows.',
      ],
    },

    { h: 'Money where it is earned' },
    {
      p: 'Money belongs on the activity that earns it. Spread the price of the power transformers evenly over their fourteen months, and the cash flow shows an income each month that no clause of the contract would pay.',
    },
    {
      p: 'Take the payment schedule instead, and load each step on the activity that ends with its event. For the two transformers, supplied and installed for AED 24 million, that is:',
    },
    {
      tbl: [
        ['Earned by', 'Share', 'AED million'],
        [
          ['Drawings approved', '10%', '2.4'],
          ['Factory acceptance test passed', '40%', '9.6'],
          ['Delivered to site', '30%', '7.2'],
          ['Installed', '15%', '3.6'],
          ['Commissioned', '5%', '1.2'],
        ],
      ],
    },
    {
      p: 'Added up over time, this is a staircase and no smooth curve. It is also what the finance department needs: the manufacturer wants money long before the factory test, and the client owes AED 9.6 million only after it. Nor is earned money in the bank. Under the FIDIC forms an interim payment can take 56 days from the day on which the engineer receives the statement, so draw the income two months later than the work.',
    },
    {
      warn: [
        'A lorry at the gate is not progress',
        '30% of this item is earned when the transformers arrive. That is right for the invoice. In the progress curve it would be a leap of AED 7.2 million on a day on which nobody on site lifted a spanner. Keep the two resources apart.',
      ],
    },

    { h: 'Demand against availability' },
    {
      p: 'Now add up the people period by period, and draw a line at the number that the site can hold: by beds in the camp, by permits, or by room in the building. What stands above the line is work that will be done later than the programme says. Load the crews in a copy of the file: they are labour as well, and their hours would otherwise mix with the weights.',
    },
    { w: 'hist' },
    { p: 'There are three ways to get below the line. Try them in this order:' },
    {
      ol: [
        '<b>Smooth.</b> Move activities within their float: the boundary wall can wait until the steel fixers leave the control building. Completion stays where it is.',
        '<b>Level.</b> Let activities wait until people are free, the critical ones too. The peak goes, and completion moves.',
        '<b>Raise the limit.</b> More beds, a second shift, another subcontractor. That costs money, and weeks pass before the first of them works.',
      ],
    },
    {
      p: 'Software levels at the press of a key, by its priorities and without ever having seen the site. It will send the cable crew to another building every other day if the numbers come out right. Take the result as a draft, and go through it with the people who have to do it.',
    },
    {
      say: [
        'Construction manager, substation contractor',
        'The programme had 60 cable jointers in September. There are not 60 cable jointers in the country.',
      ],
    },
  ],
  check: {
    type: 'mcq',
    q: 'In a submitted programme, the price of the power transformers, AED 24 million, is loaded as a labour resource. <b>What is the most serious consequence?</b>',
    opts: [
      'The budget of the project is AED 24 million too high.',
      'The manpower histogram is buried under people who do not exist.',
      'The delivery of the transformers is calculated too late.',
      'The price can no longer be corrected once work has begun.',
    ],
    a: 1,
    hint: 'What does the software make of money that is entered as labour, and which report is drawn from that?',
    why: 'Money on a labour resource becomes man-hours, all in the month of delivery, beside which the real crews disappear. After that nobody can see whether the site can be manned, and that is what the histogram is for. The sum of money is the same on any type of resource (A). A loading that does not drive the duration moves no date (C), and a price can be corrected at any time (D).',
  },
};
