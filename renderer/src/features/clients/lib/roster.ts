/*
 * Works out which trainers, invitation and page selection the client list shows. It keeps no
 * state: a toggle returns a new set.
 */
import type { ClientRosterTrainer } from '@shared/clients/roster';

/**
 * With five other trainers and a `max` of 2, two are shown and the overflow is 3. Without a user
 * id nobody is left out.
 */
export function otherTrainerChips(
  trainers: readonly ClientRosterTrainer[],
  userId: string | undefined,
  max = 2,
) {
  const all = trainers.filter(({ id }) => id !== userId);
  return { all, shown: all.slice(0, max), overflow: Math.max(0, all.length - max) };
}

/** `clientCount` is the company's count before any filter. */
export const shouldShowInviteFirstClientHero = (roster: {
  canInvite: boolean;
  isLoading: boolean;
  hasError: boolean;
  clientCount: number;
}): boolean =>
  roster.canInvite && !roster.isLoading && !roster.hasError && roster.clientCount === 0;

/**
 * The length check is needed because `every` is true of an empty list.
 */
export const isRosterPageSelected = (
  selection: ReadonlySet<string>,
  pageIds: readonly string[],
): boolean => pageIds.length > 0 && pageIds.every((id) => selection.has(id));

/** Whatever was selected on other pages stays. */
export const toggleRosterPageSelection = (
  selection: ReadonlySet<string>,
  pageIds: readonly string[],
): ReadonlySet<string> =>
  new Set(
    isRosterPageSelected(selection, pageIds)
      ? [...selection].filter((id) => !pageIds.includes(id))
      : [...selection, ...pageIds],
  );
