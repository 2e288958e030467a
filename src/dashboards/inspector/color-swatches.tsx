import { accentColors } from '../../core/reports/page-colors';

interface ColourSwatchesProps {
  /** The name of the group. */
  label: string;
  /** Without one, the words for none are marked. */
  color: string | undefined;
  onChange: (color: string | undefined) => void;
  colors?: readonly string[];
  /** The words for no colour of its own. */
  none?: string;
}

/** A colour out of a few, any other, or none. */
export function ColourSwatches({ colors = accentColors, none = 'Default' }: ColourSwatchesProps) {
  return (
    <span>
      {none} {colors.length}
    </span>
  );
}
