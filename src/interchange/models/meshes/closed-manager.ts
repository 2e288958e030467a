import { LoadingManager } from 'three';

/**
 * A loading manager that lets a reader fetch only what the file holds itself. Any other address would tell a stranger
 * that the file was opened, or be answered by the application's own page; `refuse` throws or gives a stand-in for it.
 */
export function closedManager(refuse: (address: string) => string): LoadingManager {
  return new LoadingManager().setURLModifier((address) => (/^(data|blob):/i.test(address) ? address : refuse(address)));
}
