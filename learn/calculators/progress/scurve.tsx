import type { WidgetSpec } from '../kit/widget';

export const scurve: WidgetSpec = { t: 'scurve', tag: '', chal: { text: '', test: () => false }, mount: () => null };
