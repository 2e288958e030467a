/*
 * Finds elements by the value of a property, links the selected ones to an activity, and shows the
 * links and properties of what is selected. The selection, the links and the model are read from
 * the project store, and clicks change them through store actions or link commands, so that the
 * sections show the outcome without telling each other. The links of the selection are worked out
 * once at the top and serve both the link buttons and the list. Only the property, its value and
 * the profile to link with are held by the sections themselves.
 */
import { useMemo, useState } from 'react';
import { counted } from '../../basics/texts';
import {
  activityToLink,
  linkSelectedElements,
  storedLinkProfile,
  storeLinkProfile,
  unlinkFromActivity,
  unlinkFromAll,
} from '../../commands/element-links/link-elements';
import { elementsLinkedTo, linkedElementIds } from '../../core/model/linking/element-links';
import {
  builtInProperties,
  elementPropertyValue,
  elementsWhere,
  propertyValues,
} from '../../core/model/linking/element-properties';
import type { ElementLink, ModelElement } from '../../core/model/records';
import { notedName } from '../../core/schedule/counted';
import { byId } from '../../core/schedule/lookups';
import { ActivityCode } from '../../panes/activity-code';
import { projectStore } from '../../state/project-store';
import { type Choice, Select } from '../../ui/controls/choices';
import { Field } from '../../ui/controls/fields';
import { asChoices, ProfileChooser, PropertyChooser, useChosenProfile, useChosenProperty } from './choosers';
import { Button, CappedList, PropertyName, Section } from './sections';

/**
 * Limits the lines, not the links: with 53 links the list has 50 lines and a last one for the
 * other 3, while the heading still says 53.
 */
const linksShown = 50;
/**
 * Shown while nothing is chosen. Its first part has to equal the fallback of `value` in
 * SelectByProperty, by which the Select button is disabled.
 */
const noValue: Choice<string> = ['', '— value —'];

/** Selects elements, links them to the selected activity by hand, and tells what is selected. */
export function SelectionTab() {
  const elements = projectStore.useValue((state) => state.elements);
  const selected = projectStore.useValue((state) => state.selectedElements);
  const links = projectStore.useValue((state) => state.links);
  // Goes by link, not by element: an element linked to two activities gives two entries, so the
  // count in the heading can exceed the number of selected elements. It is worked out anew only
  // when the links or the selection are replaced by other objects.
  const ownLinks = useMemo(() => links.filter(({ elementId }) => selected.has(elementId)), [links, selected]);
  // Properties are shown for exactly one element. An id that is not among the elements gives
  // undefined, and the section is then left out, as it is for none or several.
  const single = selected.size === 1 ? byId(elements).get([...selected][0]) : undefined;
  return (
    <>
      <SelectByProperty elements={elements} hasSelection={selected.size > 0} />
      <LinkToActivity count={selected.size} links={ownLinks} />
      {ownLinks.length > 0 && (
        <Section title={`Links on selection (${ownLinks.length})`}>
          <CappedList items={ownLinks} most={linksShown}>
            {(link) => <LinkLine link={link} />}
          </CappedList>
        </Section>
      )}
      {single && <Properties element={single} />}
    </>
  );
}

/**
 * Offers the values that occur in the model for the chosen property, and selects the elements that
 * have the chosen one.
 */
function SelectByProperty({ elements, hasSelection }: { elements: readonly ModelElement[]; hasSelection: boolean }) {
  const { selectElements, setStatus } = projectStore.getState();
  const [property, setProperty] = useChosenProperty('IfcType');
  // The value is kept together with the property it was chosen for, so that a change of property
  // voids it without a second state to reset.
  const [chosen, setChosen] = useState({ property, value: '' });
  // Going through the elements of a large model takes time, so the values are gathered again only
  // for other elements or another property. `isCut` tells that the list is not complete, which the
  // note below the fields passes on.
  const { values, isCut } = useMemo(() => propertyValues(elements, property), [elements, property]);
  const options = useMemo(() => [noValue, ...asChoices(values)], [values]);
  // A choice counts only for its own property and while the model still has the value. After
  // choosing IfcWall under IfcType, a switch to another property gives no value here. Switching
  // back brings IfcWall up again, as `chosen` was not touched, unless another value was picked in
  // between.
  const value = chosen.property === property && values.includes(chosen.value) ? chosen.value : '';
  const select = () => {
    // The ids come as a set, which takes the place of the former selection rather than adding to
    // it. An empty set clears it, as the second button does.
    const ids = elementsWhere(elements, property, value);
    selectElements(ids);
    setStatus(`Selected ${counted(ids.size, 'element')} where ${property} = ${value}.`);
  };
  return (
    <Section title="Select by property">
      <div className="form-lines">
        <PropertyChooser label="Property" value={property} onChange={setProperty} />
        <Field label="Value">
          <Select value={value} options={options} onChange={(value) => setChosen({ property, value })} />
        </Field>
      </div>
      {isCut && <p className="side-note">Only the first {values.length} values in the model are listed.</p>}
      <div className="side-buttons">
        <Button disabled={value === ''} onClick={select}>
          Select
        </Button>
        <Button disabled={!hasSelection} onClick={() => selectElements(new Set())}>
          Clear selection
        </Button>
      </div>
      <p className="side-note">
        Click in the 3D view to select. Shift/Ctrl-click adds to the selection. Alt-click a task to select its linked
        elements; double-click jumps the timeline to its start.
      </p>
      <OutOfReachNote elements={elements} />
    </Section>
  );
}

