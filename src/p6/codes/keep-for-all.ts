import { messageOf } from '../../basics/errors';
import { setStatusText } from '../../commands/commit-schedule';
import { showInDialog } from '../../ui/dialogs/dialog';

/** Waits for a change of the codes that everybody shares, and says so when it did not reach the others. */
export async function keepForAll(saving: Promise<void>): Promise<void> {
  try {
    await saving;
  } catch (error) {
    const message = `The shared codes were not saved: ${messageOf(error)}`;
    if (!showInDialog(message)) setStatusText(message);
  }
}
