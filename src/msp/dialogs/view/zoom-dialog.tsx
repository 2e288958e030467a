/*
 * Asks what the chart should show and acts on it when OK is pressed. The choice is the dialog's
 * own state and starts at the entire project on every mount. Named spans are turned into days for
 * zoomToDays, while the task and the project go to the chart as commands.
 */
import { useState } from 'react';
import { closeMspDialog } from '../../../state/msp-ui-store';
import { projectStore } from '../../../state/project-store';
import { sendGanttCommand } from '../../../state/window-events';
import { RadioGroup } from '../../../ui/controls/choices';
import { zoomToDays } from '../../gantt/zoom-chart';
import { MspDialogFrame } from '../msp-dialog-frame';

/** How many days the chart shows for the choices that name a span. */
const spans = { week: 7, 'two-weeks': 14, month: 30, 'three-months': 91 };

/**
 * The two names added here have no fixed length in days, so spans has no entry for them.
 */
type ZoomChoice = keyof typeof spans | 'task' | 'project';

const choices: readonly [ZoomChoice, string][] = [
  ['week', '1 week'],
  ['two-weeks', '2 weeks'],
  ['month', '1 month'],
  ['three-months', '3 months'],
  ['task', 'Selected task'],
  ['project', 'Entire project'],
];

/** Chooses what the chart shows. */
export function MspZoomDialog() {
  const [choice, setChoice] = useState<ZoomChoice>('project');
  const hasTask = projectStore.useValue(({ selectedActivity }) => selectedActivity !== null);
  const zoom = () => {
    closeMspDialog();
    // The choices without a span are handled first; what remains is a key of spans, so 'two-weeks'
    // calls zoomToDays(14).
    if (choice === 'project') sendGanttCommand('fit');
    else if (choice === 'task') sendGanttCommand('scroll-to-selected');
    else zoomToDays(spans[choice]);
  };
  return (
    <MspDialogFrame title="Zoom" width={300} onOk={zoom} keepsKeys>
      <RadioGroup
        label="Zoom to"
        value={choice}
        options={choices}
        isOff={(value) => value === 'task' && !hasTask}
        onChange={setChoice}
      />
    </MspDialogFrame>
  );
}
