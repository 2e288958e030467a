import type { WidgetSpec } from '../kit/widget';

export const cal: WidgetSpec = { t: 'cal', tag: '', chal: { text: '', test: () => false }, mount: () => null };
