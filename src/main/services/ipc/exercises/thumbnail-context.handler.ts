/*
 * Opens a thumbnail context under the id of the requesting page, taken from the request's context
 * and not from its arguments.
 */
import { openThumbnailContext } from '../../exercises/thumbnail-context';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';

export class ThumbnailContextIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    openExerciseThumbnailContext: {
      label: 'Begin thumbnail upload',
      run: (_, { page }) => openThumbnailContext(page.id),
    },
  };
}
