/*
 * Serves the catalogue's capabilities, cached exercise media and the setting of a thumbnail.
 * Setting one takes two steps: a page opens a context, then sends that context's id along with the
 * exercise and media ids. Both steps use the page id from the request's context.
 */
import { z } from 'zod';
import {
  captureThumbnailUploadContext,
  openThumbnailContext,
} from '../../exercises/thumbnail-context';
import {
  fetchCatalogCapabilities,
  readCachedMedia,
  setExerciseThumbnail,
} from '../../exercises/thumbnails';
import { pathId } from '../arguments';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';
import { messageElse, relayFailure } from '../server-failure';

export class ExerciseThumbnailsIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    exerciseThumbnailCapabilities: {
      label: 'Load catalogue capabilities',
      run: fetchCatalogCapabilities,
    },
    readCachedExerciseMedia: {
      label: 'Read cached media',
      args: z.tuple([z.string()]),
      run: ([address]) => readCachedMedia(address),
    },
    openExerciseThumbnailContext: {
      label: 'Begin thumbnail upload',
      run: (_, { page }) => openThumbnailContext(page.id),
    },
    setExerciseThumbnail: {
      label: 'Set thumbnail',
      args: z.tuple([pathId, pathId, z.string()]),
      // The context is captured while the arguments are evaluated, so if the capture throws,
      // setExerciseThumbnail is not called at all.
      run: ([exerciseId, mediaId, contextId], { page }) =>
        setExerciseThumbnail(
          exerciseId,
          mediaId,
          captureThumbnailUploadContext(page.id, contextId),
        ),
      failure: relayFailure('exerciseThumbnail:set', messageElse('Server returned')),
    },
  };
}
