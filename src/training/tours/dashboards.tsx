/*
 * Leads the user from an empty start to a finished dashboard and back to the schedule. Progress is
 * mostly read from the page itself: the done tests look for elements by their CSS classes, and
 * just the first and the last step ask the state which view is open. The steps lean on each other,
 * since the template brings the widgets that later steps filter, select and restyle. The needs let
 * a user who has strayed get back to that point.
 */
import { showLayout } from '../../panes/layout-switch';
import { projectStore } from '../../state/project-store';
import { delayMs } from '../../ui/timing';
import type { StepNeed, TrainingLesson } from '../lesson';
import { clickTarget, findVisible, findVisibleByText } from '../targets';
import { customising, dashboardWith, reportsOpen } from './needs';
import { dashboardButton, dashboardTemplate, inspector, layoutSwitch } from './screen';

/**
 * These selectors are shared by targets, needs and done tests. They depend on the class names that
 * the widgets are drawn with, so a class renamed there has to be renamed here, or the steps can no
 * longer be completed.
 */
const gauge = '.widget.kind-gauge';
/**
 * Matches a slicer button that is switched on. Two neighbouring steps use it in opposite ways: the
 * first is done when there is a match, the second when there is none.
 */
const chosenValue = '.slicer button.on';
const disciplineBars = '.widget.kind-groupbars';
const slicer = '.widget.kind-slicer';

/** The gauges stand side by side. */
function allGauges(): Range | undefined {
  // The list comes in document order, so its first and last entries are the outer ends of the row.
  const gauges = document.querySelectorAll(gauge);
  // Without a gauge there is no first element to set the range by, and setStartBefore would throw.
  if (gauges.length === 0) return undefined;
  // A range gives one target around several elements. It takes in whatever lies between the first
  // and the last gauge, and with a single gauge both ends fall on that one.
  const range = document.createRange();
  range.setStartBefore(gauges[0]);
  range.setEndAfter(gauges[gauges.length - 1]);
  return range;
}

const lookTab = () => findVisibleByText('.inspector .tabs button', 'Look', true);
/**
 * Finds one button by its text and climbs to the group around it, so that the whole choice of
 * title bars is pointed at. closest speaks of no match as null, whereas the lookups here use
 * undefined, hence the last part.
 */
const titleBars = () => findVisibleByText('.inspector .seg button', 'Filled', true)?.closest('.seg') ?? undefined;
/**
 * A count rather than a yes or no, because the dashboard may have a tracker before the user adds
 * one.
 */
const countTrackers = () => document.querySelectorAll('.widget.kind-milestones').length;

const selectedWidget: readonly StepNeed[] = [
  ...customising(disciplineBars),
  {
    // Any selected widget will do, as the change of look works on whichever it is; the button
    // picks the discipline bars.
    isMet: () => findVisible('.widget.selected') !== undefined,
    missing: 'No widget is selected.',
    button: 'Select one',
    bring: () => clickTarget(disciplineBars),
  },
];

