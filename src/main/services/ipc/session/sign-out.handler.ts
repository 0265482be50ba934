import { z } from 'zod';
import { completeEditorSave } from '../../../session/editor-save-lease';
import { deleteAccount, performUserLogout, prepareLogout } from '../../../session/sign-out';
import { BaseIpcHandler } from '../base-ipc-handler';
import { refuse, unlabelled } from '../failure';
import type { RequestTable } from '../request-table';

/** Ending the session. The entries that do so are open: their account is gone when they finish. */
export class SignOutIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    prepareLogout: {
      label: 'Prepare logout failed',
      run: prepareLogout,
      failure: unlabelled('[Logout] Push attempt before logout failed:'),
    },
    logout: {
      label: 'Logout failed',
      open: true,
      run: performUserLogout,
      failure: unlabelled('[Logout] Error:'),
    },
    signOut: { label: 'Sign out failed', open: true, run: performUserLogout },
    deleteAccount: {
      label: 'Delete account failed',
      open: true,
      run: deleteAccount,
      failure: unlabelled('[DeleteAccount] Error:'),
    },
    completeEditorSave: {
      label: 'Complete editor save',
      // The lease checks the account itself, and must hear from every window to end promptly.
      open: true,
      args: z.tuple([z.string(), z.boolean(), z.record(z.string(), z.string()).optional()]),
      run: async ([leaseId, saved, unsaved], { window }) => {
        if (!(await completeEditorSave(window, leaseId, { saved, unsaved })))
          refuse({ success: false });
      },
    },
  };
}