/** Clicks pass through ghosts, so in a new model nothing answers them. This says why, and offers the way out. */
function OutOfReachNote({ elements }: { elements: readonly ModelElement[] }) {
  const unlinked = projectStore.useValue((state) => state.sim.unlinked);
  const linked = projectStore.useValue((state) => linkedElementIds(state.links));
  // The search stops at the first element without a link, as the note needs no count.
  const hasUnlinked = useMemo(() => elements.some(({ id }) => !linked.has(id)), [elements, linked]);
  // This return has to stay below the hooks, which React expects in the same order at each render.
  // Without elements there is nothing unlinked either, so an empty model shows no note.
  if (unlinked === 'show' || !hasUnlinked) return null;
  return (
    <p className="side-notice">
      Unlinked elements are {unlinked === 'hide' ? 'hidden' : 'ghosted'} and cannot be clicked.{' '}
      <button type="button" className="link" onClick={() => projectStore.getState().setSim({ unlinked: 'show' })}>
        Show them
      </button>
    </p>
  );
}

interface LinkToActivityProps {
  /** Of the selected elements. */
  count: number;
  /**
   * Those of the selected elements to whatever activity, so they tell which of the two unlink
   * buttons have something to do.
   */
  links: readonly ElementLink[];
}

/**
 * Shows both ends of the link to be made, and enables each button only when what it works on is
 * there: Link needs an activity and a selection, Select linked an activity alone.
 */
function LinkToActivity({ count, links }: LinkToActivityProps) {
  const activity = projectStore.useValue(activityToLink);
  const activityId = activity?.id;
  // Without an activity the id is undefined, which equals that of no link, so unlinking from the
  // task stays disabled then.
  const isLinkedToIt = useMemo(() => links.some((link) => link.activityId === activityId), [links, activityId]);
  const [profile, setProfile] = useChosenProfile(storedLinkProfile);
  // The state changes what is shown and used now; the stored id is for the hook above, which is
  // given the reader of it.
  const chooseProfile = (id: string) => {
    setProfile(id);
    storeLinkProfile(id);
  };
  const selectLinked = () => {
    // The links are read from the store on purpose. The prop of the same name holds just those of
    // the selected elements, and would never lead to an element that is not selected yet.
    const { links, selectElements } = projectStore.getState();
    if (activity) selectElements(elementsLinkedTo(links, activity.id));
  };
  // Both texts are undefined without an activity, in which case the paragraph gets no tooltip and
  // asks for a task instead.
  const activityText = activity && `${activity.code} – ${activity.name}`;
  const activityTitle = activity && `${activity.code} – ${notedName(activity)}`;
  return (
    <Section title="Link selection to task">
      <div className="side-card">
        <p>
          <b>{counted(count, 'element')}</b> selected
        </p>
        <p className="clamped" title={activityTitle}>
          Task:{' '}
          {activity ? (
            <b>{activity.inactive ? <s>{activityText}</s> : activityText}</b>
          ) : (
            <span className="muted">pick one in the Gantt</span>
          )}
        </p>
      </div>
      <div className="form-lines">
        <ProfileChooser value={profile.id} onChange={chooseProfile} />
      </div>
      <div className="side-buttons">
        <Button isMain disabled={!activity || count === 0} onClick={() => linkSelectedElements(profile.id)}>
          Link
        </Button>
        <Button title="Select the elements already linked to this task" disabled={!activity} onClick={selectLinked}>
          Select linked
        </Button>
      </div>
      <div className="side-buttons">
        <Button disabled={!isLinkedToIt} onClick={unlinkFromActivity}>
          Unlink from task
        </Button>
        <Button disabled={links.length === 0} onClick={unlinkFromAll}>
          Unlink all
        </Button>
      </div>
    </Section>
  );
}

/** A link in words. An end that is missing goes by its id. */
function LinkLine({ link: { elementId, activityId, profileId } }: { link: ElementLink }) {
  // Selects the name instead of the element, as the name is all the line needs; the same goes for
  // the profile below.
  const element = projectStore.useValue(({ elements }) => byId(elements).get(elementId)?.name);
  const profile = projectStore.useValue(({ profiles }) => byId(profiles).get(profileId)?.name);
  return (
    <>
      {element ?? elementId} →{' '}
      <b>
        <ActivityCode id={activityId} missing={activityId} />
      </b>{' '}
      <span className="muted">({profile ?? profileId})</span>
    </>
  );
}

function Properties({ element }: { element: ModelElement }) {
  // Pairs of key and value: the built-in properties come first in their fixed order, then the
  // element's own. A key can occur in both, so a row cannot be told by its key.
  const rows = [
    ...builtInProperties.map((key) => [key, elementPropertyValue(element, key)] as const),
    ...Object.entries(element.properties),
  ];
  return (
    <Section title="Properties">
      <table className="side-table properties">
        <tbody>
          {rows.map(([key, value], place) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: an element may have a property "Name" beside its name
            <tr key={place}>
              <th scope="row">
                <PropertyName name={key} />
              </th>
              <td>{value && withoutRoundingNoise(value)}</td>
            </tr>
          ))}
        </tbody>
      </table>
    </Section>
  );
}

/** Modelling programs write 1.4 as 1.399999999999999. */
function withoutRoundingNoise(text: string): string {
  // Only a plain decimal number with ten or more decimals is touched. 1.399999999999999 has 15:
  // twelve significant digits make it 1.40000000000, and the outer Number drops the zeros, which
  // leaves 1.4. Texts such as 2.50 or 1e-7 do not match and stay as they are.
  return /^-?\d+\.\d{10,}$/.test(text) ? String(Number(Number(text).toPrecision(12))) : text;
}
