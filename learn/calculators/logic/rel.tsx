import type { WidgetSpec } from '../kit/widget';

export const rel: WidgetSpec = { t: 'rel', tag: '', chal: { text: '', test: () => false }, mount: () => null };
