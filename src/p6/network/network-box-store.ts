import { aNumberFrom, aText, recordOver, type Shape } from '../../basics/shapes';
import { kept } from '../../platform/kept';
import { createStore } from '../../ui/create-store';

/** What the boxes of a network show. */
interface NetworkBoxTemplate {
  /** The ids of four columns; the empty text leaves a line blank. */
  fields: readonly string[];
  /** In pixels. */
  width: number;
}

export const defaultNetworkBox: NetworkBoxTemplate = { fields: ['code', 'name', 'start', 'finish'], width: 150 };
export const leastBoxWidth = 110;
export const mostBoxWidth = 300;

interface NetworkBoxState extends NetworkBoxTemplate {
  set: (change: Partial<NetworkBoxTemplate>) => void;
}

/** A line that is missing is a blank one. */
const fourFields: Shape<readonly string[]> = (value) =>
  Array.isArray(value) ? defaultNetworkBox.fields.map((_, line) => aText(value[line]) ?? '') : undefined;

const aTemplate = recordOver(defaultNetworkBox, {
  fields: fourFields,
  width: aNumberFrom(leastBoxWidth, mostBoxWidth),
});

/** The template that this device keeps. */
export const networkBoxStore = createStore<NetworkBoxState>((setState) => {
  const readTemplate = (stored: unknown) => aTemplate(stored) ?? defaultNetworkBox;
  const template = kept('vantrel.netbox.v1', readTemplate, setState);
  return {
    ...template.initial,
    set: (change) => void template.change((before) => ({ ...before, ...change })),
  };
});
