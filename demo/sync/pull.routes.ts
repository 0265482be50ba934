import { TABLE_NAMESPACES, TABLE_V2_SYNC_PATHS } from '@shared/sdk/schema/tables';
import { notFound } from '../http/refusal';
import { json } from '../http/reply';
import { openRoute, route } from '../http/routes';
import type { RouteFamily } from '../route-family';

/** Body photos never enter a mirror; their feed has rules of its own. */
const MIRRORED_FEEDS = Object.entries(TABLE_V2_SYNC_PATHS).filter(
  ([table]) => table !== 'body_photos',
);

export const routes: RouteFamily = ({ pulls }) => [
  route('GET /api/v1/sync/metadata', ({ caller }) => pulls.metadata(caller)),
  // By contract this feed is always empty.
  route('GET /api/v1/sync/health_samples', () => json({ data: [] })),
  route('GET /api/v1/sync/:table', (call) => pulls.page(call, call.params.table ?? '')),
  ...MIRRORED_FEEDS.flatMap(([table, path]) => [
    ...(TABLE_NAMESPACES[table] ?? []).map((silo) =>
      route(`GET /api/v2/${silo}/${path}`, (call) => pulls.page(call, table)),
    ),
    // In the other silos the feed is absent by contract, not unbuilt.
    openRoute(`GET /api/v2/:ns/${path}`, () => {
      throw notFound(`Table ${table}`);
    }),
  ]),
];
