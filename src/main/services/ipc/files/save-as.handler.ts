/*
 * Asks the user for a path in a save dialog over the requesting window, then writes the page's
 * text or bytes there. The answer is `false` when no path was chosen and `true` after the write.
 */
import { writableFileName } from '@shared/text/file-name';
import { z } from 'zod';
import { desktop } from '../../../platform/current';
import { saveFile } from '../../files/save-file';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';

/** Saves a page's exports. The page proposes a name; only the user chooses the place. */
export class SaveAsIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    saveFileAs: {
      label: 'Save file',
      args: z.tuple([z.string().min(1), z.union([z.string(), z.instanceof(Uint8Array)])]),
      run: async ([name, content], { account, window }) => {
        const path = await desktop().dialogs.save({
          parent: window,
          proposed: writableFileName(name),
        });
        if (!path) return false;
        // The account may change while the dialog is open, so it is checked before anything is
        // written.
        account.assertSame();
        await saveFile(path, content);
        return true;
      },
    },
  };
}
