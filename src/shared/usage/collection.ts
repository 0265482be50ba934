/** When usage is collected, and how time is counted. */
import type { FlavorId } from '../brand/brands';

/** A pause this long begins a new session. */
export const USAGE_SESSION_GAP_MS = 30 * 60_000;

/** Without input for this long, the user counts as away. */
export const USAGE_IDLE_LIMIT_S = 60;

/** The most active time that one event reports. */
export const USAGE_MAX_DURATION_MS = 5 * 60_000;

export const productUsageAllowed = (
  flavor: FlavorId,
  packaged: boolean,
  enabled: boolean,
): boolean => flavor === 'quorvandel' && packaged && enabled;
