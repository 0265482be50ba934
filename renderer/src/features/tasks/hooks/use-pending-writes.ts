import { useState } from 'react';
import { showErrorToast } from '@/lib/feedback';

/**
 * Returns the changes whose writes haven't settled, oldest first, to lay over what is stored: with
 * thousands of tasks the lists need a moment to follow.
 */
export function usePendingWrites<Change>() {
  const [pending, setPending] = useState<readonly Change[]>([]);
  async function run(change: Change, write: () => Promise<unknown>): Promise<void> {
    setPending((all) => [...all, change]);
    await write().catch(showErrorToast);
    setPending((all) => all.filter((each) => each !== change));
  }
  return [pending, run] as const;
}
