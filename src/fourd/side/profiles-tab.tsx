/*
 * Picks one appearance profile and edits it in place, with each edit written to the project store
 * at once instead of on a save. The bar of buttons chooses the profile, and the form below shows
 * its name, its three phases, its fade and its growth. Edits travel up from the phase editors as
 * whole phases, are merged into the chosen profile and replace it in the list. Deleting is barred
 * while a link or a rule refers to the profile.
 */
import { randomUuid } from '../../basics/ids';
import { changedAt } from '../../basics/lists';
import { wholePercent } from '../../basics/texts';
import { isLossConfirmed } from '../../commands/questions';
import { usedProfileIds } from '../../core/model/linking/element-links';
import { copyProfile } from '../../core/model/profiles';
import type { AppearanceProfile, GrowthDirection, PhaseAppearance } from '../../core/model/records';
import { type ProjectStoreState, projectStore } from '../../state/project-store';
import { classNames } from '../../ui/class-names';
import { CheckBox, type Choice, Select } from '../../ui/controls/choices';
import { Field, TextInput } from '../../ui/controls/fields';
import { Slider } from '../../ui/controls/slider';
import { Swatch } from '../../ui/controls/swatch';
import { profileColor, useChosenProfile } from './choosers';
import { Button, Section } from './sections';

const growthChoices: readonly Choice<GrowthDirection>[] = [
  ['none', 'None (whole element)'],
  ['bottom-up', 'Bottom up'],
  ['top-down', 'Top down'],
  ['west-east', 'West → east'],
  ['east-west', 'East → west'],
  ['south-north', 'South → north'],
  ['north-south', 'North → south'],
];

/** Edits how linked elements look before, during and after their activity. */
export function ProfilesTab() {
  const profiles = projectStore.useValue((state) => state.profiles);
  const [chosen, choose] = useChosenProfile();
  // The reason does double duty: it is the tooltip of the Delete button, and its presence disables
  // that button.
  const reasonToKeep = projectStore.useValue((state) => whyInUse(chosen.id, state));
  const { setProfiles } = projectStore.getState();
  // Only the given fields change. The position is found by identity, so the chosen profile has to
  // be an entry of this same list, not a copy of it.
  const change = (fields: Partial<AppearanceProfile>) =>
    setProfiles(changedAt(profiles, profiles.indexOf(chosen), fields));
  // The copy goes to the end of the list under a fresh id and becomes the chosen one, so further
  // edits leave the source alone. An id that the list lacks would fall back to the first profile,
  // which is why the copy has to be stored as well as chosen.
  const duplicate = () => {
    const copy = copyProfile(chosen, randomUuid(), `${chosen.name} copy`);
    setProfiles([...profiles, copy]);
    choose(copy.id);
  };
  const remove = async () => {
    if (!(await isLossConfirmed(`Delete the profile "${chosen.name}"?`))) return;
    // The list is read again after the question, because it may have changed while the answer was
    // awaited. The deleted id then matches nothing, and the choice falls back to the first
    // profile. The button is disabled when fewer than two are left, so that a first one remains.
    setProfiles(projectStore.getState().profiles.filter((profile) => profile !== chosen));
  };
  return (
    <>
      <Section title="Appearance profiles">
        <div className="profile-bar">
          {profiles.map((profile) => (
            <button
              key={profile.id}
              type="button"
              className={classNames('tb framed', profile === chosen && 'active')}
              aria-pressed={profile === chosen}
              title={profile.name.trim() || 'Profile without a name'}
              onClick={() => choose(profile.id)}
            >
              <Swatch color={profileColor(profile)} /> <span>{profile.name}</span>
            </button>
          ))}
        </div>
        <div className="side-buttons">
          <Button onClick={duplicate}>Duplicate</Button>
          <Button title={reasonToKeep} disabled={profiles.length < 2 || reasonToKeep !== undefined} onClick={remove}>
            Delete
          </Button>
        </div>
      </Section>
      <section key={chosen.id}>
        <div className="form-lines wide">
          <Field label="Name">
            <TextInput value={chosen.name} onChange={(name) => change({ name })} />
          </Field>
        </div>
        <PhaseEditor label="Before task" value={chosen.before} onChange={(before) => change({ before })} />
        <PhaseEditor label="During task" value={chosen.active} onChange={(active) => change({ active })} />
        <PhaseEditor label="After task" value={chosen.after} onChange={(after) => change({ after })} />
        <CheckBox
          label="Fade in with task progress"
          checked={chosen.progressiveFade}
          onChange={(progressiveFade) => change({ progressiveFade })}
        />
        <Field label="Growth during task">
          <Select value={chosen.growth ?? 'none'} options={growthChoices} onChange={(growth) => change({ growth })} />
        </Field>
      </section>
    </>
  );
}

/** A rule counts as a use: its links would otherwise be drawn with the first profile, whatever that shows. */
function whyInUse(id: string, { links, rules }: ProjectStoreState): string | undefined {
  // Links are looked at before rules, so a profile that both use gives the reason about links.
  // Undefined means that nothing refers to it.
  if (usedProfileIds(links).has(id)) return 'Profile is used by links';
  return rules.some(({ profileId }) => profileId === id) ? 'Profile is used by a saved rule' : undefined;
}

/**
 * The editor keeps no state: it gets a phase and hands back a complete new one.
 */
interface PhaseEditorProps {
  label: string;
  value: PhaseAppearance;
  onChange: (value: PhaseAppearance) => void;
}

function PhaseEditor({ label, value, onChange }: PhaseEditorProps) {
  // The other fields of the phase are carried over, because the caller replaces the phase as a
  // whole. Passing on the changed field alone would lose visibility, colour or transparency.
  const change = (fields: Partial<PhaseAppearance>) => onChange({ ...value, ...fields });
  // A null colour means that the elements keep the colour of the model, and the colour field is
  // then hidden. Clearing that check box needs some real colour to start from, so it sets a mid
  // grey. Ticking it again discards the picked colour.
  return (
    <fieldset className="side-card phase" aria-label={label}>
      <b>{label}</b>
      <div className="inline">
        <CheckBox label="Visible" checked={value.visible} onChange={(visible) => change({ visible })} />
        <CheckBox
          label="Model colour"
          checked={value.color === null}
          onChange={(isOwn) => change({ color: isOwn ? null : '#888888' })}
        />
        {value.color !== null && (
          <TextInput type="color" title="Colour" value={value.color} onChange={(color) => change({ color })} />
        )}
      </div>
      <Field label={`Transparency ${wholePercent(value.transparency)}`}>
        <Slider value={value.transparency} step={0.05} onChange={(transparency) => change({ transparency })} />
      </Field>
    </fieldset>
  );
}
