/*
 * Shows the user which changes the server refused and carries out the decision about each. A page
 * lists the changes, then resends or discards one by its key; changes already taken back are
 * collected through a request of their own.
 */
import { z } from 'zod';
import { windowInUse } from '../../../windows/window-in-use';
import { takeRefusedWrites } from '../../sync/refused-writes';
import {
  discardUnsentChange,
  listUnsentChanges,
  resendUnsentChange,
} from '../../sync/unsent-changes';
import { BaseIpcHandler } from '../base-ipc-handler';
import { unlabelled } from '../failure';
import type { RequestTable } from '../request-table';

/**
 * The text is used for a value that isn't a string; an empty one fails on the length instead.
 */
const ledgerKey = z.string('Invalid id').min(1);

/** Changes that the server refused: those taken back, and those that the user decides about. */
export class UnsentChangesIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    takeDeadLetters: {
      label: 'Take refused changes',
      // Only the window in use takes the refused writes. Another window that asks gets an empty
      // list and leaves them for it.
      run: (_, { window }) => (window === windowInUse() ? takeRefusedWrites() : []),
    },
    listUnsentChanges: {
      label: 'List unsent changes',
      run: listUnsentChanges,
      failure: unlabelled('[IPC] sync:unsent:list failed:'),
    },
    resendUnsentChange: {
      label: 'Resend change',
      args: z.tuple([ledgerKey]),
      run: ([key]) => resendUnsentChange(key),
      failure: unlabelled('[IPC] sync:unsent:resend failed:'),
    },
    discardUnsentChange: {
      label: 'Discard change',
      args: z.tuple([ledgerKey]),
      run: ([key]) => discardUnsentChange(key),
      failure: unlabelled('[IPC] sync:unsent:discard failed:'),
    },
  };
}
