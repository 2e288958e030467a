/*
 * Lets the user set three choices of the simulation settings and one overlay, and lists the
 * colours that the current colour mode can show. The radio sections are all drawn from one table
 * of choices, and a click sends just the changed field to the store. The legend reads the colour
 * mode, the profiles and the schedule from that same store, so it follows a click without further
 * wiring.
 */
import { type LegendItem, planVsActualLegend } from '../../core/model/playback/legend';
import { statusColors } from '../../core/model/playback/phases';
import type { AppearanceProfile, SimSettings } from '../../core/model/records';
import type { Schedule } from '../../core/schedule/schedule';
import { projectStore } from '../../state/project-store';
import { CheckBox, Radio } from '../../ui/controls/choices';
import { Swatch } from '../../ui/controls/swatch';
import { profileColor } from './choosers';
import { Section } from './sections';

/**
 * Names the settings that are picked from a fixed list of values. The equipment paths are on or
 * off, so they have a check box instead.
 */
type Setting = 'dateSource' | 'colorMode' | 'unlinked';

/**
 * The mapped type ties each list to its own field: a value that the field does not allow will not
 * compile. It does not demand that every allowed value is listed. The order here is the order on
 * screen.
 */
const choices: { [Field in Setting]: readonly [value: SimSettings[Field], label: string, tooltip?: string][] } = {
  dateSource: [
    ['current', 'Current schedule (actuals + forecast)'],
    ['baseline', 'Baseline (P6 target dates)'],
  ],
  colorMode: [
    ['profile', 'Appearance profile'],
    ['status', 'Task status vs baseline'],
    [
      'plan-vs-actual',
      'Planned vs actual (ahead / behind)',
      'Green: ahead of the baseline. Blue: on plan. Red: behind the baseline, also for work the baseline has already built.',
    ],
  ],
  unlinked: [
    ['show', 'Show'],
    ['ghost', 'Ghost'],
    ['hide', 'Hide'],
  ],
};

/** Chooses which dates the 3D view plays and what its colours mean. */
export function DisplayTab() {
  const { colorMode, showPaths } = projectStore.useValue((state) => state.sim);
  const profiles = projectStore.useValue((state) => state.profiles);
  const schedule = projectStore.useValue((state) => state.schedule);
  return (
    <>
      <SettingSection title="Dates to simulate" setting="dateSource" />
      <SettingSection title="Colour by" setting="colorMode" />
      <SettingSection title="Unlinked elements" setting="unlinked" inRow />
      <Section title="Overlays">
        <CheckBox
          label="Show equipment paths"
          checked={showPaths}
          onChange={(showPaths) => projectStore.getState().setSim({ showPaths })}
        />
      </Section>
      <Section title="Legend">
        <ul className="side-lines side-legend">
          {allColors(colorMode, profiles, schedule).map(({ label, color }, place) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: two profiles may have one name
            <li key={place}>
              <Swatch color={color} /> {label}
            </li>
          ))}
        </ul>
      </Section>
    </>
  );
}

/**
 * One component serves all three settings, since the setting's name picks the current value, the
 * list of choices and the field to write.
 */
function SettingSection({ title, setting, inRow }: { title: string; setting: Setting; inRow?: boolean }) {
  const current = projectStore.useValue((state) => state.sim[setting]);
  // Choosing the current value again writes nothing to the store. The value is typed as plain text
  // here, but it comes only from the table of choices above.
  const choose = (value: string) => value !== current && projectStore.getState().setSim({ [setting]: value });
  return (
    <Section title={title}>
      <div className={inRow ? 'inline' : 'stack'} role="radiogroup" aria-label={title}>
        {choices[setting].map(([value, label, tooltip]) => (
          <Radio
            key={value}
            group={setting}
            label={label}
            title={tooltip}
            checked={value === current}
            onChoose={() => choose(value)}
          />
        ))}
      </div>
    </Section>
  );
}

/** Unlike the legend of a picture, this names every colour that could appear. */
function allColors(
  mode: SimSettings['colorMode'],
  profiles: readonly AppearanceProfile[],
  schedule: Schedule | null,
): readonly LegendItem[] {
  // The schedule matters in this mode alone, and it may be null here because the tab can be open
  // before one is loaded.
  if (mode === 'plan-vs-actual') return planVsActualLegend(schedule);
  if (mode === 'status') {
    // The labels are made from the status keys themselves: a key like 'not-started' would read
    // 'not started'. Only the first hyphen is replaced.
    return Object.entries(statusColors).map(([status, color]) => ({ label: status.replace('-', ' '), color }));
  }
  // In profile mode the list has one line for each profile, with its colour during the task; the
  // looks before and after are not listed.
  return profiles.map((profile) => ({ label: `${profile.name} (during task)`, color: profileColor(profile) }));
}
