import { BRAND_CONFIG } from '@shared/brand/brand-config';
import { desktop } from '../platform/current';
import type { IncomingAccount } from '../services/sdk/auth/sdk-auth-service';
import { countPendingWork } from './pending-work';

export type AccountSwitchDecision =
  'same-account' | 'declined' | 'switched' | 'foreign-mirror-cleared' | 'fresh';

export interface AccountSwitchDependencies {
  signedInUserId(): string | null;
  signedInEmail(): string | null;
  /** Whose data the local mirror holds. */
  mirrorOwnerId(): string | null;
  confirm(from: { email: string | null }, to: { email: string }): Promise<boolean>;
  /** Ends the current account and removes its data from this machine. */
  teardown(): Promise<void>;
}

/**
 * Decides whether an account signing in by a link may replace the current one. True: its session
 * can be stored, and nothing of another account is left.
 */
export function createAccountSwitchGuard(
  deps: AccountSwitchDependencies,
  onDecision: (decision: AccountSwitchDecision) => void = () => {},
): (incoming: IncomingAccount) => Promise<boolean> {
  const decide = async ({ userId, email }: IncomingAccount): Promise<AccountSwitchDecision> => {
    const signedIn = deps.signedInUserId();
    if (signedIn === userId) return 'same-account';
    if (signedIn) {
      if (!(await deps.confirm({ email: deps.signedInEmail() }, { email }))) return 'declined';
      await deps.teardown();
      return 'switched';
    }
    const owner = deps.mirrorOwnerId();
    if (!owner || owner === userId) return 'fresh';
    await deps.teardown();
    return 'foreign-mirror-cleared';
  };
  return async (incoming) => {
    const decision = await decide(incoming);
    onDecision(decision);
    return decision !== 'declined';
  };
}

function unsentLine(count: number): string {
  if (count === 1) return '1 noch nicht gesendete Änderung geht dabei verloren.';
  const which = count > 1 ? `${count} noch nicht gesendete` : 'Noch nicht synchronisierte';
  return `${which} Änderungen gehen dabei verloren.`;
}

/** Asks the user, and explains what the switch would lose. */
export async function confirmAccountSwitch(
  from: { readonly email: string | null },
  to: { readonly email: string },
): Promise<boolean> {
  const { dialogs, windows } = desktop();
  const parent = windows.focused() ?? windows.all()[0];
  const answer = await dialogs.message({
    language: 'de',
    type: 'warning',
    title: BRAND_CONFIG.appName,
    message: `Du bist als ${from.email ?? 'einem anderen Konto'} angemeldet. Mit diesem Link zu ${to.email} wechseln?`,
    detail: `Beim Wechsel wirst du abgemeldet und die lokalen Daten dieses Kontos werden von diesem Gerät entfernt. ${unsentLine(countPendingWork().total)} Wenn du diesen Link nicht selbst angefordert hast, brich ab.`,
    buttons: ['Abbrechen', 'Konto wechseln'],
    defaultIndex: 0,
    cancelIndex: 0,
    ...(parent && { parent }),
  });
  return answer === 1;
}
