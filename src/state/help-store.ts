import { createStore } from '../ui/create-store';

/** Whether the help is shown. It belongs to no layout, and may lie over a dialog. */
export const helpStore = createStore(() => ({ isOpen: false }));
