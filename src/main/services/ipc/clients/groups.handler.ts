/*
 * Handles what groups need beyond their rows: reading and changing a client's assignment, counting
 * members and uploading a picture. Assigning and uploading both go through flushGroups before they
 * refer to a group by its id. Member counts are taken from the mirror, while assignments and
 * pictures involve the server.
 */
import { z } from 'zod';
import { assignClientGroup, groupSizes, uploadGroupImage } from '../../clients/client-groups';
import { uploadPathError } from '../../files/issued-paths';
import { MediaError } from '../../files/media-error';
import { UploadRefused } from '../../files/multipart-upload';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import { fetchRecord } from '../../sdk/call-endpoint';
import { flushFirst } from '../../sync/server-commands';
import { pathId } from '../arguments';
import { BaseIpcHandler } from '../base-ipc-handler';
import { Refusal, refuse } from '../failure';
import type { RequestTable } from '../request-table';
import { messageElse, relayFailure } from '../server-failure';

const fail = (channel: string) => relayFailure(channel, messageElse('Server returned'));

/** A group that was created offline must exist on the server before anything refers to it. */
function flushGroups(): Promise<void> {
  const error = 'Group changes are still syncing. Please try again.';
  // The Refusal is made beforehand and handed over, as the error for a flush that does not get
  // through.
  return flushFirst(['client_groups'], new Refusal({ success: false, error }));
}

/** A refused upload is reported verbatim, and the server's refusal by its status alone. */
function refuseUpload(error: unknown): never {
  if (error instanceof UploadRefused) refuse({ success: false, error: error.message });
  if (error instanceof MediaError)
    refuse({ success: false, error: `Upload failed: ${error.status}` });
  // Anything else goes on unchanged to the channel's own failure handling.
  throw error;
}

/** What the server decides about groups. The groups themselves are mirrored rows. */
export class ClientGroupsIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    getClientGroupAssignment: {
      label: 'Load group assignment',
      args: z.tuple([pathId]),
      run: ([clientId]) =>
        fetchRecord('GET /api/v1/clients/:clientId/group', { params: { clientId } }),
      failure: fail('clientGroups:getAssignment'),
    },
    assignClientGroup: {
      label: 'Assign group',
      args: z.tuple([pathId, pathId.nullable()]),
      run: async ([clientId, groupId]) => {
        // null is a valid groupId and takes the same way, flush included.
        await flushGroups();
        return assignClientGroup(clientId, groupId);
      },
      failure: fail('clientGroups:assign'),
    },
    getClientGroupSizes: { label: 'Count group members', run: () => groupSizes(mirrorReader) },
    uploadClientGroupImage: {
      label: 'Upload group image',
      args: z.tuple([pathId, z.string().catch('')]),
      // A filePath that is not a string becomes an empty one, so uploadPathError judges it instead
      // of the argument check.
      run: async ([groupId, filePath], { account }) => {
        // The path is checked before the flush, so a refused one does not have to wait for the
        // sync.
        const error = uploadPathError(filePath);
        if (error) refuse({ success: false, error });
        await flushGroups();
        // refuseUpload is attached to the upload alone; a Refusal from flushGroups does not pass
        // through it.
        return {
          image_url: await uploadGroupImage(account, groupId, filePath).catch(refuseUpload),
        };
      },
      failure: fail('clientGroups:uploadImage'),
    },
  };
}
