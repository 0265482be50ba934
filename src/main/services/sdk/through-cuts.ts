import { isConnectionLifecycleError } from '@shared/sdk/transport-noise';
import { leftNoTrace } from './offline/server/failures';
import { isTimeout } from './server-call';

const ATTEMPTS = 3;

/** The connection was there and broke off: on a train the next one may already be up. */
const isCut = (error: unknown): boolean =>
  isConnectionLifecycleError(error) && !leftNoTrace(error) && !isTimeout(error);

/** Repeats a request that breaks off half-way. For what may arrive twice and no queue can hold. */
export async function throughCuts<T>(request: () => Promise<T>): Promise<T> {
  for (let left = ATTEMPTS - 1; ; left -= 1) {
    try {
      return await request();
    } catch (error) {
      if (left === 0 || !isCut(error)) throw error;
    }
  }
}
