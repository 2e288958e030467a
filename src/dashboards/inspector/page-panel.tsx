/*
 * Edits the look of a whole dashboard: its theme, and the page settings around the cards. The
 * theme is a field of the dashboard and is changed through `changeDashboard`, while the others
 * belong to its `page` object and go through `changePage`. The text fields share `PageText`. The
 * logo has a component of its own, since its picture arrives later and may be refused for its
 * length.
 */
import { useState } from 'react';
import { withSettings } from '../../basics/unchanged';
import {
  type Dashboard,
  type DashboardPage,
  type DashboardTheme,
  longestLogo,
} from '../../core/reports/dashboard/dashboard';
import { backgroundColors } from '../../core/reports/dashboard/page-colors';
import type { CardBorder } from '../../core/reports/widget';
import { CheckBox, type Choice } from '../../ui/controls/choices';
import { Captioned, Field, TextInput } from '../../ui/controls/fields';
import { SegmentedField } from '../../ui/controls/segmented';
import { ToolButton } from '../../ui/controls/tool-button';
import { keepingFocus } from '../../ui/focus';
import { changeDashboard, changePage } from '../state/edit-dashboard';
import { ColourSwatches } from './color-swatches';
import { ImageField } from './image-field';

/** The theme of a dashboard, and what stands on its page around the cards. */
export function PagePanel({ dashboard: { id, theme = 'classic', page = {} } }: { dashboard: Dashboard }) {
  // These defaults are for display and are not written back by drawing the panel. They replace
  // undefined alone, so a spacing of 0 stays 0.
  const { accent, background, border = 'card', gap = 12, orientation = 'landscape' } = page;
  // The key on `CompanyLogo` starts it afresh for another dashboard, so that a message about a
  // refused image does not carry over.
  return (
    <>
      <SegmentedField
        label="Theme"
        value={theme}
        options={themes}
        onChange={(chosen) => changeDashboard((shown) => withSettings(shown, { theme: chosen }))}
      />
      <ColourSwatches label="Main colour" color={accent} onChange={(chosen) => changePage({ accent: chosen })} />
      <ColourSwatches
        label="Page background"
        color={background}
        colors={backgroundColors}
        onChange={(chosen) => changePage({ background: chosen })}
      />
      <SegmentedField
        label="Cards"
        value={border}
        options={borders}
        onChange={(chosen) => changePage({ border: chosen })}
      />
      <Field label={`Spacing ${gap}px`}>
        <input
          type="range"
          min={0}
          max={28}
          step={2}
          value={gap}
          onChange={({ target }) => changePage({ gap: target.valueAsNumber })}
        />
      </Field>
      <PageText label="Header" field="header" page={page} placeholder="{project}" />
      <PageText
        label="Subtitle"
        field="subtitle"
        page={page}
        placeholder="Monthly progress report · data date {datadate}"
      />
      <CheckBox
        label="Show the data date at top right"
        checked={page.showDataDate}
        onChange={(showDataDate) => changePage({ showDataDate })}
      />
      <CompanyLogo key={id} dashboardId={id} logo={page.logo} />
      <PageText label="Footer" field="footer" page={page} placeholder="Company · Confidential" />
      <SegmentedField
        label="PDF page"
        value={orientation}
        options={orientations}
        onChange={(chosen) => changePage({ orientation: chosen })}
      />
      <p className="muted">
        {'Placeholders: {project}, {datadate}. These settings also apply to the PDF that email schedules send.'}
      </p>
    </>
  );
}

const themes: Choice<DashboardTheme>[] = [
  ['classic', 'Vantrel'],
  ['report', 'EPC report'],
  ['executive', 'Executive'],
];

/**
 * Has no undefined entry, unlike the list for a single card: a page without a border setting is
 * shown as `card`.
 */
const borders: Choice<CardBorder>[] = [
  ['card', 'Card'],
  ['line', 'Outline'],
  ['none', 'Flat'],
];

const orientations: Choice<'landscape' | 'portrait'>[] = [
  ['landscape', 'A4 landscape'],
  ['portrait', 'A4 portrait'],
];

interface PageTextProps {
  label: string;
  /**
   * The same name is read from the page and written back as a computed key, so it has to be one of
   * the text settings.
   */
  field: 'header' | 'subtitle' | 'footer';
  page: DashboardPage;
  placeholder: string;
}

/**
 * An unset text is shown as empty, with the placeholder in its place; clearing the field stores an
 * empty string, not undefined.
 */
function PageText({ label, field, page, placeholder }: PageTextProps) {
  return (
    <Field label={label} className="above">
      <TextInput
        value={page[field] ?? ''}
        placeholder={placeholder}
        onChange={(text) => changePage({ [field]: text })}
      />
    </Field>
  );
}

function CompanyLogo({ dashboardId, logo }: { dashboardId: string; logo: string | undefined }) {
  const [isTooLarge, setTooLarge] = useState(false);
  // Called by `ImageField` once the picture is scaled down, which can be seconds after the choice.
  // The id is passed along so that the logo goes to the dashboard it was chosen for, even if
  // another is shown by then.
  const take = (chosen: string) => {
    // Measures the data address in characters, not the file in bytes; base64 makes four characters
    // of every three bytes. A length of exactly `longestLogo` still passes.
    setTooLarge(chosen.length > longestLogo);
    // A refused image leaves the former logo in place, and the next one that fits clears the
    // message.
    if (chosen.length <= longestLogo) changePage({ logo: chosen }, dashboardId);
  };
  // The Remove button vanishes together with the logo, hence `keepingFocus` around its click.
  return (
    <Captioned label="Company logo" className="above">
      <div className="inline">
        <ImageField alt="Logo" image={logo} onChange={take} longestSide={600} change="Change…" />
        {logo && <ToolButton label="Remove" onClick={() => keepingFocus(() => changePage({ logo: undefined }))} />}
      </div>
      {isTooLarge && (
        <p className="bad" role="alert">
          That image is too large. Use one under 300 kB.
        </p>
      )}
    </Captioned>
  );
}
