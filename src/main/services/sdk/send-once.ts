import { isSameJson } from '@shared/core/canonical-json';
import { asRecord } from '@shared/core/guards';
import { logger } from '../../logger';
import { mainSdkService } from './main-sdk-service';
import { leftNoTrace } from './offline/server/failures';

/**
 * Looks on the server for what a write has made there. What somebody has ended since doesn't count: who
 * sends the same again wants another.
 */
type Find<T> = () => Promise<T | undefined>;

/** For lists that don't say who has made what, or when: one with the same values does as well. */
export const hasValues =
  (wanted: object) =>
  (known: object): boolean =>
    Object.entries(wanted).every(
      ([name, value]) => value === undefined || isSameJson(value, asRecord(known)[name]),
    );

/** Writes whose responses were lost. Each still looks for what it, and nobody else, has made. */
const unanswered = new Map<string, Find<unknown>>();

export const forgetUnanswered = (): void => unanswered.clear();

/**
 * Sends a write that the server would carry out twice. When the response is lost, `find` decides
 * whether it has worked, and again before the user's next attempt at the same.
 */
export async function sendOnce<T>(
  write: readonly unknown[],
  send: () => Promise<T>,
  find: Find<T>,
): Promise<T> {
  const key = JSON.stringify([mainSdkService.getUserId(), ...write]);
  const earlier = unanswered.get(key) as Find<T> | undefined;
  const made = await earlier?.();
  if (made !== undefined) return settled(key, made);
  try {
    return settled(key, await send());
  } catch (error) {
    if (leftNoTrace(error)) throw error;
    const findAny = async () => (await earlier?.()) ?? find();
    unanswered.set(key, findAny);
    const found = await findAny().catch((cause) => {
      logger.warn('[SDK] Could not find out whether a write has worked:', cause);
      return undefined;
    });
    if (found === undefined) throw error;
    return settled(key, found);
  }
}

function settled<T>(key: string, result: T): T {
  unanswered.delete(key);
  return result;
}
