import type { WidgetSpec } from '../kit/widget';

export const pct: WidgetSpec = { t: 'pct', tag: '', chal: { text: '', test: () => false }, mount: () => null };
