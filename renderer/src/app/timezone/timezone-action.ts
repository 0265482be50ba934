import { zonesBehaveIdentically } from '@/lib/timezones';

export interface TimezoneReconcileInput {
  readonly machineTimezone: string | undefined;
  readonly profileTimezone: string | null | undefined;
  readonly profileLoaded: boolean;
  readonly promptedThisSession: boolean;
  /** The machine zone for which the user has chosen to keep the profile's. */
  readonly dismissedForZone: string | null;
  readonly now?: Date;
}

export interface TimezoneMismatch {
  readonly machineTimezone: string;
  readonly profileTimezone: string;
}

export type TimezoneAction =
  | { readonly kind: 'none' }
  | { readonly kind: 'adopt'; readonly timezone: string }
  | ({ readonly kind: 'prompt' } & TimezoneMismatch);

export function decideTimezoneAction(input: TimezoneReconcileInput): TimezoneAction {
  const { machineTimezone } = input;
  // A row that hasn't synchronised yet is not an empty zone: adopting would overwrite a choice.
  if (!machineTimezone || !input.profileLoaded) return { kind: 'none' };
  const profileTimezone = input.profileTimezone?.trim();
  if (!profileTimezone) return { kind: 'adopt', timezone: machineTimezone };
  const isSettled =
    input.promptedThisSession ||
    input.dismissedForZone === machineTimezone ||
    zonesBehaveIdentically(profileTimezone, machineTimezone, input.now);
  return isSettled ? { kind: 'none' } : { kind: 'prompt', machineTimezone, profileTimezone };
}
