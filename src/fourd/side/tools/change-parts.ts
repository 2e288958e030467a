import { messageOf } from '../../../basics/errors';
import { type Steps, stages } from '../../../basics/steps';
import { counted } from '../../../basics/texts';
import { announceWork } from '../../../commands/long-work';
import { isConfirmed, isLossConfirmed } from '../../../commands/questions';
import { applySegmentsInSteps, knownElements } from '../../../core/model/segments';
import {
  builtInParts,
  joinElements,
  type ModelParts,
  partsOf,
  type Split,
  splitAmong,
  splitElements,
  wholesOf,
} from '../../../core/model/splitting';
import { type ProjectStoreState, projectStore } from '../../../state/project-store';

/** More parts than this are made only after a question: each is drawn and listed as an element of its own. */
const manyParts = 20_000;

/** Splits the selected elements, whole or in parts already, and selects the new parts. */
export async function splitSelection(split: Split, name?: string): Promise<void> {
  const asked = projectStore.getState();
  const wholes = selectedWholes(asked);
  const each = partsOf('', split).length;
  const count = wholes.size * each;
  const question = `This makes ${count.toLocaleString('en')} parts, which can slow down the 3D view. Go on?`;
  if (count > manyParts && !(await isConfirmed(question))) return;
  await changeParts(asked, wholes, {
    work: 'Splitting…',
    steps: (model) => splitElements(model, wholes, split, name),
    report: `Split ${counted(wholes.size, 'element')} into ${each} parts each. Link each part to its task.`,
  });
}

/** Makes the elements whole again of which a part is selected, and selects them. */
export function unsplitSelection(): Promise<void> {
  const asked = projectStore.getState();
  const wholes = selectedWholes(asked);
  return changeParts(asked, wholes, {
    work: 'Joining parts…',
    steps: (model) => joinElements(model, wholes),
    report: `Joined the parts of ${counted(splitAmong(asked.segments, wholes).size, 'element')}.`,
  });
}

const selectedWholes = ({ segments, selectedElements }: ProjectStoreState) => wholesOf(segments, selectedElements);

interface Change {
  work: string;
  steps: (model: ModelParts) => Steps<ModelParts>;
  report: string;
}

/** Gives some elements other parts, and selects what they have become. */
async function changeParts(
  asked: ProjectStoreState,
  wholes: ReadonlySet<string>,
  { work, steps, report }: Change,
): Promise<void> {
  const { setStatus } = projectStore.getState();
  const mixed = builtInParts(asked, wholes).length;
  const question = `The parts of ${counted(mixed, 'element')} are linked to tasks of their own.`;
  const loss = 'What takes their place is linked to all of these. This cannot be undone. Go on?';
  if (mixed > 0 && !(await isLossConfirmed(`${question} ${loss}`))) return;
  try {
    await announceWork(work, (run) => run(partsChangedInSteps(asked, wholes, steps)));
    setStatus(report);
  } catch (error) {
    setStatus(`The elements stay as they were: ${messageOf(error)}`);
  }
}

/** What the result is made of. The planner can go on linking between the steps; then they begin anew. */
const inputs = ['opened', 'baseElements', 'segments', 'links', 'groups', 'paths'] as const;

/** The work of `changeParts`. It fails with a sentence when another project or model has come since it was asked for. */
export function* partsChangedInSteps(
  asked: ProjectStoreState,
  wholes: ReadonlySet<string>,
  change: Change['steps'],
): Steps {
  const [changing, applying] = stages([1, 1]);
  for (;;) {
    const before = projectStore.getState();
    const { opened, baseElements } = before;
    if (opened !== asked.opened || baseElements !== asked.baseElements) {
      throw new Error('the project or its model was replaced meanwhile.');
    }
    const parts = yield* changing(change(before));
    const elements = yield* applying(applySegmentsInSteps(baseElements, parts.segments, parts.groups));
    const selectedElements = knownElements({ elements, segments: parts.segments }, wholes);
    yield 1;
    const now = projectStore.getState();
    if (inputs.some((field) => now[field] !== before[field])) continue;
    // All at once, so that nothing is drawn of which one half is still unsplit.
    now.setParts({ ...parts, elements, selectedElements });
    return;
  }
}
