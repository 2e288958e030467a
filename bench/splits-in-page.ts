/*
 * Times the splitting of elements in the project store, up to the drawn result, against handing a
 * second viewer the same number of ready boxes. `show` passes the state of the stores to the first
 * viewer and draws it. Each round resets both sides before it times them, as either action leaves
 * its view filled.
 */
import { resultOf } from '../src/basics/steps';
import { splitElements } from '../src/core/model/splitting';
import { partsChangedInSteps } from '../src/fourd/side/tools/change-parts';
import { ModelViewer } from '../src/fourd/viewer/model-viewer';
import { teardownStore } from '../src/fourd/viewport/teardown-store';
import { viewerFeed } from '../src/fourd/viewport/viewer-feed';
import { freshProject, projectStore } from '../src/state/project-store';
import { makeLargeProject } from './large-project';
import { type Figures, median } from './measure';
import { boxAt, emptyView } from './view';

// This module is bundled to be run in the browser.

const rounds = 5;

/**
 * All that is done to split 5,000 linked elements into 20 parts each, until they are on the screen, against giving the
 * viewer as many boxes of their own.
 */
export function splitting(): Figures {
  const boxes = Array.from({ length: 5000 }, (_, index) => boxAt(index));
  const wholes = new Set(boxes.map(({ element }) => element.id));
  const schedule = makeLargeProject(1000);
  const links = boxes.map(({ element }, index) => ({
    elementId: element.id,
    activityId: schedule.activities[index % 1000].id,
    profileId: 'install',
  }));
  const { viewer, draw } = emptyView();
  const feed = viewerFeed(viewer, ModelViewer.demoObjects);
  const show = () => {
    feed(projectStore.getState(), 'light', teardownStore.getState());
    draw();
  };
  const split = () => {
    const project = projectStore.getState();
    resultOf(
      partsChangedInSteps(project, wholes, (model) =>
        splitElements(model, wholes, { type: 'equal', axis: 'x', count: 20 }, 'Pour'),
      ),
    );
    show();
  };
  const other = emptyView();
  // 5,000 elements of 20 parts make 100,000. The objects are made before the rounds, so the
  // yardstick covers only setting and drawing them.
  const parts = ModelViewer.demoObjects(Array.from({ length: 100_000 }, (_, index) => boxAt(index)));
  const build = () => {
    other.viewer.setObjects(parts);
    other.draw();
  };

  const times = { subject: [] as number[], yardstick: [] as number[] };
  for (let round = 0; round < rounds; round++) {
    // The split of the round before has changed the project, so each round starts again with whole
    // elements and no segments. Model and links go in afterwards, since this would replace them.
    projectStore.setState({ ...freshProject(schedule), segments: [] });
    projectStore.getState().setModel(
      boxes.map(({ element }) => element),
      'boxes',
      { boxes },
    );
    projectStore.getState().setLinks(links);
    // Draws the whole elements before the clock starts, so that the split is timed from a view
    // that already shows them.
    show();
    times.subject.push(timeOfOne(split));
    // Emptied and drawn outside the timing, so that `build` starts from nothing each time.
    other.viewer.clear();
    other.draw();
    times.yardstick.push(timeOfOne(build));
  }
  return { subject: median(times.subject), yardstick: median(times.yardstick) };
}

/**
 * Runs the action a single time, because a second split would meet elements already split. The
 * action must be synchronous: a promise would not be waited for.
 */
function timeOfOne(action: () => void): number {
  const start = performance.now();
  action();
  return performance.now() - start;
}
