import type { PersonalDataExport } from '@shared/bridge/members/session';
import { asRecord } from '@shared/core/guards';
import { requestAccountDeletion } from '../../../session/sign-out';
import { callEndpoint, fetchRecord } from '../../sdk/call-endpoint';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';
import { relayFailure, statusOnly } from '../server-failure';

/** The user's rights over their own data. Neither response uses the envelope's `data`. */
export class OwnDataIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    exportMyData: {
      label: 'Export my data',
      run: async () => ({
        success: true,
        json: await fetchRecord<PersonalDataExport>('GET /api/v2/users/me/export'),
      }),
      failure: relayFailure('gdpr:exportMyData', statusOnly),
    },
    deleteMyAccount: {
      label: 'Delete my account',
      run: async () => {
        const response = await requestAccountDeletion(() => callEndpoint('DELETE /api/v2/me'));
        // `success` comes last, so that no field of the server can overwrite it.
        return { ...asRecord(response), success: true };
      },
      failure: relayFailure('gdpr:deleteMyAccount', statusOnly),
    },
  };
}
