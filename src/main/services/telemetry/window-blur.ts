import type { Release } from '@shared/core/release';
import { desktop } from '../../platform/current';

/** Some window lost the focus, be it to another program or to another window of ours. */
export function onWindowBlur(listener: () => void): Release {
  const { windows } = desktop();
  let focused = windows.focused();
  return windows.onFocusChange((next) => {
    const hasLost = focused !== null && focused !== next;
    focused = next;
    if (hasLost) listener();
  });
}
