import { requireAi } from '@shared/ai/ai-error';
import type { AiIdentity } from '@shared/ai/records';
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import { type Release, releaseAll } from '@shared/core/release';
import { hasStaffRole } from '@shared/sdk/staff-roles';
import { desktop } from '../../platform/current';
import { mainSdkService } from '../sdk/main-sdk-service';
import { aiValuesEqual } from './digests';

let isLocked = false;

/** No assistant is served while the screen is locked. */
export function followScreenLock(): Release {
  const { power } = desktop();
  const setLocked = (locked: boolean) => () => {
    isLocked = locked;
  };
  return releaseAll([
    power.on('lock', setLocked(true)),
    power.on('unlock', setLocked(false)),
    setLocked(false),
  ]);
}

export function assertUnlocked(): void {
  requireAi(!isLocked, 'app_locked', 'Entsperre die App.');
}

/** Ignores the lock: what a trainer has approved is written whole, and recorded, behind a locked screen, too. */
export function signedInIdentity(): AiIdentity {
  const actorId = mainSdkService.getUserId();
  const companyId = mainSdkService.getEffectiveTenantId();
  const roles = mainSdkService.getUserRoles();
  requireAi(
    mainSdkService.isAuthenticated() && actorId && companyId && hasStaffRole(roles),
    'unauthenticated',
    `Melde dich als Trainer in ${BRAND_CONFIG.appName} an.`,
  );
  // Sorted, so that a sign-in which lists the roles in another order is the same identity.
  return { actorId, companyId, roles: roles.toSorted(), brand: BRAND_CONFIG.flavorId };
}

export function aiIdentity(): AiIdentity {
  assertUnlocked();
  return signedInIdentity();
}

export const sameIdentity = (a: AiIdentity, b: AiIdentity): boolean => aiValuesEqual(a, b);

export function assertIdentity(captured: AiIdentity): void {
  requireAi(sameIdentity(captured, signedInIdentity()), 'context_changed', 'Konto geändert.');
}
