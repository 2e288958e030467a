import type { WidgetSpec } from '../kit/widget';

export const crash: WidgetSpec = { t: 'crash', tag: '', chal: { text: '', test: () => false }, mount: () => null };
