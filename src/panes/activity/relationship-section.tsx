/*
 * Lists the links of one activity on one side and lets them be edited, removed and added.
 * RelationshipSection filters the schedule's links down to that side and gives the table a first
 * portion of them, while AddLinkRow turns a typed ID into a new link. Both put the two ends in
 * order with inOrder before asking for the hours in a day of lag, so lags are shown and stored by
 * the same measure. Changes go to the project store, and the status line reports additions,
 * removals and refusals.
 */
import { useMemo, useState } from 'react';
import { groupedBy } from '../../basics/grouping';
import { makeId } from '../../basics/ids';
import { counted, withCapital } from '../../basics/texts';
import { lagDayHours } from '../../core/merged-projects/lag-calendar';
import { activityProjectCode, projectNote } from '../../core/merged-projects/members';
import {
  type Activity,
  type Relationship,
  type RelationshipType,
  relationshipTypes,
} from '../../core/schedule/activity';
import { dayHours, findActivity, hoursAsDays } from '../../core/schedule/lookups';
import { activityMember } from '../../core/schedule/own-project';
import type { Schedule } from '../../core/schedule/schedule';
import { projectStore } from '../../state/project-store';
import { useTerms, useWords, words } from '../../state/terms';
import { AddRow } from '../../ui/controls/add-row';
import { plainChoices } from '../../ui/controls/choice-lists';
import { type Choice, Select } from '../../ui/controls/choices';
import { EmptyList } from '../../ui/controls/empty-list';
import { NumberInput } from '../../ui/controls/fields';
import { RemovalButton } from '../../ui/controls/removal-button';
import { SuggestingInput } from '../../ui/controls/suggesting-input';
import { keepingFocus } from '../../ui/focus';
import { ActivityCode } from '../activity-code';
import type { SectionProps } from './section';

/** Which end of the links the other activities stand at. */
type Side = 'predecessors' | 'successors';

interface RelationshipProps extends SectionProps {
  side: Side;
}

const typeChoices = plainChoices(relationshipTypes);

/** A start milestone may have thousands of successors, and drawing all their fields would hold up the page. */
const linksAtOnce = 50;

/** The links of an activity on one side, with a row that adds another. */
export function RelationshipSection({ side, schedule, activity }: RelationshipProps) {
  const isBefore = side === 'predecessors';
  const { relationships, activities } = schedule;
  // The end compared is the opposite of the side shown: an activity is the successor in the links
  // to its predecessors. The memo spares another pass over all links when only the number of drawn
  // rows changes.
  const links = useMemo(
    () => relationships.filter((link) => (isBefore ? link.successorId : link.predecessorId) === activity.id),
    [relationships, isBefore, activity.id],
  );
  // Doubles with each press of the button, from 50 to 100 to 200, so 3,000 links are all drawn
  // after six presses, where steps of 50 would take 59.
  const [drawn, setDrawn] = useState(linksAtOnce);
  // Undefined when the schedule has no activity with the id in the link; the table still draws a
  // row for it, so that the link can be removed.
  const farEnd = (link: Relationship) => findActivity(activities, isBefore ? link.predecessorId : link.successorId);
  return (
    <section>
      <div className="details-links-head">
        <h3>
          {isBefore ? 'Predecessors' : 'Successors'} ({links.length})
        </h3>
        {/* The fields below have these names themselves. */}
        <span aria-hidden>Type</span>
        <span aria-hidden>Lag (days)</span>
      </div>
      {links.length > 0 ? (
        <RelationshipTable
          side={side}
          schedule={schedule}
          activity={activity}
          links={links.slice(0, drawn)}
          farEnd={farEnd}
        />
      ) : (
        <EmptyList of={side}>Type the ID of one.</EmptyList>
      )}
      {links.length > drawn && (
        <button type="button" className="link" onClick={() => keepingFocus(() => setDrawn(drawn * 2))}>
          Show more ({counted(links.length - drawn, 'further link')})
        </button>
      )}
      <AddLinkRow side={side} schedule={schedule} activity={activity} />
    </section>
  );
}

interface TableProps extends RelationshipProps {
  links: readonly Relationship[];
  farEnd: (link: Relationship) => Activity | undefined;
}

