import { instantOf, isLater } from '../../../persistence/store/instants';

/** The latest of some instants, written as a stamp; invalid ones are ignored. */
export const latestStamp = (...instants: readonly number[]): string =>
  new Date(Math.max(...instants.filter((instant) => !Number.isNaN(instant)))).toISOString();

/** The later of two stamps. */
export const latest = (a: string | undefined, b: string | undefined): string | undefined =>
  b === undefined || isLater(a, b) ? a : b;

/**
 * The stamp of an edit: when it was made, but always after the version that it changes. A clock that
 * runs behind the server's would otherwise make every such edit the older one.
 */
export const stampAfter = (made: unknown, seen: unknown): string =>
  latestStamp(instantOf(made), instantOf(seen) + 1);

/** The stamp with which the user's own fields go on top of the version that had won. */
export const reapplyStamp = (
  nowMs: number,
  serverUpdatedAt: unknown,
  localUpdatedAt: unknown,
): string => latestStamp(nowMs, instantOf(serverUpdatedAt) + 1000, instantOf(localUpdatedAt) + 1);
