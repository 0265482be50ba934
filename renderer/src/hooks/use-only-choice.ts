import { useEffect, useEffectEvent } from 'react';

/** Where there is but one to choose, it is chosen already. */
export function useOnlyChoice(
  [only, ...others]: readonly { readonly id: string }[],
  chosenId: string | null | undefined,
  choose: (id: string) => void,
): void {
  const wanted = chosenId || others.length > 0 ? undefined : only?.id;
  const onWanted = useEffectEvent(choose);
  useEffect(() => {
    if (wanted) onWanted(wanted);
  }, [wanted]);
}
