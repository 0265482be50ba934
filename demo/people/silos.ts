import { siloOf } from '@shared/sdk/silo';
import { forbidden, notFound } from '../http/refusal';
import type { RouteName } from '../http/routes';
import type { Caller } from './caller';

/** Staff change the metrics of an exercise under the personal silo. */
const OPEN_TO_STAFF: ReadonlySet<RouteName> = new Set(['PATCH /api/v2/:ns/exercises/:id/metrics']);

/** A version-2 silo serves only callers of its own kind. */
export function assertSilo(route: RouteName, path: string, caller: Caller): void {
  const silo = /^\/api\/v2\/(staff|client|personal)\//.exec(path)?.[1];
  if (!silo) {
    if (route.includes('/:ns/')) throw notFound('Route');
    return;
  }
  const own = siloOf(caller.roles);
  if (own === silo || (own === 'staff' && OPEN_TO_STAFF.has(route))) return;
  throw forbidden(`The ${silo} routes do not serve this account`);
}
