/*
 * Stores small named values for pages, separately for each account, and tells the other windows of
 * a change. A page names the account it believes is signed in, and a write for a different one is
 * refused.
 */
import { z } from 'zod';
import { desktop } from '../../../platform/current';
import { sendEvent } from '../../broadcast';
import { sdkStorage } from '../../persistence/sdk-storage';
import { accountContextChanged } from '../../sdk/contracts-api-error';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';

/**
 * A null value removes the item. Unknown fields are refused, since the object is stored and sent
 * on as it stands.
 */
const item = z.strictObject({
  account: z.string(),
  name: z.string().min(1),
  value: z.nullable(z.string()),
});

/** Keeps in the encrypted mirror what pages would otherwise put into local storage. */
export class PageStorageIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    getPageItems: {
      label: 'Read page storage',
      run: (_, { account }) => sdkStorage.pageItems.read(account.userId ?? ''),
    },
    setPageItem: {
      label: 'Write page storage',
      args: z.tuple([item]),
      run([stored], { account, window }) {
        // A page that still shows the previous account.
        if (stored.account !== account.userId) throw accountContextChanged();
        // Comes before the events: if the write throws, no window hears of a value that wasn't
        // stored.
        sdkStorage.pageItems.write(stored);
        for (const other of desktop().windows.all())
          if (other !== window) sendEvent(other.page, 'onPageItemChanged', stored);
      },
    },
  };
}
