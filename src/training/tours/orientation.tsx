/*
 * Holds a beginner's walk through the P6 layout as a list of cards. Seven of them only explain,
 * two ask for a click, and the last puts a question. A target says what to ring, and a need says
 * what has to be open for it, so that a card does not speak of something out of sight. The two
 * cards with a task read the same set, s.collapsedWbs: the first is done when it holds something,
 * the second when it is empty again, so they have to stay in this order.
 */
import { formatDay } from '../../basics/dates';
import type { TrainingLesson } from '../lesson';
import { clickTarget, railButton } from '../targets';
import { activitiesWindow, activityTable, inLayout } from './needs';
import { ganttPane, layoutSwitch, p6StatusBar } from './screen';
import { quizStep } from './steps';

/**
 * Matches every band and not a certain one, which fits a task that any band fulfils. The ring and
 * Show me both go by it, so the class names have to stay the same as on the rows of the Gantt
 * chart.
 */
const anyBand = '.gantt-row.wbs';

/**
 * The texts lean on the sample that the lesson needs: they name its substation and the parts of
 * its WBS, and would be wrong beside another project. Cards further down repeat a need for the
 * layout, because the user can leave P6 at any moment, for example with the switch that the second
 * card rings.
 */
export const orientationTour: TrainingLesson = {
  id: 'tour',
  course: 'Getting started',
  title: 'Find your way around',
  minutes: 6,
  level: 'Beginner',
  summary:
    'The P6 layout has a table of activities, a Gantt chart beside it, and a bar of buttons at either side. See what is where, and what the chart tells.',
  learn: [
    'Switch between the layouts',
    'Find the data date',
    'Read the activity table and its bars',
    'Close and open the bands of the WBS',
  ],
  needs: { mode: 'p6', sample: true },
  steps: [
    {
      title: 'Welcome',
      // This card has no target, since it is about the tour itself. The {' '} in the text keeps
      // two sentences apart: JSX drops a line break together with its indentation, and the bold
      // words would stick to the full stop.
      body: () => (
        <>
          <p>
            A tour is a short walk through the real application, with one idea on each card. What a card speaks of is
            ringed on the screen.
          </p>
          <p>
            <b>Your turn</b> asks you to do something. The card sees when it is done, ticks it off and goes on.{' '}
            <b>Show me</b> does the step for you. With the keyboard, F6 leads round the window and to this card.
          </p>
          <p>
            The example is the building of a 220/33 kV substation: a hall for the gas-insulated switchgear (GIS), two
            power transformers, a control building, and the cables between them.
          </p>
        </>
      ),
    },
    {
      title: 'One project, four views',
      target: layoutSwitch,
      body: () => (
        <>
          <p>The switch changes how you see the project, never its data:</p>
          <ul>
            <li>
              <b>P6</b> has the activity table and the Gantt chart.
            </li>
            <li>
              <b>Project</b> has a ribbon and a task sheet.
            </li>
            <li>
              <b>4D</b> builds a 3D model day by day.
            </li>
            <li>
              <b>Reports</b> has the dashboards.
            </li>
          </ul>
          <p>
            Some words change too: an activity is a task in Project and 4D, and Project has a status date for the data
            date.
          </p>
        </>
      ),
    },
    {
      title: 'The data date',
      target: p6StatusBar,
      needs: inLayout('p6'),
      // The date is read when the card is drawn, so it is the one of the open project and not a
      // fixed text. Without a schedule it is undefined, and the optional chaining lets the card be
      // drawn all the same.
      body: ({ s }) => (
        <>
          <p>
            The status bar tells the data date: <b>{formatDay(s.schedule?.dataDate)}</b>.
          </p>
          <p>
            It divides what has happened from what is forecast. Everything before it is actual, everything after it is
            still to come.
          </p>
          <p>With each update it moves forward, on most projects by a week or a month.</p>
        </>
      ),
    },
    {
      title: 'Where to look',
      target: '.p6-rail-left',
      needs: inLayout('p6'),
      body: () => (
        <>
          <p>The Directory bar says where to look:</p>
          <ul>
            <li>all projects, their resources, the reports, and how the projects are doing;</li>
            <li>the open project: its parts (WBS), its activities, and who is assigned to them;</li>
            <li>its lists of documents, expenses, thresholds, issues and risks.</li>
          </ul>
        </>
      ),
    },
    {
      title: 'What to do',
      target: '.p6-rail-right',
      needs: activitiesWindow,
      // The need is the activities window and not just the P6 layout, as for the other steps that
      // ring a button of the Command bar, such as Schedule or Commit.
      body: () => (
        <>
          <p>
            The Command bar says what you can do here: add, copy and delete activities, link them, give them resources
            and codes, open and close bands.
          </p>
          <p>
            At its end, <b>Schedule</b> (F9) calculates the dates and <b>Commit</b> saves the project.
          </p>
          <p>A right click in the table offers much of the same. Rest the pointer on a button to see its keys.</p>
        </>
      ),
    },
    {
      title: 'The activity table',
      target: '.p6t-head',
      needs: activityTable,
      // This card and the three after it share one need, the activity table, because all of them
      // speak of its rows or bars. Whoever has left it in between is offered a way back.
      body: () => (
        <>
          <p>Each row is an activity. The columns of the classic layout are:</p>
          <ul>
            <li>its Activity ID and name;</li>
            <li>its original and its remaining duration, in working days;</li>
            <li>how much of it is complete;</li>
            <li>
              its start and finish, where an <b>A</b> marks a date that has really happened;
            </li>
            <li>
              its total float: the days it can slip before the project finishes later. With none left, it is critical.
            </li>
          </ul>
        </>
      ),
    },
    {
      title: 'The bars',
      target: ganttPane,
      needs: activityTable,
      // The colours are named in words here and again in the question at the end, so a change to
      // the colours of the bars has to be carried into both texts as well as into the bar-word
      // classes.
      body: () => (
        <>
          <p>Each bar runs from the start of its activity to the finish:</p>
          <ul>
            <li>
              <b className="bar-word actual">Blue</b> is work done up to the data date.
            </li>
            <li>
              <b className="bar-word remaining">Green</b> is work that remains.
            </li>
            <li>
              <b className="bar-word critical">Red</b> remains too, but cannot slip: it is on the critical path.
            </li>
          </ul>
          <p>
            Diamonds are milestones, events without a duration. The dashed line is the data date. The coloured rows are
            bands: each holds one part of the project.
          </p>
        </>
      ),
    },
    {
      title: 'Close a band',
      target: anyBand,
      needs: activityTable,
      task: 'Click any band to close it.',
      // Looks at the state and not at the click. With all bands open the set has size 0; close
      // Construction, and its size is above 0, which ticks the card off. A band that was closed
      // earlier counts too.
      done: ({ s }) => s.collapsedWbs.size > 0,
      showMe: () => clickTarget(anyBand),
      body: () => (
        <>
          <p>
            A work breakdown structure (WBS) divides the project into parts. This one has General, Engineering,
            Procurement and Construction; Construction has three parts of its own.
          </p>
          <p>A closed band keeps one bar that sums up all that is in it.</p>
        </>
      ),
    },
    {
      title: 'Open it again',
      target: railButton('Expand All'),
      needs: activityTable,
      task: 'Click Expand All on the Command bar, or the band again.',
      // Every band has to be open, not just the one closed last. If one band was closed, a click
      // on it is enough; if three were, clicking one leaves two in the set and the card waits,
      // while Expand All finishes it at once.
      done: ({ s }) => s.collapsedWbs.size === 0,
      // Presses the same button that is ringed. Both go by the label, so a new wording on the
      // Command bar has to be followed in the target, here and in the task.
      showMe: () => clickTarget(railButton('Expand All')),
      body: () => (
        <p>
          Expand All and Collapse All work on every band. With all of them closed, the project fits on one page: a
          summary for whoever has no time for the details.
        </p>
      ),
    },
    quizStep('A question', 'You have seen what the bars tell. Try this one.', {
      q: 'The left part of a bar is blue, the right part red. What does it tell?',
      options: [
        'The activity has finished late.',
        'The activity has begun, and the rest of it is on the critical path.',
        'The activity has not begun, and nobody is assigned to it.',
        'The activity can slip without harm.',
      ],
      explain: 'Blue is what has been done up to the data date. Red is what remains of an activity without float.',
    }),
  ],
};
