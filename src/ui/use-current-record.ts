import { useState } from 'react';

interface CurrentRecord<Id> {
  current: Id | null;
  /** The current record while it is new: its first field gets the focus, to be typed. */
  unnamed: Id | null;
  select: (id: Id | null) => void;
  selectNew: (id: Id) => void;
}

/** Which record of a list is the current one, and whether it has only just been added. */
export function useCurrentRecord<Id = string>(first: () => NoInfer<Id> | null = () => null): CurrentRecord<Id> {
  const [{ id, isNew }, setState] = useState<{ id: Id | null; isNew: boolean }>(() => ({ id: first(), isNew: false }));
  return {
    current: id,
    unnamed: isNew ? id : null,
    select: (selected) => setState({ id: selected, isNew: false }),
    selectNew: (added) => setState({ id: added, isNew: true }),
  };
}
