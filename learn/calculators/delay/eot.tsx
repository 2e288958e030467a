import type { WidgetSpec } from '../kit/widget';

export const eot: WidgetSpec = { t: 'eot', tag: '', chal: { text: '', test: () => false }, mount: () => null };
