/** What the lower layers report to the usage tracker, which they must not import. */
import type { Release } from '@shared/core/release';
import type { UsageEventName, UsageEventProps } from '@shared/usage/catalogue';
import type { UsageSignal } from '@shared/usage/signals';
import { Emitter } from '../../platform/emitter';

const events = new Emitter<{ signal: UsageSignal; left: undefined }>();
let actor: string | null = null;

export const actorScopeOf = (userId: string | undefined, companyId: string | null | undefined) =>
  JSON.stringify([userId, companyId || null]);

/** The user and company that events belong to; null while nobody is signed in. */
export const usageActor = (): string | null => actor;

function setActor(next: string | null): void {
  const hasLeft = actor !== null && actor !== next;
  actor = next;
  if (hasLeft) events.emit('left', undefined);
}

export const usageAuthScope = (userId: string, companyId: string | null): void =>
  setActor(actorScopeOf(userId, companyId));

export const usageAuthLogout = (): void => setActor(null);

/** Not for the first actor of a run, whose events of the last run are still to be sent. */
export const onUsageActorChange = (listener: () => void): Release => events.on('left', listener);

export const registerMainUsageSink = (sink: (signal: UsageSignal) => void): Release =>
  events.on('signal', sink);

export function reportMainUsageFeature<Name extends UsageEventName>(
  name: Name,
  props?: UsageEventProps<Name>,
): void {
  events.emit('signal', { kind: 'feature', name, props });
}

export const reportSignIn = (method: 'password' | 'otp' | 'magic_link'): void =>
  reportMainUsageFeature('sign_in', { method });
