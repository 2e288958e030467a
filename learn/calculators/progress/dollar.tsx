import type { WidgetSpec } from '../kit/widget';

export const dollar: WidgetSpec = { t: 'dollar', tag: '', chal: { text: '', test: () => false }, mount: () => null };
