import { withRepeatedRates } from '../../core/edits/dated-rates';
import type { Resource, Role } from '../../core/schedule/resources';

type Holder = Resource | Role;

/** The resource or role as it was when the field that is typed into got the focus. */
let begun: Holder | null = null;

/** To be called when a field for a plain price or limit gets the focus. */
export function beginRate(holder: Holder): void {
  begun = holder;
}

/** An edit of the plain prices or limit of a resource or role, as part of what is typed into a field. */
export function typedRate<Edited extends Holder>(edit: (holder: Edited) => Edited): (holder: Edited) => Edited {
  return (holder) => withRepeatedRates(holder, edit(holder), begun?.id === holder.id ? (begun as Edited) : holder);
}
