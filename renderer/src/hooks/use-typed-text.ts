import { useState } from 'react';

/**
 * What is typed into a field that shows it in place of its `value`. It gives way when the value
 * changes by other hands: a colleague's correction would stay hidden for as long as the cursor does.
 */
export function useTypedText<Typed = string>(value: string | number | null) {
  const [typing, setTyping] = useState<{ readonly typed: Typed; readonly value?: typeof value }>();
  // Whatever the caller makes of the typing arrives together with it.
  if (typing && typing.value === undefined) setTyping({ ...typing, value });
  else if (typing && typing.value !== value) setTyping(undefined);
  const type = (typed?: Typed) => setTyping(typed === undefined ? undefined : { typed });
  return [typing?.typed, type] as const;
}
