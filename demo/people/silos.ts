import { siloOf } from '@shared/sdk/silo';
import { forbidden, notFound } from '../http/refusal';
import type { RouteName } from '../http/routes';
import type { Caller } from './caller';

/** Under the personal silo, staff change an exercise's metrics and keep their own programs. */
const isOpenToStaff = (route: RouteName): boolean =>
  route === 'PATCH /api/v2/:ns/exercises/:id/metrics' || route.includes('/personal/program-');

/** A version-2 silo serves only callers of its own kind. */
export function assertSilo(route: RouteName, path: string, caller: Caller): void {
  const silo = /^\/api\/v2\/(staff|client|personal)\//.exec(path)?.[1];
  if (!silo) {
    if (route.includes('/:ns/')) throw notFound('Route');
    return;
  }
  const own = siloOf(caller.roles);
  if (own === silo || (own === 'staff' && isOpenToStaff(route))) return;
  throw forbidden(`The ${silo} routes do not serve this account`);
}
