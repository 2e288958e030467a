/*
 * Teaches how to divide a project into deliverables, as one lesson record of text blocks, tables
 * and a closing question. Two sets of figures feed its template strings: the shared band together
 * with the value of the substation, and a separate cable project that serves the question alone.
 * The strings are filled once, when the module loads. Other numbers in the prose are typed by hand
 * and do not follow the constants: the tree repeats the 300, and the 41% in the warning is its 123
 * divided by 300. Whoever changes the value of the substation has to rework the tree, its two sums
 * and that percentage as well.
 */
import { packageBand } from '../../cases';
import type { CourseLesson } from '../../records';

/**
 * Both ends are per cent of the project value, not fractions, which is why the amounts below
 * divide by 100. The access road sentence writes its band out by hand: AED 40,000 and 160,000 of 8
 * million, or 0.5% and 2%. With those ends, AED 300 million gives packages of 1.5 to 6 million.
 * The count runs the other way, so `most` yields the fewest packages, 100 / 2 = 50, and `least`
 * the most, 100 / 0.5 = 200. Nothing is rounded, so an end that does not divide 100 evenly prints
 * a long decimal.
 */
const [least, most] = packageBand;
/** The substation, in AED million. */
const value = 300;

/** The project of the question, in AED million. */
const asked = { value: 240, packages: 18, largest: 62, smallest: 0.3 };

/**
 * The answer `a: 2` counts from zero and means the third option, while `why` refers to the others
 * as A, B and D, so reordering the options means changing both. The explanation also rests on
 * relations between the figures. The largest package, 62 of 240, is 25.8% and prints as 26%, which
 * must stay well above `most`. The 18 packages must stay fewer than 100 / `most`, or option A
 * becomes true. The smallest, 0.3 of 240, is 0.125% and must stay below `least`, since the text
 * calls it too fine to measure.
 */
