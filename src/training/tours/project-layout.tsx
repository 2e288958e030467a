/*
 * Leads from P6 into the Project layout, through its ribbon, timeline and Tracking Gantt, and back
 * again. Three cards wait for the user, and they judge by the state of the application: the layout
 * mode and the open view, or the view in mspUiStore. Show me brings about that same state, with
 * short waits between its steps. The first card has to come first, since the ribbon and the
 * timeline belong to the layout that it opens.
 */
import { showLayout } from '../../panes/layout-switch';
import { mspUiStore } from '../../state/msp-ui-store';
import { delayMs } from '../../ui/timing';
import type { TrainingLesson } from '../lesson';
import { clickTarget, findVisibleByText } from '../targets';
import { inLayout, timelineShown } from './needs';
import { layoutSwitch, timelineStrip } from './screen';
import { switchLayout } from './steps';

/**
 * A function, so that the button is searched for each time it is wanted. At the time this module
 * loads, the Project layout need not be on the screen, and a single search then could find
 * nothing.
 */
const viewTab = () => findVisibleByText('.msp-tabrow button', 'View', true);

/**
 * The P6 word comes first and the Project word second, in the order of the table's headings. The
 * first also serves as the key of its row, so it may not occur twice.
 */
const terms = [
  ['Activity', 'Task'],
  ['WBS band', 'Summary task'],
  ['Data date', 'Status date'],
  ['Total float', 'Total slack'],
  ['Schedule (F9)', 'Calculate Project (F9)'],
  ['Relationship', 'Link'],
  ['Original duration', 'Duration'],
  ['Activity code', 'Custom field'],
];

export const projectLayoutTour: TrainingLesson = {
  id: 'msp',
  course: 'Getting started',
  title: 'The Project layout',
  minutes: 5,
  level: 'Beginner',
  summary:
    'The same project, laid out like Microsoft Project: for whoever comes from there, or works with people who do.',
  learn: [
    'Switch to the Project layout',
    'Find your way on the ribbon and the timeline',
    'Open the Tracking Gantt',
    'Translate between the words of both programs',
  ],
  needs: { sample: true },
  steps: [
    {
      title: 'Switch the layout',
      ...switchLayout('msp', 'Ctrl+Alt+2'),
      // The spread above has already given the target, the task, the check and Show me, so only
      // the text is left to add.
      body: () => <p>It is the same project with the same dates, in the words of Microsoft Project.</p>,
    },
    {
      title: 'The ribbon',
      target: '.msp-tabrow',
      needs: inLayout('msp'),
      body: () => (
        <ul>
          <li>
            <b>Task</b>: progress, links, indenting, new tasks.
          </li>
          <li>
            <b>Resource</b>: assigning people, and levelling their work.
          </li>
          <li>
            <b>Report</b>: dashboards and statistics.
          </li>
          <li>
            <b>Project</b>: working time, baselines, the status date.
          </li>
          <li>
            <b>View</b>: all views, with filters, groups and tables.
          </li>
        </ul>
      ),
    },
    {
      title: 'The timeline',
      target: timelineStrip,
      needs: timelineShown,
      body: () => (
        <p>
          It has the whole project on one line, with its main milestones and the status date. Managers like it in their
          reports, because it needs no explanation.
        </p>
      ),
    },
    {
      title: 'The Tracking Gantt',
      target: viewTab,
      needs: inLayout('msp'),
      task: 'Open the View tab. Under Other Views, choose Tracking Gantt.',
      // The view inside the Project layout is kept in a store of its own, which is why this check
      // does not use the step context as others do.
      done: () => mspUiStore.getState().view === 'tracking',
      showMe: async () => {
        clickTarget(viewTab);
        // Gives the ribbon time to show the View tab, so that the user sees where the command is
        // before the view changes. The view is then set in the store, without a click on the list
        // under Other Views.
        await delayMs(200);
        mspUiStore.getState().set({ view: 'tracking' });
      },
      body: () => (
        <p>
          It draws the baseline under each task and gives critical tasks a colour of their own, like the P6 layout with
          baseline bars.
        </p>
      ),
    },
    {
      title: 'The same thing, two words',
      body: () => (
        <table className="tr-table">
          <thead>
            <tr>
              <th>Primavera P6</th>
              <th>Microsoft Project</th>
            </tr>
          </thead>
          <tbody>
            {terms.map(([p6, project]) => (
              <tr key={p6}>
                <td>{p6}</td>
                <td>{project}</td>
              </tr>
            ))}
          </tbody>
        </table>
      ),
    },
    {
      title: 'Back to P6',
      target: layoutSwitch,
      task: 'Click Gantt Chart on the View tab, then P6 in the layout switch.',
      // The mode alone is not enough: P6 can be set while another view than the workspace is open,
      // and then the Gantt chart is not what the user sees.
      done: ({ s, cfg }) => cfg.mode === 'p6' && s.view === 'workspace',
      showMe: async () => {
        // Leaves the Tracking Gantt before the layout changes. Each layout stays as it was left,
        // so the Project layout would otherwise still show the tracking view at the next visit.
        clickTarget(() => findVisibleByText('.rb-big', 'Gantt Chart', true));
        await delayMs(150);
        showLayout('p6');
      },
      body: () => <p>You can switch at any time. Each layout stays as you have left it.</p>,
    },
  ],
};
