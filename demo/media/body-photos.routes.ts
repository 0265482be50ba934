/*
 * Feeds body photos to staff without those of users who have revoked a needed consent.
 */
import { route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import { clientFeed } from '../sync/client-feed';

/**
 * Revoking either one hides the photos. The type is `unknown` so that `includes` accepts an
 * unchecked column value.
 */
const NEEDED_CONSENTS: readonly unknown[] = ['body', 'media_body'];

export const routes: RouteFamily = (parts) => [
  route('GET /api/v2/staff/sync/body-photos', (call) => {
    const { database } = parts;
    const withdrawals = database.find(
      'health_data_consent',
      ({ category, revoked_at }) => Boolean(revoked_at) && NEEDED_CONSENTS.includes(category),
    );
    const withdrawn = new Set(withdrawals.map(({ user_id }) => user_id));
    const photos = [...database.table('body_photos').rows()];
    return clientFeed(
      parts,
      call,
      photos.filter(({ user_id }) => !withdrawn.has(user_id)),
    );
  }),
];