function RelationshipTable({ links, farEnd, side, schedule, activity }: TableProps) {
  const words = useWords();
  const { selectActivity, updateRelationship, deleteRelationship, setStatus } = projectStore.getState();
  return (
    <table className="details-links">
      <tbody>
        {links.map((link) => {
          const far = farEnd(link);
          // When the far activity is missing, this one stands in for both ends, so that the hours
          // in a day can still be worked out.
          const [from, to] = inOrder(side, far ?? activity, activity);
          // Lags are stored in hours but shown and typed in days, and this figure converts both
          // ways. With 8 hours, a stored 12 shows as 1.5, and typing 2 stores 16. The float in the
          // same row is converted by the day of the predecessor instead, so the two may differ.
          const lagDay = lagDayHours(schedule, link, from, to);
          const note = far ? projectNote(schedule, far, activity) : '';
          // Worked out while the link still exists, because the status message after the removal
          // uses it again.
          const farCode = far ? far.code + note : `a missing ${words.activity}`;
          return (
            <tr key={link.id}>
              <td title={far?.name}>
                <button
                  type="button"
                  className="link"
                  onClick={({ currentTarget }) => {
                    // The focus moves to the surrounding details before the selection changes: the
                    // pressed button may disappear with the old list, and the keyboard focus would
                    // be lost with it.
                    currentTarget.closest<HTMLElement>('.details')?.focus();
                    if (far) selectActivity(far.id);
                  }}
                >
                  {far ? <ActivityCode id={far.id} /> : '?'}
                </button>
                <span className="muted">
                  {note} {far?.name}
                </span>
              </td>
              <td title={`Driving: this link sets the successor's early date. Run ${words.schedule} (F9) to update.`}>
                <FloatText link={link} dayHours={dayHours(schedule, from)} />
              </td>
              <td>
                <Select
                  value={link.type}
                  options={typeChoices}
                  title="Type"
                  onChange={(type) => updateRelationship(link.id, { type })}
                />
              </td>
              <td>
                <NumberInput
                  step={0.5}
                  title="Lag (days)"
                  value={hoursAsDays(link.lagHours, lagDay, 2)}
                  onChange={(days) => updateRelationship(link.id, { lagHours: days * lagDay })}
                />
              </td>
              <td>
                <RemovalButton
                  title={`Remove the link with ${farCode}`}
                  onRemove={() => {
                    deleteRelationship(link.id);
                    setStatus(`Removed the link with ${farCode}. Press F9 to reschedule.`);
                  }}
                />
              </td>
            </tr>
          );
        })}
      </tbody>
    </table>
  );
}

/**
 * Gives the float in days with one decimal, so 4 hours at 8 hours a day read "0.5d float". A
 * driving link is marked as such and names its float only when that is above 0.
 */
function FloatText({ link: { driving, freeFloatHours }, dayHours }: { link: Relationship; dayHours: number }) {
  // The loose comparison catches both null and undefined, while a float of 0 is a real figure and
  // is still written for a link that does not drive.
  const float = freeFloatHours == null ? '' : `${hoursAsDays(freeFloatHours, dayHours, 1)}d float`;
  if (!driving) return float;
  // The activity may work on while its successor does not work.
  return (
    <>
      <b className="bad">Driving</b> {freeFloatHours! > 0 && float}
    </>
  );
}

function AddLinkRow({ side, schedule, activity }: RelationshipProps) {
  const terms = useTerms();
  const [code, setCode] = useState('');
  const [type, setType] = useState<RelationshipType>('FS');
  const [lagDays, setLagDays] = useState(0);
  const add = () => {
    // A refused link leaves the ID, type and lag as they were typed, so that they can be
    // corrected; the row is emptied only after a link was added.
    if (!addLinkByCode(side, activity, code, type, lagDays)) return;
    setCode('');
    setType('FS');
    setLagDays(0);
  };
  return (
    <AddRow className="row" action="Add" isEmpty={code === ''} canAdd={code.trim() !== ''} onAdd={add}>
      <SuggestingInput
        placeholder={terms.activityId}
        aria-label={`${terms.activityId} of a new ${side === 'predecessors' ? 'predecessor' : 'successor'}`}
        list={side === 'predecessors' ? 'activity-codes' : 'activity-codes-s'}
        suggestions={() => codesAndNames(schedule, activity)}
        value={code}
        onChange={setCode}
      />
      <Select value={type} options={typeChoices} title="Type" onChange={setType} />
      <NumberInput step={0.5} title="Lag (days)" value={lagDays} onChange={setLagDays} />
    </AddRow>
  );
}