export const workBreakdown: CourseLesson = {
  id: 'L2',
  lvl: 1,
  t: 'The work breakdown structure',
  sub: 'Deliverables instead of actions, the 100% rule, packages of the right size, and who owns each of them',
  body: [
    {
      p: 'When a project loses money on scope, the reason is rarely that somebody did the work badly. The work was in the contract and in nobody’s plan: the earthing of the boundary fence, the spare parts, the as-built drawings. The work breakdown structure, or WBS, is where you make sure that everything you have promised has a place, a price and an owner before anyone draws a bar.',
    },

    { h: 'Deliverables, not actions' },
    {
      p: 'Build the structure from what you hand over, not from what people do. An action such as “install” never quite ends; a deliverable can be inspected, signed for and paid. Here is how three branches of our substation change when you turn them round:',
    },
    {
      tbl: [
        ['Broken down by action', 'Broken down by deliverable'],
        [
          ['Excavate, pour, erect steel', '<b>Control building</b>, ready for equipment'],
          ['Install equipment', '<b>220 kV GIS bay 3</b>, assembled and filled with gas'],
          ['Test everything', '<b>33 kV switchgear</b>, tested and accepted'],
        ],
      ],
    },
    {
      p: 'Take the GIS bay. You can walk up to it, check it against its drawing and have the engineer sign for it. It has a cost, a start and a finish. “Installation” has none of these: it is spread over a dozen rooms and nine months, and whoever reports it as 60% complete is guessing.',
    },
    {
      def: [
        'Work breakdown structure',
        'The whole scope of a project, divided step by step into deliverables until each is small enough to be planned, priced and controlled by itself.',
      ],
    },

    { h: 'The 100% rule' },
    {
      p: 'What stands under a parent is the whole parent: all of it, and nothing else. If the children of <span class="mono">Control building</span> leave out the fire-fighting system, it has no dates and no money until the inspector asks to see it. If the cable trench stands under the civil works <i>and</i> under the cable works, its progress counts twice and its cost is charged to whoever is asked first.',
    },
    { ig: 'wbstree' },
    {
      p: 'Test the rule from the top down, with the contract in your hand. For every clause and every drawing, ask which element it belongs to. The answer must be one element, never none and never two. Here are the same four branches in AED million, with one of them opened. The last sounds like an action, yet what stands under it can be handed over: a test record for each system, and a substation that is live.',
    },
    {
      fx: `220/33 kV substation         300
├── Civil works               96
├── GIS and equipment        123
│   ├── 220 kV GIS            49
│   ├── Power transformers    24
│   ├── 33 kV switchgear      28
│   └── Cables, auxiliaries   22
├── Protection and control    42
└── Testing, commissioning    39

49 + 24 + 28 + 22  =  <b>123</b>
96 + 123 + 42 + 39 =  <b>300 = 100%</b>`,
    },
    {
      warn: [
        'Scope is not progress',
        'These percentages say how the scope divides. How much each element counts in the progress report is another decision, with a basis of its own, and lesson 2.3 is about it. Mix the two up, and equipment that has only been unloaded looks like 41% of a finished substation.',
      ],
    },

    { h: 'How large a work package should be' },
    {
      p: 'The lowest element of the structure is the <b>work package</b>: the smallest thing that you plan, price and control as one. The activities of the schedule stand beneath it. One or more steps up lies the <b>control account</b>, the level at which scope, budget and dates meet under one owner, and at which earned value is measured.',
    },
    {
      p: `A useful package is worth between ${least}% and ${most}% of the project. Of our AED ${value} million that is AED ${(value * least) / 100} million to AED ${(value * most) / 100} million, which makes ${100 / most} to ${100 / least} packages. Above that, a package can run three weeks late and still be reported as “in progress”. Below it, you spend the month measuring. If you cannot say in one sentence what will have been handed over when a package is finished, divide it again.`,
    },
    {
      p: 'The band scales with the job. On the access road, a contract of AED 8 million, it runs from AED 40,000 to AED 160,000. Try it in the builder: add packages until the bars turn green, and read what each would be worth.',
    },
    { w: 'wbs' },

    { h: 'Three breakdown structures compared' },
    {
      p: 'The WBS has two siblings. They divide the same project by other questions, and a structure that mixes them answers none.',
    },
    {
      tbl: [
        ['Structure', 'The question it answers', 'Who owns it'],
        [
          ['<b>WBS</b>, work', 'What do we deliver?', 'Project manager'],
          ['<b>OBS</b>, organisation', 'Who is responsible?', 'Company management'],
          ['<b>CBS</b>, cost', 'What is the money spent on?', 'Cost control'],
        ],
      ],
    },
    {
      p: 'Where one element of the WBS meets one element of the OBS, you have a control account. <span class="mono">33 kV switchgear</span> crossed with the electrical manager gives an account with a name on it, and when it overruns you know whom to call. If the owner is “the team”, nobody is.',
    },

    { h: 'What each element includes and excludes' },
    {
      p: 'A name is not yet a definition. The <b>WBS dictionary</b> records for each element the scope included, the scope excluded, the responsible party, the budget, the criteria by which it is accepted, and the contract clause or bill item that it comes from. Half a page is enough.',
    },
    {
      ok: [
        'Write down what is excluded',
        '“Cable trench: excavation, bedding and covers. Excludes dewatering, which belongs to site preparation.” The second sentence takes ten seconds to write. Without it, two subcontractors will each be certain that the pumps were the other’s.',
      ],
    },
    {
      tip: [
        'Structure first, activities second',
        'Go through the contract clause by clause, list everything that has to be handed over, and group what is handed over together. Show the result to the people who will build it. Only then divide each package into activities, one crew in one place at a time: “Bay 3: assemble”, “Bay 3: fill with gas”, “Bay 3: test”. Each date that the contract names becomes a <b>milestone</b>, an activity without duration. If you begin with activities, what you forgot stays forgotten.',
      ],
    },
  ],
  check: {
    type: 'mcq',
    q: `A cable project worth AED ${asked.value} million has ${asked.packages} work packages. The largest is worth AED ${asked.largest} million, the smallest AED ${asked.smallest} million. <b>What is the main control problem?</b>`,
    opts: [
      'There are too many packages for a project of this value.',
      'The smallest package is missing from the 100% of the scope.',
      'The largest package is so coarse that it can hide a serious delay for months.',
      'The packages should all be worth the same.',
    ],
    a: 2,
    hint: `Work out what share of the project the largest package is, and hold it against the band of ${least}% to ${most}%.`,
    why: `AED ${asked.largest} million is ${Math.round((100 * asked.largest) / asked.value)}% of the project, where ${most}% is the most that can be controlled as one. A month’s delay on part of it disappears in the whole. With packages of at most ${most}%, the project needs at least ${100 / most} of them, so ${asked.packages} are too few, not too many (A). The smallest is too fine to be worth measuring, but a small package is still part of the 100% (B). Packages need not be equal (D); they only have to lie within the band.`,
  },
};
