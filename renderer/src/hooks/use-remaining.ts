import { useMemo } from 'react';

/** Of those selected, who is still among the people. As long as none are read, nobody has left. */
export const useRemaining = (
  selected: ReadonlySet<string>,
  people: readonly { readonly id: string }[],
): ReadonlySet<string> =>
  useMemo(() => {
    const ids = new Set(people.map(({ id }) => id));
    return ids.size > 0 ? new Set([...selected].filter((id) => ids.has(id))) : selected;
  }, [selected, people]);
