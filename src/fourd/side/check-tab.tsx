/*
 * Draws what the project store holds about the last scheduling run, the last update and the links,
 * each in sections of its own. One link check over schedule, elements and links feeds the sections
 * on coverage, unlinked tasks, unlinked elements, double installs and broken links. Their buttons
 * act on the store: they change the selection, the open tab, the status text or the links. A
 * changed schedule, model or link list leads to a new check, so no section keeps results of its
 * own.
 */
import { useDeferredValue, useMemo } from 'react';
import { counted, nounFor, wholePercent } from '../../basics/texts';
import { isLossConfirmed } from '../../commands/questions';
import { checkLinks, type LinkCheck } from '../../core/model/linking/link-check';
import type { ModelElement } from '../../core/model/records';
import type { Activity } from '../../core/schedule/activity';
import { projectStore } from '../../state/project-store';
import { sendGanttCommand } from '../../state/window-events';
import { LastRunSection } from './last-run';
import { LastUpdateSection } from './last-update';
import { Button, CappedList, cappedCodes, Section } from './sections';

/**
 * These caps limit only what is listed. The section titles still give the full counts.
 */
const activitiesShown = 50;
const doublesShown = 30;
const installersShown = 20;

/** Tells whether the project is fit to be played: its last scheduling run, its last update, and its links. */
export function CheckTab() {
  const schedule = projectStore.useValue((state) => state.schedule);
  const report = projectStore.useValue((state) => state.scheduleReport);
  const update = projectStore.useValue((state) => state.lastUpdate);
  // This return has to stay below the store hooks, since React needs the same hooks in the same
  // order on every render.
  if (!schedule) return <p className="muted">Load a schedule to check links.</p>;
  return (
    <>
      {report && <LastRunSection schedule={schedule} report={report} />}
      {update && <LastUpdateSection update={update} />}
      <LinkSections />
    </>
  );
}

function LinkSections() {
  // The check takes the whole project, so a key press in the details is drawn first.
  const schedule = useDeferredValue(projectStore.useValue((state) => state.schedule));
  const elements = useDeferredValue(projectStore.useValue((state) => state.elements));
  const links = useDeferredValue(projectStore.useValue((state) => state.links));
  // The check runs again only when one of the three deferred values is replaced by another object.
  // A null schedule passes straight through as a null check, which draws nothing.
  const check = useMemo(() => schedule && checkLinks(schedule, elements, links), [schedule, elements, links]);
  if (!check) return null;
  const { coverage } = check;
  return (
    <>
      <Section title="Coverage">
        <p className="share">
          Work tasks linked: <b>{coverage.activities === null ? 'no tasks' : wholePercent(coverage.activities)}</b>
        </p>
        <p className="share">
          Model elements linked: <b>{coverage.elements === null ? 'no model' : wholePercent(coverage.elements)}</b>
        </p>
      </Section>
      <UnlinkedActivities activities={check.unlinkedActivities} isComplete={coverage.activities === 1} />
      <UnlinkedElements elements={check.unlinkedElements} />
      <DoubleInstalls doubles={check.duplicateInstalls} />
      <BrokenLinks check={check} />
    </>
  );
}

/**
 * The completeness flag comes from a share of exactly 1. A project without work tasks has a null
 * share, so it gets an empty list but not the sentence that praises it.
 */
function UnlinkedActivities({ activities, isComplete }: { activities: readonly Activity[]; isComplete: boolean }) {
  const goToLink = ({ id }: Activity) => {
    const { selectActivity, setSideTab } = projectStore.getState();
    // The selection comes first, because the Gantt command carries no id and refers to whatever is
    // selected when it arrives.
    selectActivity(id);
    setSideTab('selection');
    sendGanttCommand('scroll-to-selected');
  };
  return (
    <Section title={`Tasks with nothing to show (${activities.length})`}>
      {isComplete && <p className="good">Every work task has linked elements.</p>}
      <CappedList items={activities} most={activitiesShown}>
        {(activity) => (
          <>
            <button type="button" className="link" onClick={() => goToLink(activity)}>
              {activity.code}
            </button>{' '}
            {activity.name}
          </>
        )}
      </CappedList>
    </Section>
  );
}

function UnlinkedElements({ elements }: { elements: readonly ModelElement[] }) {
  const select = () => {
    const { selectElements, setStatus } = projectStore.getState();
    // The new set holds exactly the unlinked elements, whatever was selected before. They are not
    // listed by name here; the 3D view is where they can be seen.
    selectElements(new Set(elements.map(({ id }) => id)));
    setStatus(`Selected ${counted(elements.length, 'unlinked element')}.`);
  };
  return (
    <Section title={`Elements never shown in the sequence (${elements.length})`}>
      {elements.length > 0 && (
        <div className="side-buttons">
          <Button onClick={select}>Select them in 3D</Button>
        </div>
      )}
    </Section>
  );
}

function DoubleInstalls({ doubles }: { doubles: LinkCheck['duplicateInstalls'] }) {
  // This section vanishes when it has nothing to report, whereas the two on unlinked tasks and
  // elements stay with a count of 0.
  if (doubles.length === 0) return null;
  return (
    <Section title={`Installed by more than one task (${doubles.length})`}>
      <p className="side-note">Often a double count. Check whether one should be a different profile.</p>
      <CappedList items={doubles} most={doublesShown}>
        {({ element, activities }) => `${element.name}: ${cappedCodes(activities, installersShown)}`}
      </CappedList>
    </Section>
  );
}

/**
 * Shows both kinds of broken link with their own counts, and removes them together after one
 * question.
 */
function BrokenLinks({ check: { orphanActivityLinks, orphanElementLinks } }: { check: LinkCheck }) {
  if (orphanActivityLinks.length + orphanElementLinks.length === 0) return null;
  const remove = async () => {
    const { links, setLinks, setStatus } = projectStore.getState();
    // The set counts a link once even if it stands in both lists: 3 and 2 links with one in common
    // make 4 to remove. It holds the link objects themselves, so the filter below works by
    // identity and relies on the check handing back the same objects that the store holds.
    const broken = new Set([...orphanActivityLinks, ...orphanElementLinks]);
    // Each hint is added only if links of its kind are present, so the question says what leaving
    // them in place could still bring back. Blank lines separate the parts.
    const question = [
      `Remove ${counted(broken.size, 'broken link')}? This cannot be undone.`,
      ...(orphanActivityLinks.length > 0 ? ['Links to deleted tasks work again when the deletion is undone.'] : []),
      ...(orphanElementLinks.length > 0 ? ['Links to elements of another model work again once that is loaded.'] : []),
    ];
    if (!(await isLossConfirmed(question.join('\n\n')))) return;
    setLinks(links.filter((link) => !broken.has(link)));
    setStatus(`Removed ${counted(broken.size, 'broken link')}.`);
  };
  return (
    <Section title="Broken links">
      <p>
        {orphanActivityLinks.length} to {nounFor(orphanActivityLinks.length, 'a missing task', 'missing tasks')} ·{' '}
        {orphanElementLinks.length} to {nounFor(orphanElementLinks.length, 'an element', 'elements')} not in the loaded
        model
      </p>
      <div className="side-buttons">
        <Button onClick={remove}>Remove broken links</Button>
      </div>
    </Section>
  );
}
