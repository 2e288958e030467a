import { useState } from 'react';
import { remembered } from '../../basics/remembered';
import { elementPropertyKeys } from '../../core/model/linking/element-properties';
import { profileOrFirst } from '../../core/model/profiles';
import type { AppearanceProfile } from '../../core/model/records';
import { projectStore } from '../../state/project-store';
import { choicesByName, plainChoices } from '../../ui/controls/choice-lists';
import { Select } from '../../ui/controls/choices';
import { Field } from '../../ui/controls/fields';

interface ChooserProps {
  value: string;
  onChange: (value: string) => void;
}

/** Chooses among the properties of the model's elements. */
export function PropertyChooser({ label, ...chooser }: ChooserProps & { label: string }) {
  const elements = projectStore.useValue((state) => state.elements);
  return (
    <Field label={label}>
      {/* The names of properties are often longer than the field. */}
      <div title={chooser.value}>
        <Select options={asChoices(elementPropertyKeys(elements))} {...chooser} />
      </div>
    </Field>
  );
}

/** Chooses among the appearance profiles. */
export function ProfileChooser(chooser: ChooserProps) {
  const profiles = projectStore.useValue((state) => state.profiles);
  return (
    <Field label="Profile">
      <Select options={choicesByName(profiles)} {...chooser} />
    </Field>
  );
}

/** A chosen property of the elements. While the model lacks it, it is the one that was chosen at first. */
export function useChosenProperty(atFirst: 'Name' | 'IfcType'): [property: string, choose: (key: string) => void] {
  const elements = projectStore.useValue((state) => state.elements);
  const [chosen, choose] = useState<string>(atFirst);
  return [elementPropertyKeys(elements).includes(chosen) ? chosen : atFirst, choose];
}

/** A chosen profile. While the project lacks it, it is the first one. */
export function useChosenProfile(
  idAtFirst?: () => string | null,
): [profile: AppearanceProfile, choose: (id: string) => void] {
  const profiles = projectStore.useValue((state) => state.profiles);
  const [chosen, choose] = useState(idAtFirst ?? null);
  return [profileOrFirst(profiles, chosen), choose];
}

/** The colour that stands for a profile in the tabs: that of its elements while their activity is under way. */
export function profileColor({ active }: AppearanceProfile): string {
  return active.color ?? '#999';
}

/** Texts as choices that are their own labels. */
export const asChoices = remembered(plainChoices<string>);
