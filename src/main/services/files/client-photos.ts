/** Body photos are special health data: they enter neither the mirror nor the media cache. */
import type { ClientPhoto, ClientPhotoSize } from '@shared/bridge/members/client-media';
import type { TableRow } from '@shared/sdk/table-row';
import { healthMediaGeneration } from '../persistence/health/media-guard';
import { authedFetchV1 } from '../sdk/authed-fetch';
import { accountContextChanged, ContractsApiError } from '../sdk/contracts-api-error';
import { feedPages } from '../sdk/feed-pages';
import { mainSdkService } from '../sdk/main-sdk-service';
import { resolveEndpoint } from '../server-address';
import { readPhotoBytes, refusePhoto, scaledJpeg } from './photo-bytes';
import { Slots } from './slots';

const LONGEST_SIDE = { thumbnail: 480, preview: 1600 } satisfies Record<ClientPhotoSize, number>;

/**
 * Shared by all loads, so that thumbnails and previews compete for the same slots.
 */
const loadSlots = new Slots(3);

/**
 * Puts everything that decides on access into one string, so that two moments can be compared. The
 * roles are sorted, as a different order of the same roles is no change. After a sign-out it
 * throws by itself, so a later check then fails with AUTH_REQUIRED.
 */
function scope(): string {
  const userId = mainSdkService.getUserId();
  const companyId = mainSdkService.getEffectiveTenantId();
  if (!userId || !companyId) throw new ContractsApiError('Not authenticated', 401, 'AUTH_REQUIRED');
  const roles = mainSdkService.getUserRoles().toSorted();
  const server = mainSdkService.getApiBaseUrl();
  return JSON.stringify([userId, companyId, server, roles, healthMediaGeneration()]);
}

/** Returns the check that account, roles and health-media policy are still those of now. */
function captureScope(): () => void {
  const captured = scope();
  return () => {
    if (scope() !== captured) throw accountContextChanged('Media access changed');
  };
}

type PhotoRow = TableRow<'body_photos'>;

/**
 * Number(null) would be 0, a measurement that nobody took.
 */
const numberOrNull = (value: number | string | null | undefined) =>
  value === null || value === undefined ? null : Number(value);

const photoOf = (row: PhotoRow, media_id: string): ClientPhoto => ({
  id: row.id,
  media_id,
  pose: row.pose ?? '',
  caption: row.caption ?? null,
  captured_at: row.captured_at ?? '',
  weight_kg_snapshot: numberOrNull(row.weight_kg_snapshot),
  body_fat_pct_snapshot: numberOrNull(row.body_fat_pct_snapshot),
});

/**
 * Photos taken at the same moment are ordered by id, so the list doesn't depend on the order of
 * the feed.
 */
const newestFirst = (a: ClientPhoto, b: ClientPhoto): number =>
  Date.parse(b.captured_at) - Date.parse(a.captured_at) || a.id.localeCompare(b.id);

/**
 * The feed isn't limited to one client, so the rows are filtered here. The map keeps one photo for
 * each id, and a later row replaces an earlier one.
 */
export async function listClientPhotos(clientId: string): Promise<ClientPhoto[]> {
  const assertScope = captureScope();
  const photos = new Map<string, ClientPhoto>();
  const pages = feedPages<PhotoRow>('GET /api/v2/staff/sync/body-photos', {
    limit: 200,
    maxPages: 1000,
    failures: {
      malformed: 'Invalid photo response',
      stuck: 'Photo pagination did not advance',
      endless: 'Photo pagination limit exceeded',
    },
  });
  for await (const rows of pages) {
    // Repeated for each page: a change of account or roles during the paging ends the listing
    // before the page is used.
    assertScope();
    for (const row of rows) {
      // Also takes back a photo that an earlier page has added.
      if (row.deleted_at) photos.delete(row.id);
      else if (row.user_id === clientId && row.media_id) {
        photos.set(row.id, photoOf(row, row.media_id));
      }
    }
  }
  return [...photos.values()].sort(newestFirst);
}

/** Returns a `data:` address. A preview, which the user is waiting for, overtakes thumbnails. */
export function loadClientPhoto(mediaId: string, size: ClientPhotoSize): Promise<string> {
  // Captured when the photo is asked for, not when its turn comes. Otherwise a load that waited
  // through a change of account would run under the new one.
  const assertScope = captureScope();
  const load = async () => {
    assertScope();
    const path = resolveEndpoint({ path: '/media/:mediaId' }, { mediaId });
    // A redirect fails the request instead of being followed to another address.
    const photo = await authedFetchV1(
      path,
      { redirect: 'error' },
      { readResponse: readPhotoBytes, refuse: refusePhoto, limitsSilence: true },
    );
    assertScope();
    if (!photo) throw new Error('Photo response is empty');
    const jpeg = await scaledJpeg(photo, LONGEST_SIDE[size]);
    // Scaling is a wait too, so access is checked a last time before the picture is handed out.
    assertScope();
    return `data:image/jpeg;base64,${jpeg.toString('base64')}`;
  };
  return loadSlots.run(load, { urgent: size === 'preview' });
}
