import { createStore } from '../../ui/create-store';

/** The resource whose row is marked in the Resources window, also by the wizard that has added it. */
export const currentResourceStore = createStore(() => ({ id: null as string | null }));
