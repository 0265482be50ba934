import { type ReactNode, useDeferredValue, useState } from 'react';

export interface HeldProps {
  /** While true, the last children stay on screen and aren't rendered again. */
  when: boolean;
  children: ReactNode;
}

function useHeld({ when, children }: HeldProps): ReactNode {
  const [last, setLast] = useState(children);
  if (!when && last !== children) setLast(children);
  return when ? last : children;
}

/** Keeps what is shown until its replacement is complete, so that nothing jumps in between. */
export const Held = (props: HeldProps) => useHeld(props);

interface HeldInBackgroundProps extends HeldProps {
  /** On a busy machine the background may lag behind for seconds. */
  isUrgent: boolean;
}

/** Also renders its updates in the background, after the rest of the screen. */
export function HeldInBackground({ isUrgent, ...props }: HeldInBackgroundProps) {
  const current = useHeld(props);
  const rendered = useDeferredValue(current);
  return isUrgent ? current : rendered;
}
