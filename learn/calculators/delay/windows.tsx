import type { WidgetSpec } from '../kit/widget';

export const windows: WidgetSpec = { t: 'windows', tag: '', chal: { text: '', test: () => false }, mount: () => null };
