import type { WidgetSpec } from '../kit/widget';

export const dcma: WidgetSpec = { t: 'dcma', tag: '', chal: { text: '', test: () => false }, mount: () => null };
