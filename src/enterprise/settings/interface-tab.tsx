/*
 * Draws the settings for layout, font, text size, theme and density. Each control reads its
 * present value from the shared config store and writes a choice back at once through update, so
 * there is no draft and no save step. The layout is the exception: it is read with useShownLayout
 * and changed through showLayout.
 */
import { CircleCheck } from 'lucide-react';
import { formatDay } from '../../basics/dates';
import { layoutChoices, showLayout } from '../../panes/layout-switch';
import type { AppConfig } from '../../state/app-config';
import { configStore, useShownLayout } from '../../state/config-store';
import { classNames } from '../../ui/class-names';
import type { Choice } from '../../ui/controls/choices';
import { SegmentedField } from '../../ui/controls/segmented';
import { type HouseFont, houseFonts } from '../../ui/fonts';
import { LayoutCards } from './layout-cards';
import { Section } from './pieces';

/**
 * Each pair holds the value that is stored and the label that is shown, so choosing Large stores
 * 14.
 */
const textSizes: Choice<number>[] = [
  [12, 'Small'],
  [13, 'Normal'],
  [14, 'Large'],
  [15, 'Larger'],
];
const themes: Choice<AppConfig['theme']>[] = [
  ['mode', 'Match layout'],
  ['light', 'Light'],
  ['dark', 'Dark'],
];
const densities: Choice<AppConfig['density']>[] = [
  ['compact', 'Compact'],
  ['comfortable', 'Comfortable'],
];

/** Chooses the layout and the look of the application. */
export function InterfaceTab() {
  // This is the layout on show, and it decides which card is marked as chosen.
  const shown = useShownLayout();
  return (
    <>
      <Section title="Layout">
        <p className="muted">
          Same data and engine in every layout; only the arrangement, wording and default columns change. You can also
          switch from the top bar or with Ctrl+Alt+{layoutChoices.map(({ key }) => key).join('/')}.
        </p>
        <LayoutCards chosen={shown} onChoose={showLayout} />
      </Section>
      <Section title="Font">
        <div className="cards" role="radiogroup" aria-label="Font">
          {houseFonts.map((font) => (
            <FontCard key={font.id} font={font} />
          ))}
        </div>
      </Section>
      <div className="look-choices">
        <LookChoice label="Text size" field="fontSize" options={textSizes} />
        <LookChoice label="Theme" field="theme" options={themes} />
        <LookChoice label="Density" field="density" options={densities} />
      </div>
      <p className="settings-note">
        All fonts are installed with Vantrel and work offline. Vantrel Sans is Inter (SIL Open Font License) set with
        its own stylistic alternates; the others are IBM Plex Sans, Source Sans 3, Nunito Sans and JetBrains Mono, also
        under the Open Font License.{' '}
        <a className="link" href="./licences.html" target="_blank" rel="noreferrer">
          Licences of all fonts and libraries
        </a>
      </p>
    </>
  );
}

/**
 * The card is set in its own font stack and features, whichever font is in use, so it serves as a
 * sample. The radio inputs share one name, which makes them a single group for the keyboard.
 * Months count from 0 in Date.UTC, so the sample day is 24 April 2026.
 */
function FontCard({ font: { id, label, note, stack, features } }: { font: HouseFont }) {
  const isChosen = configStore.useValue(({ config }) => config.font === id);
  return (
    <label
      className={classNames('choice-card font-card', isChosen && 'active')}
      style={{ fontFamily: stack, fontFeatureSettings: features }}
    >
      <input type="radio" name="font" checked={isChosen} onChange={() => configStore.getState().update({ font: id })} />
      <span className="card-text">
        <b>
          {label}
          {isChosen && <CircleCheck size={16} aria-hidden />}
        </b>
        <small>
          ST-210 Level 1 Slab · 15d · 70.0% · <span>{formatDay(Date.UTC(2026, 3, 24))}</span>
        </small>
        <small className="muted">{note}</small>
      </span>
    </label>
  );
}

/**
 * Field ties the options to the type of the chosen setting: with "fontSize" they must hold
 * numbers, with "density" its own words.
 */
interface LookChoiceProps<Field extends keyof AppConfig> {
  label: string;
  field: Field;
  options: Choice<AppConfig[Field]>[];
}

function LookChoice<Field extends keyof AppConfig>({ label, field, options }: LookChoiceProps<Field>) {
  const value = configStore.useValue(({ config }) => config[field]);
  // The computed key changes just the one setting: choosing 14 for fontSize calls update({
  // fontSize: 14 }).
  const choose = (chosen: AppConfig[Field]) => configStore.getState().update({ [field]: chosen });
  return <SegmentedField label={label} value={value} options={options} onChange={choose} />;
}
