import { asRecord } from '@shared/core/guards';
import type { TFunction } from 'i18next';
import { i18n } from '@/i18n';
import { friendlyError } from '@/lib/friendly-error';

const REFUSALS = [
  [/still syncing/, 'syncing'],
  [/changed\. Reopen/, 'changed'],
  [/different workout exception/, 'exception'],
  [/Conflicting workout day overrides/, 'twoExceptions'],
  [/Conflicting load units/, 'loadUnits'],
  [/No editable linked plan exercise/, 'unlinked'],
  [/does not ask for this exercise again/, 'over'],
] as const;

function refusalOf(error: unknown) {
  const { message, status } = asRecord(error);
  return status === 409
    ? 'changed'
    : REFUSALS.find(([pattern]) => pattern.test(String(message)))?.[1];
}

/** What was edited has a newer version, on which the edit can be tried again. */
export const isOutdatedRefusal = (error: unknown): boolean => refusalOf(error) === 'changed';

/** The others are facts about the plan: asked again, it gives the same answer. */
const canPass = (error: unknown): boolean =>
  [undefined, 'syncing', 'changed'].includes(refusalOf(error));

/** For an `ErrorState`: why something could not be read, with a second try where that may help. */
export const refusedRead = ({ error, refetch }: { error: unknown; refetch: () => unknown }) => ({
  message: refusalText(error),
  ...(canPass(error) && { onRetry: refetch }),
});

/** `friendlyError`, with messages of their own for the refusals that a trainer can act on. */
export function refusalText(error: unknown, t: TFunction = i18n.t): string {
  const known = refusalOf(error);
  return known ? t(`workouts.refusals.${known}`) : friendlyError(error, t);
}
