import type { WidgetSpec } from '../kit/widget';

export const pert: WidgetSpec = { t: 'pert', tag: '', chal: { text: '', test: () => false }, mount: () => null };
