import type { WidgetSpec } from '../kit/widget';

export const tia: WidgetSpec = { t: 'tia', tag: '', chal: { text: '', test: () => false }, mount: () => null };
