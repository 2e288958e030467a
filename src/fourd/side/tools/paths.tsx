/*
 * Records paths along which elements travel during an activity, and lists those that are kept. The
 * draft in the project store decides what is shown: the form for the next path, or the buttons for
 * the one being drawn. Drawing begins with an empty draft, points are added by clicks in the 3D
 * view, and finishing turns the draft into a path and clears it. Name and orientation wait in a
 * store of their own, as this component may be unmounted in between.
 */
import { randomUuid } from '../../../basics/ids';
import { counted } from '../../../basics/texts';
import { activityToLink } from '../../../commands/element-links/link-elements';
import type { EquipmentPath, Point3 } from '../../../core/model/records';
import { ActivityCode } from '../../../panes/activity-code';
import { projectStore } from '../../../state/project-store';
import { CheckBox } from '../../../ui/controls/choices';
import { TextInput } from '../../../ui/controls/fields';
import { createStore } from '../../../ui/create-store';
import { viewerStore } from '../../viewport/viewer-store';
import { Button, Entries, Section } from '../sections';
import { Entry } from './entry';

/** How the next path is to be kept. While it is drawn, the planner may look into other tabs and layouts. */
const nextPath = createStore(() => ({ name: '', orient: false }));

/** Has equipment travel over the site while an activity runs. */
export function Paths() {
  const paths = projectStore.useValue((state) => state.paths);
  // Null means that nothing is being drawn. An empty array means drawing without a point so far,
  // and as it counts as true, the drawing buttons show from the start.
  const draft = projectStore.useValue((state) => state.pathDraft);
  const { setPaths } = projectStore.getState();
  return (
    <Section title={`Equipment paths (${paths.length})`}>
      <p className="side-note">
        Move the selected elements (a crane, a delivery truck) along a path while a task runs.
      </p>
      {draft ? <DrawnPath points={draft} /> : <NewPath />}
      {paths.length > 0 && (
        <Entries>
          {paths.map((path) => (
            <Entry key={path.id} of={path} onDelete={() => setPaths(paths.filter((one) => one !== path))}>
              ·{' '}
              <span className="code">
                <ActivityCode id={path.activityId} />
              </span>{' '}
              · {counted(path.elementIds.length, 'element')}, {counted(path.points.length, 'point')}
            </Entry>
          ))}
        </Entries>
      )}
    </Section>
  );
}

/**
 * Asks for what the path needs before drawing: elements to move and an activity to move them in.
 * The name may stay blank.
 */
function NewPath() {
  const elementCount = projectStore.useValue((state) => state.selectedElements.size);
  const code = projectStore.useValue((state) => activityToLink(state)?.code);
  const { name, orient } = nextPath.useValue((state) => state);
  return (
    <>
      <p className="side-card">
        <span>
          {counted(elementCount, 'element')} · task:{' '}
          {code ? <b>{code}</b> : <span className="muted">pick one in the Gantt</span>}
        </span>
      </p>
      <TextInput
        placeholder="Path name"
        aria-label="Path name"
        value={name}
        onChange={(name) => nextPath.setState({ name })}
      />
      <CheckBox
        label="Turn to face direction of travel"
        checked={orient}
        onChange={(orient) => nextPath.setState({ orient })}
      />
      <div className="side-buttons">
        <Button isMain disabled={elementCount === 0 || code === undefined} onClick={() => draw([])}>
          Draw path in 3D
        </Button>
      </div>
    </>
  );
}

/**
 * Stands in for the form while a draft exists. The buttons put a new array into the store instead
 * of changing the points in place, so that subscribers notice.
 */
function DrawnPath({ points }: { points: Point3[] }) {
  // Asked again here because another activity, or none, may have been picked since the drawing
  // began.
  const hasActivity = projectStore.useValue((state) => activityToLink(state) !== undefined);
  const { setPathDraft } = projectStore.getState();
  return (
    <>
      <p className="side-card">
        <span>
          Click points in the 3D view: <b>{points.length}</b> placed.
        </span>
      </p>
      <div className="side-buttons">
        <Button isMain disabled={points.length < 2 || !hasActivity} onClick={finishPath}>
          Finish
        </Button>
        <Button disabled={points.length === 0} onClick={() => setPathDraft(points.slice(0, -1))}>
          Undo point
        </Button>
        <Button onClick={() => draw(null)}>Cancel</Button>
      </div>
    </>
  );
}

/** Begins or ends the drawing. Its button goes, and the focus moves to the view, where the planner works on. */
function draw(points: Point3[] | null): void {
  // An empty array begins, null ends. A draft that is dropped this way is not kept anywhere.
  projectStore.getState().setPathDraft(points);
  // There may be no viewer, in which case the focus is left alone.
  viewerStore.getState().viewer?.canvas.focus();
}

/** Keeps the drawn path, for the activity and the elements that are selected now. */
function finishPath(): void {
  const project = projectStore.getState();
  // The points are taken out before the draft is cleared below, and go into the path as they are.
  const { paths, pathDraft: points, selectedElements } = project;
  const activity = activityToLink(project);
  // The Finish button checks this too, but by its last render; here the current state decides.
  if (!points || !activity) return;
  const { name, orient } = nextPath.getState();
  // A blank name is replaced by a numbered one: with two paths kept already, it is "Path 3".
  const path: EquipmentPath = {
    id: randomUuid(),
    name: name.trim() || `Path ${paths.length + 1}`,
    activityId: activity.id,
    elementIds: [...selectedElements],
    points,
    orient,
  };
  project.setPaths([...paths, path]);
  draw(null);
  // Only the name is cleared, as the next path needs another. The orientation stays as it was
  // ticked.
  nextPath.setState({ name: '' });
  project.setStatus('Path saved. Play the timeline to see it move.');
}
