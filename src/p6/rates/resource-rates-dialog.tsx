import { p6UiStore } from '../../state/p6-ui-store';

/** The resource that the dialog is to begin with. It stays, so that the dialog comes back to where it was last used. */
let resourceRatesResourceId: string | null = null;

export function openResourceRates(resourceId: string): void {
  resourceRatesResourceId = resourceId;
  p6UiStore.getState().open('resourceRates');
}

/** To be built. */
export function ResourceRatesDialog() {
  return resourceRatesResourceId && null;
}
