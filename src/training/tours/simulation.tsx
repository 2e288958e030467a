/*
 * Takes the user into the 4D layout, lets the schedule play on the model, explains how elements
 * and activities are linked, and returns to P6 before a closing question. The cards in between
 * need the 4D layout, because the model, the player and the tabs that they ring belong to it. Play
 * and Pause form a pair around one flag, s.playing, and work only in that order.
 */
import { projectStore } from '../../state/project-store';
import type { TrainingLesson } from '../lesson';
import { inLayout } from './needs';
import { quizStep, switchLayout } from './steps';

/**
 * Two cards ring the model, the one on moving it and the one on its uses, so the selector is kept
 * in one place.
 */
const model = '.center .viewport';
/**
 * Rings the whole group of controls and not just the Play button, because the text of the Pause
 * card also speaks of the buttons beside it.
 */
const player = '.timeline-controls';

export const simulationTour: TrainingLesson = {
  id: 'sim4d',
  course: '4D and reporting',
  title: 'Build it in 4D',
  minutes: 7,
  level: 'Intermediate',
  summary: 'Play the schedule on the 3D model, and see on any date what is being built.',
  learn: [
    'Switch to the 4D layout',
    'Turn, move and zoom the model',
    'Play the schedule, and step through it day by day',
    'Say how rules and profiles link the model to the schedule',
  ],
  needs: { sample: true },
  steps: [
    {
      title: 'Switch to 4D',
      ...switchLayout('4d', 'Ctrl+Alt+3'),
      body: () => (
        <p>
          The 4D layout adds a 3D model, a timeline to play, and the tools that link the model to the schedule. In a 4D
          model, every element knows the activity that builds it. This layout calls activities tasks.
        </p>
      ),
    },
    {
      title: 'The model',
      target: model,
      needs: inLayout('4d'),
      // The last paragraph tells what stands at the data date of the sample. It is fixed text and
      // does not follow the schedule, so a change to the sample or its data date has to be matched
      // here.
      body: () => (
        <>
          <p>Drag to turn it, drag with the right button to move it, and zoom with the wheel.</p>
          <p>
            Colours follow the schedule. What is being installed is green, temporary works are yellow, what is finished
            has its own colours, and what has not begun is hidden.
          </p>
          <p>
            At the data date of the sample, the GIS building stands, the first bays are going in, and the transformers
            have yet to come.
          </p>
        </>
      ),
    },
    {
      title: 'Play',
      target: player,
      needs: inLayout('4d'),
      task: 'Press Play, or the Space key.',
      // Reads the flag and not the button, so Play and the Space key count alike.
      done: ({ s }) => s.playing,
      // Sets the flag in the store, which is what the check reads, so this does not depend on
      // finding a button on the screen.
      showMe: () => projectStore.getState().setPlaying(true),
      body: () => <p>The date moves on, and the model is built day by day.</p>,
    },
    {
      title: 'Pause',
      target: player,
      needs: inLayout('4d'),
      task: 'Press the same button or Space again to pause.',
      // True whenever nothing plays, so it means something only after the card before it has
      // started the player. Placed first, it would be done before the user had pressed anything.
      done: ({ s }) => !s.playing,
      // Passes false and does not toggle: if the user has paused in the meantime, the player stays
      // paused instead of starting again.
      showMe: () => projectStore.getState().setPlaying(false),
      body: () => (
        <>
          <p>The buttons beside it step by a day or a week. So do the arrow keys: by a day, or with Shift by a week.</p>
          <p>The line under the slider lists what is being done on the date that you see.</p>
        </>
      ),
    },
    {
      title: 'What it is good for',
      target: model,
      needs: inLayout('4d'),
      body: () => (
        <ul>
          <li>Check that the sequence can be built at all.</li>
          <li>See where two crews need the same place.</li>
          <li>Explain the plan to people who don’t read Gantt charts.</li>
          <li>Show progress in meetings, and what happened in a claim.</li>
        </ul>
      ),
    },
    {
      title: 'How elements are linked',
      target: '.right .tabs',
      needs: inLayout('4d'),
      // The 202 elements are written into the text and not counted from the model, so the number
      // has to be renewed if the sample or its rule changes.
      body: () => (
        <>
          <p>These tabs hold the tools:</p>
          <ul>
            <li>
              <b>Rules</b> link elements to tasks, for example where a property holds the Task ID. In the sample, one
              rule links 202 elements.
            </li>
            <li>
              <b>Profiles</b> decide how each kind of work looks.
            </li>
            <li>
              <b>Selection</b> finds the elements of the selected task, and links others by hand.
            </li>
          </ul>
          <p>Alt-click a task to select its elements.</p>
        </>
      ),
    },
    {
      title: 'Back to P6',
      ...switchLayout('p6', 'Ctrl+Alt+1'),
      // By this card the user is back in the workspace of P6, the mode that other lessons, such as
      // the weekly update, ask for. The question after it has no target and needs no layout.
      body: () => (
        <p>
          Unless you have chosen a theme yourself, the 4D layout is dark, so that the model stands out, and the other
          two are light.
        </p>
      ),
    },
    quizStep('A question', 'You have seen both the model and the schedule.', {
      q: 'What makes a 3D model a 4D model?',
      options: [
        'More detail in its elements',
        'Links between its elements and the activities of the schedule',
        'Colours and shadows',
        'The costs of its elements',
      ],
      explain: 'The fourth dimension is time, and the time comes from the linked activities.',
    }),
  ],
};