/** The Activity IDs that can be typed beside an activity, each with what it means there. */
function* codesAndNames(schedule: Schedule, activity: Activity): Generator<Choice<string>> {
  // Grouping ignores case just as addLinkByCode does, so "a100" and "A100" count as one ID and are
  // offered once.
  for (const named of groupedBy(schedule.activities, ({ code }) => code.toLowerCase()).values()) {
    // An ID is offered only when it means a single activity here. One that stands in several other
    // projects, but not in this activity's own, would be refused by addLinkByCode as ambiguous.
    const [meant, ...others] = meantBeside(schedule, activity, named);
    if (others.length === 0) yield [meant.code, meant.name + projectNote(schedule, meant, activity)];
  }
}

/** Links an activity with the one of a typed Activity ID; when that is not possible, the status line says why. */
function addLinkByCode(side: Side, activity: Activity, code: string, type: RelationshipType, lagDays: number): boolean {
  // Reads the schedule from the store at the moment of adding. The result tells AddLinkRow whether
  // to empty itself, so each refusal must return false after setting its message.
  const { schedule, addRelationship, setStatus } = projectStore.getState();
  if (!schedule) return false;
  const wanted = code.trim().toLowerCase();
  const named = schedule.activities.filter((one) => one.code.toLowerCase() === wanted);
  // The same rule as for the suggestions, so an ID that was offered leads to the activity whose
  // name stood beside it.
  const [found, ...others] = meantBeside(schedule, activity, named);
  if (!found) {
    setStatus(`No ${words().activity} with ID ${code}.`);
    return false;
  }
  // Reached only when the activity's own project lacks the ID; guessing among the other projects
  // could link the wrong one, so their codes are listed instead.
  if (others.length > 0) {
    const projects = [found, ...others].map((one) => activityProjectCode(schedule, one));
    setStatus(`Several other projects have ${words().anActivity} with ID ${code}: ${projects.join(', ')}.`);
    return false;
  }
  // The own project is preferred, so typing the activity's own ID finds it here even when other
  // projects use that ID too.
  if (found.id === activity.id) {
    setStatus(
      `${withCapital(words().anActivity)} cannot be its own ${side === 'predecessors' ? 'predecessor' : 'successor'}.`,
    );
    return false;
  }
  const [from, to] = inOrder(side, found, activity);
  // There is no link yet to ask about, hence the empty object. At 8 hours a day, a lag of 1.5 days
  // is stored as 12 hours, and a negative one keeps its sign.
  const lagHours = lagDays * lagDayHours(schedule, {}, from, to);
  addRelationship({ id: makeId('rel'), predecessorId: from.id, successorId: to.id, type, lagHours });
  // The codes come from the ordered pair, so the arrow in the message runs from predecessor to
  // successor on either side.
  const [fromCode, toCode] = [from, to].map((one) => one.code + projectNote(schedule, one, activity));
  setStatus(`Linked ${fromCode} → ${toCode}. Press F9 to reschedule.`);
  return true;
}

/** The two ends of a link, the predecessor first. */
function inOrder(side: Side, far: Activity, activity: Activity): [from: Activity, to: Activity] {
  // With A shown and B typed, this gives B, A for predecessors and A, B for successors. Swapping
  // them would turn the new link round and could change the day that its lag is measured by.
  return side === 'predecessors' ? [far, activity] : [activity, far];
}

/**
 * Which of the activities with one ID are meant beside another activity: that of the same project, else one of each
 * project that has it.
 */
function meantBeside(schedule: Schedule, activity: Activity, named: readonly Activity[]): Activity[] {
  // Say A100 occurs twice in project P and once in Q. Beside an activity of P the result is the
  // first one of P; beside an activity of R it is two, the first of P and the one of Q. More than
  // one therefore means ambiguous to the callers, and an empty list gives an empty result.
  const byProject = groupedBy(named, (one) => activityMember(schedule, one));
  const own = byProject.get(activityMember(schedule, activity));
  return (own ? [own] : [...byProject.values()]).map(([first]) => first);
}
