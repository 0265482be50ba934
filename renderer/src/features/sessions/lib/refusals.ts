import { asRecord } from '@shared/core/guards';
import { i18n } from '@/i18n';
import { friendlyError } from '@/lib/friendly-error';

const REFUSALS = [
  [/still syncing/, 'syncing'],
  [/changed\. Reopen/, 'changed'],
  [/different workout exception/, 'exception'],
  [/Conflicting load units/, 'loadUnits'],
  [/No editable linked plan exercise/, 'unlinked'],
] as const;

/** `friendlyError`, with messages of their own for the refusals that a trainer can act on. */
export function refusalText(error: unknown): string {
  const { message, status } = asRecord(error);
  const known =
    status === 409 ? 'changed' : REFUSALS.find(([pattern]) => pattern.test(String(message)))?.[1];
  return known ? i18n.t(`workouts.refusals.${known}`) : friendlyError(error);
}
