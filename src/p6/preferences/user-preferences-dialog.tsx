/*
 * Offers the display preferences on five tabs, each control bound directly to one entry of the
 * preferences store. The shared hook usePreference reads an entry and writes it back, so the tabs
 * hold no state or draft of their own. The lists of choices at the top pair the value that is
 * stored with the label that is shown.
 */
import { type DisplayPrefs, formatMoney } from '../../core/fields/display';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import type { P6WindowId } from '../../state/p6-ui-store';
import { prefsStore } from '../../state/prefs-store';
import { CheckBox, type Choice, FieldGroup, RadioGroup, Select } from '../../ui/controls/choices';
import { Field } from '../../ui/controls/fields';
import { DetailTabs } from '../../ui/controls/tabs';

/**
 * Typed by P6WindowId, so a window id that does not exist fails to compile. The default has a
 * value of its own beside those ids.
 */
const startupWindows: readonly Choice<P6WindowId | ''>[] = [
  ['', 'Activities (default)'],
  ['projects', 'Projects'],
  ['wbs', 'WBS'],
  ['resources', 'Resources'],
  ['assignments', 'Resource Assignments'],
  ['issues', 'Issues'],
];

const looks: readonly Choice<DisplayPrefs['p6Look']>[] = [
  ['classic', 'P6 Professional (classic Windows look, P6 band colours)'],
  ['modern', 'Vantrel (modern, softer colours)'],
];

const durationUnits: readonly Choice<DisplayPrefs['durationUnit']>[] = [
  ['d', 'Day'],
  ['h', 'Hour'],
];

/**
 * Each label is the same day, 5 March 2026, written in the format beside it. This tells the two
 * slashed forms apart: 05/03/2026 has the day first, 03/05/2026 the month.
 */
const dateFormats: readonly Choice<string>[] = [
  ['dd-Mmm-yy', '05-Mar-26'],
  ['dd-Mmm-yyyy', '05-Mar-2026'],
  ['dd/mm/yyyy', '05/03/2026'],
  ['mm/dd/yyyy', '03/05/2026'],
  ['yyyy-mm-dd', '2026-03-05'],
];

const symbols = ['', 'AED', 'SAR', 'QAR', 'OMR', 'KWD', 'BHD', 'USD', '$', 'EUR', '€', 'GBP', '£', 'INR', '₹', 'PKR'];
/**
 * Symbol and label are the same, as in AED and AED, except that the choice without a symbol is
 * labelled (none) so that it can be seen in the list.
 */
const currencies = symbols.map((symbol): Choice<string> => [symbol, symbol || '(none)']);
/**
 * The value stays a number and only the label is text: 2 is stored, "2" is shown. Durations and
 * money both use this list, each for a preference of its own.
 */
const decimalPlaces = [0, 1, 2].map((count): Choice<number> => [count, `${count}`]);

/** How this browser shows the workspace, dates, durations and money. Every change takes effect at once. */
export function UserPreferencesDialog() {
  return (
    <P6DialogFrame title="User Preferences" width={640} help="user-preferences">
      <DetailTabs
        tabs={[
          ['Application', <ApplicationTab key="application" />],
          ['Assistance', <AssistanceTab key="assistance" />],
          ['Time Units', <TimeUnitsTab key="units" />],
          ['Dates', <DatesTab key="dates" />],
          ['Currency', <CurrencyTab key="currency" />],
        ]}
      />
    </P6DialogFrame>
  );
}

/** A preference as a control takes it. */
function usePreference<Name extends keyof DisplayPrefs>(name: Name) {
  // Picks out one entry, so that a control depends on its own preference and not on the whole
  // store.
  const value = prefsStore.useValue((prefs: DisplayPrefs) => prefs[name]);
  // The names value and onChange are those that Select and RadioGroup take, so the result can be
  // spread into them. Only the one entry is passed to the store. The type ties the new value to
  // the name: a number cannot be set for a date format.
  return { value, onChange: (value: DisplayPrefs[Name]) => prefsStore.getState().set({ [name]: value }) };
}

function ApplicationTab() {
  // These calls are hooks although they stand inside the markup, so they must run in the same
  // order at each drawing and cannot be put under a condition.
  return (
    <>
      <div className="stack">
        <Field label="Startup Window">
          <Select options={startupWindows} {...usePreference('startupWindow')} />
        </Field>
        <p className="muted">The window shown when Vantrel opens in the P6 layout.</p>
      </div>
      <Field label="Look">
        <Select options={looks} {...usePreference('p6Look')} />
      </Field>
    </>
  );
}

function AssistanceTab() {
  // A checkbox takes checked instead of value, so the preference is kept in a constant and handed
  // over in parts rather than spread.
  const forResources = usePreference('useResourceWizard');
  const forActivities = usePreference('useActivityWizard');
  return (
    <>
      <FieldGroup label="Wizards">
        <CheckBox label="Use New Resource Wizard" checked={forResources.value} onChange={forResources.onChange} />
        <CheckBox label="Use New Activity Wizard" checked={forActivities.value} onChange={forActivities.onChange} />
      </FieldGroup>
      <p className="muted">
        With a wizard on, Add steps through ID and name, WBS, type, duration, logic and resources (or type, prices,
        calendar, roles and codes for a resource).
      </p>
    </>
  );
}

function TimeUnitsTab() {
  // The unit and its decimal places are two separate preferences: changing from days to hours
  // leaves the number of decimals as it was.
  return (
    <>
      <FieldGroup label="Units Format">
        <div className="halves">
          <Field label="Show durations, float and lags in">
            <Select options={durationUnits} {...usePreference('durationUnit')} />
          </Field>
          <Field label="Decimal places">
            <Select options={decimalPlaces} {...usePreference('decimals')} />
          </Field>
        </div>
      </FieldGroup>
      <p className="muted">
        Typed values use the same units: with hours selected, 16 in Original Duration means 16 hours. Applies to the
        activity table and Global Change; filters keep the unit that they were made in.
      </p>
    </>
  );
}

function DatesTab() {
  // Showing the time is independent of the date format, so it can be combined with each of the
  // five.
  const showTime = usePreference('showTime');
  return (
    <>
      <RadioGroup label="Date Format" options={dateFormats} {...usePreference('dateFormat')} />
      <CheckBox label="Show time (24-hour, 08:00)" checked={showTime.value} onChange={showTime.onChange} />
    </>
  );
}

function CurrencyTab() {
  // The sample follows the two choices because this tab reads both preferences and is drawn again
  // when one changes. Its amount has three decimals, more than can be chosen, so rounding shows at
  // every setting.
  return (
    <>
      <div className="halves">
        <Field label="View currency symbol">
          <Select options={currencies} {...usePreference('currency')} />
        </Field>
        <Field label="Decimal places">
          <Select options={decimalPlaces} {...usePreference('currencyDecimals')} />
        </Field>
      </div>
      <p>
        Sample: <b>{formatMoney(1234567.891)}</b>
      </p>
    </>
  );
}
