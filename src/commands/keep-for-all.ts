import { messageOf } from '../basics/errors';
import { sayRefusal } from '../ui/dialogs/refusals';

/** Waits for a change of what everybody shares. When it does not reach the others, it says so, beginning with some words. */
export async function keepForAll(saving: Promise<void>, failure = 'The shared codes were not saved'): Promise<void> {
  try {
    await saving;
  } catch (error) {
    sayRefusal(`${failure}: ${messageOf(error)}`);
  }
}
