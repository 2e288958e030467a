/*
 * Fills the place of a model that the view cannot show, and hints below the view while nothing
 * links the model to the schedule. The notice appears on a viewer failure or an empty element
 * list, while the hint needs a schedule and at least one element, so without a failure the two are
 * never up together. Both turn to the same prompt for a model file once the project holds links.
 * The buttons run commands or set state in the project store, and the components read their
 * conditions from there again.
 */
import { rememberedLast } from '../../basics/remembered';
import { runCommand } from '../../commands/command';
import { importModel } from '../../commands/files/import-model';
import { sampleCommand } from '../../commands/files/samples';
import type { ElementLink, ModelElement } from '../../core/model/records';
import { byId } from '../../core/schedule/lookups';
import { CommandButton } from '../../panes/command-button';
import { projectStore } from '../../state/project-store';
import { classNames } from '../../ui/class-names';
import { ToolButton } from '../../ui/controls/tool-button';
import { viewerStore } from './viewer-store';

/** Stands in the view while that has no model to show. */
export function ViewNotice() {
  const failure = viewerStore.useValue((state) => state.failure);
  const isOpen = projectStore.useValue((state) => state.schedule !== null);
  const hasModel = projectStore.useValue((state) => state.elements.length > 0);
  const hasLinks = projectStore.useValue((state) => state.links.length > 0);
  // A failure outranks the offers: it is shown whether or not the project has elements, and no
  // sample or import button stands beside it.
  if (failure) return <p className="view-empty">{failure}</p>;
  return hasModel ? null : <NoModel isOpen={isOpen} hasLinks={hasLinks} />;
}

/** Tells below the view, where it covers nothing of the model, how that is joined to the schedule. */
export function LinkHint() {
  // One link that meets an element is enough to end the hint. An empty link list meets none, so it
  // counts as unlinked too.
  const isWanted = projectStore.useValue(
    ({ schedule, elements, links }) => schedule !== null && elements.length > 0 && !hasLinkedElement(links, elements),
  );
  const hasLinks = projectStore.useValue((state) => state.links.length > 0);
  if (!isWanted) return null;
  return <div className="link-hint">{hasLinks ? <MissingModel /> : <NothingLinked />}</div>;
}

/** Whoever has a project of their own is offered their own model first: a sample would take the project's place. */
function NoModel({ isOpen, hasLinks }: { isOpen: boolean; hasLinks: boolean }) {
  // Just one button is the primary one: the planner's own model in an open project, the sample
  // otherwise. The same condition decides below whether `own` comes before the samples or after
  // them.
  const look = isOpen ? 'primary' : 'framed';
  const own = (
    <div className="own-model">
      {hasLinks ? (
        <MissingModel look={look} />
      ) : (
        <>
          {isOpen && <p>No model loaded.</p>}
          <CommandButton command={importModel} title="IFC, glTF / GLB, OBJ, STL or FBX" look={look}>
            Use your own model…
          </CommandButton>
        </>
      )}
    </div>
  );
  return (
    <div className="view-empty">
      {isOpen && own}
      <p>{isOpen ? 'Or try a sample project:' : 'No model loaded. Try a sample project:'}</p>
      <button
        type="button"
        className={classNames('tb', isOpen ? 'framed' : 'primary')}
        onClick={() => void runCommand(sampleCommand('gis'))}
      >
        220 kV GIS substation (UAE)
      </button>
      <button type="button" className="link" onClick={() => void runCommand(sampleCommand('rc'))}>
        or a small RC building
      </button>
      {!isOpen && own}
    </div>
  );
}

/** A project file keeps the links to a model, but not the model. */
function MissingModel({ look = 'framed' }: { look?: 'framed' | 'primary' }) {
  const name = projectStore.useValue((state) => state.modelFileName);
  return (
    <>
      <p>
        The links of this project belong to <b>{name ?? 'another model'}</b>.
      </p>
      <CommandButton command={importModel} title="IFC, glTF / GLB, OBJ, STL or FBX" look={look}>
        Choose the file…
      </CommandButton>
    </>
  );
}

function NothingLinked() {
  const { setSideTab, setSim } = projectStore.getState();
  const byHand = () => {
    // Ghosts cannot be clicked.
    setSim({ unlinked: 'show' });
    setSideTab('selection');
  };
  return (
    <>
      <p>No element is linked to the schedule yet.</p>
      <div className="inline">
        <ToolButton label="Link by a rule" onClick={() => setSideTab('rules')} />
        <ToolButton label="Link by hand" onClick={byHand} />
      </div>
    </>
  );
}

/**
 * Links may name elements that the model lacks, so having links is not enough. The result is kept
 * for the last two arrays, since the selector that asks also hears of changes to other state.
 */
const hasLinkedElement = rememberedLast((links: ElementLink[], elements: ModelElement[]) =>
  links.some(({ elementId }) => byId(elements).has(elementId)),
);
