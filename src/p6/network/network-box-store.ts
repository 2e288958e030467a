import { aNumberFrom, aText, recordOver, type Shape } from '../../basics/shapes';
import { onStoredElsewhere, readStored, writeStored } from '../../platform/local-storage';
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

const storedKey = 'vantrel.netbox.v1';

/** A line that is missing is a blank one. */
const fourFields: Shape<readonly string[]> = (value) =>
  Array.isArray(value) ? defaultNetworkBox.fields.map((_, line) => aText(value[line]) ?? '') : undefined;

const aTemplate = recordOver(defaultNetworkBox, {
  fields: fourFields,
  width: aNumberFrom(leastBoxWidth, mostBoxWidth),
});

const readTemplate = () => aTemplate(readStored<unknown>(storedKey, null)) ?? defaultNetworkBox;

/** The template that this device keeps. */
export const networkBoxStore = createStore<NetworkBoxState>((setState, getState) => ({
  ...readTemplate(),
  set: (change) => {
    setState(change);
    const { fields, width } = getState();
    writeStored(storedKey, { fields, width });
  },
}));

onStoredElsewhere(storedKey, () => networkBoxStore.setState(readTemplate()));