export const dashboardTour: TrainingLesson = {
  id: 'reports',
  course: '4D and reporting',
  title: 'Dashboards and reports',
  minutes: 8,
  level: 'Beginner',
  summary: 'Make a dashboard from a template, filter it, make it your own, and hand it on.',
  learn: [
    'Open the reports and start from a template',
    'Filter a dashboard with a slicer',
    'Change how a widget looks',
    'Add a widget',
    'Share the result as PDF, workbook or email',
  ],
  needs: { sample: true },
  steps: [
    {
      title: 'Open the reports',
      target: layoutSwitch,
      task: 'Click Reports in the layout switch, or press Ctrl+Alt+4.',
      done: ({ s }) => s.view === 'dashboards',
      showMe: () => projectStore.getState().setView('dashboards'),
      body: () => <p>Here you make dashboards, for the open project or for any that is stored.</p>,
    },
    {
      title: 'Start from a template',
      target: dashboardTemplate,
      needs: reportsOpen,
      task: 'Under New, click Planning dashboard.',
      // A new dashboard is customised at once, unlike one from an earlier day.
      done: () => findVisible(gauge) !== undefined && findVisible(inspector) !== undefined,
      showMe: () => clickTarget(dashboardTemplate),
      body: () => (
        <>
          <p>A template gives you a complete dashboard, which you then change as you like.</p>
          <p>
            Click it even if you see a dashboard already: the next steps change the one that is shown, and that should
            not be one that somebody needs.
          </p>
        </>
      ),
    },
    {
      title: 'Gauges',
      target: allGauges,
      needs: dashboardWith(gauge),
      body: () => (
        <>
          <p>
            Each card of a dashboard is a widget. These show the schedule and the cost performance, SPI and CPI, on a
            red, an amber and a green band. As the sample opens, both are in the amber one.
          </p>
          <p>The third gauge holds the physical progress against the plan of the baseline.</p>
          <p>Where the bands begin can be set for each gauge.</p>
        </>
      ),
    },
    {
      title: 'Use a slicer',
      target: slicer,
      needs: dashboardWith(slicer),
      task: 'In the Discipline slicer, click Procurement.',
      // Any value of a slicer counts, not just the one that the task names.
      done: () => findVisible(chosenValue) !== undefined,
      // If no button reads Procurement, the first visible slicer button is clicked instead, which
      // fulfils the done test just as well.
      showMe: () =>
        clickTarget(() => findVisibleByText('.slicer button', 'Procurement', true) ?? findVisible('.slicer button')),
      body: () => <p>A slicer is a row of buttons that filters all widgets of the dashboard at once.</p>,
    },
    {
      title: 'Clear the filter',
      target: dashboardButton('Clear filters'),
      needs: dashboardWith(slicer),
      task: 'Click Clear filters in the bar at the top.',
      // A page without a slicer would pass this test too, which is why the step needs one to be
      // there.
      done: () => findVisible(chosenValue) === undefined,
      showMe: () => clickTarget(dashboardButton('Clear filters')),
      body: () => (
        <p>
          While you customise, the choice is saved with the dashboard, also for reports by email. At other times it only
          changes what you see, print and export.
        </p>
      ),
    },
    {
      title: 'Select a widget',
      target: disciplineBars,
      needs: customising(disciplineBars),
      task: 'In Customise mode, click the widget “Plan vs actual by discipline”.',
      // The button is pressed only if the inspector isn't visible yet; when customising is already
      // on, the left side has a value and nothing is clicked.
      enter: () => findVisible(inspector) ?? clickTarget(dashboardButton('Customise')),
      // The class is joined without a space, so the widget with the bars must itself be the
      // selected one. Selecting another widget does not complete the step.
      done: () => findVisible(`${disciplineBars}.selected`) !== undefined,
      showMe: () => clickTarget(disciplineBars),
      body: () => (
        <p>
          While you customise, a click on a widget opens its settings at the right: Data, Look and Filter. Move a widget
          by its title, and resize it at its lower right corner.
        </p>
      ),
    },
    {
      title: 'Change its look',
      // The target moves along with the user: the title bars can be found once the Look tab shows
      // them, and until then the tab itself is pointed at.
      target: () => titleBars() ?? lookTab(),
      needs: selectedWidget,
      task: 'Open the Look tab and choose the Filled title bar.',
      done: () => findVisible('.widget.selected.head-filled') !== undefined,
      showMe: async () => {
        clickTarget(lookTab);
        // The Filled button belongs to the content of the tab, so it is looked for after the page
        // has had time to draw that.
        await delayMs(150);
        return clickTarget(() => findVisibleByText('.inspector .seg button', 'Filled', true));
      },
      body: () => (
        <p>
          This tab has the colours, the style of the card, the size of its text and which series it shows. What holds
          for the whole page is under Add / Page, on the tab Page &amp; theme.
        </p>
      ),
    },
    {
      title: 'Add a milestone tracker',
      target: inspector,
      needs: customising(disciplineBars),
      task: 'Close the settings of the widget with its ✕, then click Milestone tracker in the list that appears.',
      enter: ({ mem }) => {
        // Keeps the number from before the user acts. With 1 tracker on entry, the step is done at
        // 2; a mere test for a tracker would have been met from the start.
        mem.trackers = countTrackers();
      },
      done: ({ mem }) => countTrackers() > (mem.trackers ?? 0),
      showMe: async () => {
        clickTarget('.inspector button[title="Close (Esc)"]');
        // The list of widgets appears once the settings are closed, and the entry can't be clicked
        // before it is drawn.
        await delayMs(150);
        return clickTarget(() => findVisibleByText('.gallery-item', 'Milestone tracker'));
      },
      body: () => (
        <p>
          A new widget comes to the end of the page, selected and ready to be set up. This one marks milestones as on
          track, at risk or late.
        </p>
      ),
    },
    {
      title: 'Finish customising',
      target: dashboardButton('Done'),
      needs: reportsOpen,
      task: 'Click Done.',
      // The inspector is the sign of Customise mode throughout this lesson, so its absence means
      // that customising has ended.
      done: () => findVisible(inspector) === undefined,
      showMe: () => clickTarget(dashboardButton('Done')),
      body: () => (
        <p>
          Changes are saved as you make them, and Ctrl+Z takes them back while you customise. The More menu duplicates a
          dashboard, makes a template of it, or exports it as a file.
        </p>
      ),
    },
    {
      title: 'Hand it on',
      target: '.dash-bar',
      needs: dashboardWith(gauge),
      body: () => (
        <ul>
          <li>
            <b>PDF</b> prints the dashboard with its header and footer.
          </li>
          <li>
            <b>Excel</b> exports the data behind it, and <b>PowerPoint</b> makes slides.
          </li>
          <li>
            <b>Email</b> sends it by itself, for example every Monday morning, to the people you name. With a Vantrel
            Server this works while nobody has the application open.
          </li>
        </ul>
      ),
    },
    {
      title: 'Back to the schedule',
      target: '.reports-topbar .mode-switch',
      task: 'Click P6 in the layout switch.',
      // Tests the view and not the layout mode, so leaving the reports by another button of the
      // switch counts as well if it leads to the workspace.
      done: ({ s }) => s.view === 'workspace',
      showMe: () => showLayout('p6'),
      body: () => (
        <p>
          The dashboard that you have made here stays in the list. If you don’t need it, More has a command to delete
          it.
        </p>
      ),
    },
  ],
};
