import type { WidgetSpec } from '../kit/widget';

export const evm: WidgetSpec = { t: 'evm', tag: '', chal: { text: '', test: () => false }, mount: () => null };
