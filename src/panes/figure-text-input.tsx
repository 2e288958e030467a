import { withGroupedDigits } from '../core/fields/display';
import { parseNumber } from '../core/schedule/typed-text';
import { TextInput, type TextInputProps } from '../ui/controls/fields';
import { useRestingFigure } from './use-resting-figure';

/** A text that is usually a figure. It is kept as it is typed, and shown with grouped digits. */
export function FigureTextInput({ value, onBlur, ...input }: TextInputProps) {
  const { isResting, ...resting } = useRestingFigure();
  return (
    <TextInput
      {...input}
      value={isResting ? figureText(value) : value}
      onFocus={resting.onFocus}
      onBlur={(event) => {
        resting.onBlur();
        onBlur?.(event);
      }}
    />
  );
}

/** Figures below each other are written alike, however they were typed. */
function figureText(text: string): string {
  return withGroupedDigits(String(parseNumber(text) ?? text));
}
