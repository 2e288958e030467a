import { remembered } from '../../basics/remembered';
import type { CodeValue } from '../../core/schedule/schedule';
import type { Choice } from '../../ui/controls/choices';

/** The values of a code type with their descriptions, after the choice of none. */
export const codeValueChoices = remembered((values: readonly CodeValue[]): readonly Choice<string>[] => [
  ['', '–'],
  ...values.map(({ value, description }): Choice<string> => [value, description ? `${value} – ${description}` : value]),
]);
