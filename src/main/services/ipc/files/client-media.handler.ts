/*
 * Checks the ids and the size of photo requests, then hands them to the photo loader. A list is
 * asked for by client id, a single photo by media id, in one of two sizes.
 */
import { z } from 'zod';
import { listClientPhotos, loadClientPhoto } from '../../files/client-photos';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';

/** A client's body photos, fetched on demand and never stored. */
export class ClientMediaIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    clientMediaListPhotos: {
      label: 'Could not load client photos',
      args: z.tuple([z.guid()]),
      run: ([clientId]) => listClientPhotos(clientId),
    },
    clientMediaLoadPhoto: {
      label: 'Could not load photo',
      args: z.tuple([z.guid(), z.enum(['thumbnail', 'preview'])]),
      run: ([mediaId, size]) => loadClientPhoto(mediaId, size),
    },
  };
}
