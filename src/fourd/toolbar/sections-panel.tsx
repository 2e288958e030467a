/*
 * Draws the panel that sets the section planes and the section box, and turns each press or slide
 * into a change of `view3d` in the project store. Nothing is kept in the components: they draw
 * what the store holds, and the handlers send back no more than the field that has changed.
 * `changePlanes` and `changeBox` read the store at the moment of the change and put a new list or
 * box into it, so the stored ones are not altered in place. The viewer is asked for one thing,
 * where the selected elements lie, for fitting the box around them.
 */
import { ArrowLeftRight } from 'lucide-react';
import { makeId } from '../../basics/ids';
import { changedById } from '../../basics/lists';
import { type Axis, type Point3, type SectionBox, type SectionPlane, wholeSectionBox } from '../../core/model/records';
import { axes } from '../../core/model/segments';
import { projectStore } from '../../state/project-store';
import { CheckBox } from '../../ui/controls/choices';
import { EmptyList } from '../../ui/controls/empty-list';
import { IconButton } from '../../ui/controls/icon-button';
import { RemovalButton } from '../../ui/controls/removal-button';
import { Slider } from '../../ui/controls/slider';
import { ToolButton } from '../../ui/controls/tool-button';
import type { ModelViewer } from '../viewer/model-viewer';
import './sections-panel.css';

const sectionAxisLabels = { x: 'X', y: 'Height', z: 'Z' } as const;

/** Cuts the model open with planes and a box. */
export function SectionsPanel({ viewer }: { viewer: Pick<ModelViewer, 'fractionsOf'> }) {
  const { cuts, box, legend } = projectStore.useValue((state) => state.view3d);
  const { setView3d } = projectStore.getState();
  // A box that is switched off still counts, because its ends are kept. "Clear" is therefore
  // offered until the box is null and the list of planes is empty.
  const hasSections = cuts.length > 0 || box !== null;
  return (
    <section className="view-panel sections" aria-label="Sections">
      <Planes planes={cuts} />
      <Box box={box ?? wholeSectionBox} viewer={viewer} />
      <footer className="panel-row">
        <CheckBox label="Show the legend and date" checked={legend} onChange={(legend) => setView3d({ legend })} />
        <ToolButton label="Clear" onClick={hasSections ? () => setView3d({ cuts: [], box: null }) : undefined} />
      </footer>
    </section>
  );
}

function Planes({ planes }: { planes: readonly SectionPlane[] }) {
  return (
    <>
      <header className="panel-row">
        <h3>Section planes</h3>
        {axes.map((axis) => (
          <ToolButton
            key={axis}
            label={`+ ${sectionAxisLabels[axis]}`}
            title={`Add a section plane across ${sectionAxisLabels[axis]}`}
            onClick={() => addPlane(axis)}
          />
        ))}
      </header>
      {planes.length === 0 ? (
        <EmptyList of="section planes">Add one across X, the height or Z.</EmptyList>
      ) : (
        <ul data-rows>
          {planes.map((plane) => (
            <PlaneRow key={plane.id} plane={plane} />
          ))}
        </ul>
      )}
    </>
  );
}

/**
 * A plane that is switched off stays in the list with its position and side, so switching it on
 * again brings back the same cut.
 */
function PlaneRow({ plane: { id, axis, pos, flip, on } }: { plane: SectionPlane }) {
  const label = sectionAxisLabels[axis];
  return (
    <li className="panel-row">
      <CheckBox isBare label={`Use the ${label} plane`} checked={on} onChange={(on) => changePlane(id, { on })} />
      <span>{label}</span>
      <Slider label={`Position of the ${label} plane`} value={pos} onChange={(pos) => changePlane(id, { pos })} />
      <IconButton
        icon={ArrowLeftRight}
        title="Keep the other side"
        pressed={flip}
        onClick={() => changePlane(id, { flip: !flip })}
      />
      <RemovalButton title="Remove the plane" onRemove={() => removePlane(id)} />
    </li>
  );
}

function Box({ box, viewer }: { box: SectionBox; viewer: Pick<ModelViewer, 'fractionsOf'> }) {
  const selected = projectStore.useValue((state) => state.selectedElements);
  // With nothing to go by from the viewer the box stays as it was, and is not even switched on.
  const fit = () => {
    const around = viewer.fractionsOf(selected);
    if (around) changeBox({ on: true, ...around });
  };
  return (
    <>
      <header className="panel-row">
        <CheckBox label="Section box" checked={box.on} onChange={(on) => changeBox({ on })} />
        <ToolButton
          label="Fit to selection"
          title="Put the box around the selected elements"
          onClick={selected.size > 0 ? fit : undefined}
        />
      </header>
      {box.on && (
        <ul>
          {axes.map((axis, place) => (
            <li key={axis} className="panel-row">
              <span>{sectionAxisLabels[axis]}</span>
              <Slider
                label={`${sectionAxisLabels[axis]} minimum`}
                value={box.min[place]}
                onChange={(end) => changeBox({ min: withEnd(box.min, place, end) })}
              />
              <Slider
                label={`${sectionAxisLabels[axis]} maximum`}
                value={box.max[place]}
                onChange={(end) => changeBox({ max: withEnd(box.max, place, end) })}
              />
            </li>
          ))}
        </ul>
      )}
    </>
  );
}

/**
 * The first change of a project without a box starts from the whole one, so ticking "Section box"
 * stores that with `on: true`. The merge goes one level deep: `min` and `max` have to be given
 * with all three of their numbers.
 */
function changeBox(change: Partial<SectionBox>): void {
  const { view3d, setView3d } = projectStore.getState();
  setView3d({ box: { ...(view3d.box ?? wholeSectionBox), ...change } });
}

/**
 * The list is taken from the store and not from what was last drawn, so two changes between two
 * drawings both count.
 */
function changePlanes(change: (planes: SectionPlane[]) => SectionPlane[]): void {
  const { view3d, setView3d } = projectStore.getState();
  setView3d({ cuts: change(view3d.cuts) });
}

/**
 * An axis may have several planes, since each press adds another one. That is why rows and changes
 * go by the id and not by the axis.
 */
function addPlane(axis: Axis): void {
  const plane = { id: makeId('cut'), axis, pos: axis === 'y' ? 0.6 : 0.5, flip: false, on: true };
  changePlanes((planes) => [...planes, plane]);
}

function changePlane(id: string, change: Partial<SectionPlane>): void {
  changePlanes((planes) => changedById(planes, id, (plane) => ({ ...plane, ...change })));
}

function removePlane(id: string): void {
  changePlanes((planes) => planes.filter((plane) => plane.id !== id));
}

/**
 * Copies the ends with one of them replaced: [0, 0, 0] with place 1 and end 0.3 gives [0, 0.3, 0].
 * `with` throws for an index outside the array, so `place` has to be an index of a `Point3`. The
 * cast is needed because the copy is typed as a plain array.
 */
const withEnd = (ends: Point3, place: number, end: number) => ends.with(place, end) as Point3;
