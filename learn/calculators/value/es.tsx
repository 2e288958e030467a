import type { WidgetSpec } from '../kit/widget';

export const es: WidgetSpec = { t: 'es', tag: '', chal: { text: '', test: () => false }, mount: () => null };
