import type { WidgetSpec } from '../kit/widget';

export const cpm: WidgetSpec = { t: 'cpm', tag: '', chal: { text: '', test: () => false }, mount: () => null };
