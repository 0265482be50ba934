import { readFile } from 'node:fs/promises';
import { asRecord } from '@shared/core/guards';
import { mediaCache } from '../files/media-cache';
import { cacheKeyOf } from '../files/media-scheme';
import { healthCacheKeyAllowed } from '../persistence/health/media-guard';
import { callEndpoint } from '../sdk/call-endpoint';
import { applySyncRowsOrPull, flushFirst } from '../sync/server-commands';

export async function fetchCatalogCapabilities() {
  const response = asRecord(await callEndpoint('GET /api/v2/staff/exercises/capabilities'));
  return { catalog_media_editable: response.catalog_media_editable === true };
}

/** Only by the key of a cache address: a page never names a path. */
export async function readCachedMedia(address: string): Promise<Uint8Array<ArrayBuffer>> {
  const key = cacheKeyOf(address);
  if (!/^[0-9a-f]+$/i.test(key)) throw new Error('Invalid cache key');
  const bytes = await readFile(mediaCache().getCacheFilePath(key)).catch(() => null);
  // Checked after the query, during which a consent may have been withdrawn.
  if (!bytes || !healthCacheKeyAllowed(key)) throw new Error('File not found in cache');
  return new Uint8Array(bytes);
}

export async function setExerciseThumbnail(
  exerciseId: string,
  mediaId: string,
  assertContext: () => void,
): Promise<void> {
  // The server may not have the exercise yet, and a queued media list would undo the thumbnail.
  await flushFirst(['exercises'], 'The exercise is waiting for a connection');
  assertContext();
  const response = await callEndpoint('PUT /api/v2/staff/exercises/:id/thumbnail', {
    params: { id: exerciseId },
    body: { media_id: mediaId },
  });
  assertContext();
  await applySyncRowsOrPull(response, ['exercises', 'entity_media']);
}
