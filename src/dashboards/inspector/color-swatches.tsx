import { colorName } from '../../basics/color-name';
import { accentColors } from '../../core/reports/dashboard/page-colors';
import { Captioned, ColorInput } from '../../ui/controls/fields';
import './color-swatches.css';

interface ColourSwatchesProps {
  label: string;
  /** Without one, the words for none are marked. */
  color: string | undefined;
  onChange: (color: string | undefined) => void;
  colors?: readonly string[];
  /** The words for no colour of its own. */
  none?: string;
}

/** A colour out of a few, any other, or none, under its caption. */
export function ColourSwatches({
  label,
  color,
  onChange,
  colors = accentColors,
  none = 'Default',
}: ColourSwatchesProps) {
  return (
    <Captioned label={label}>
      <fieldset className="swatches" aria-label={label}>
        <button type="button" title={none} aria-pressed={!color} onClick={() => onChange(undefined)}>
          {none}
        </button>
        {colors.map((one) => (
          <button
            key={one}
            type="button"
            className="swatch painted"
            title={colorName(one)}
            aria-label={colorName(one)}
            aria-pressed={one === color}
            style={{ backgroundColor: one }}
            onClick={() => onChange(one)}
          />
        ))}
        <ColorInput title="Any colour" value={color || '#2a78d6'} onChange={onChange} />
      </fieldset>
    </Captioned>
  );
}
