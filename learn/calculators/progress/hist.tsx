import type { WidgetSpec } from '../kit/widget';

export const hist: WidgetSpec = { t: 'hist', tag: '', chal: { text: '', test: () => false }, mount: () => null };
