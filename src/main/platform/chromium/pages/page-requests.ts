/*
 * Turns the outcome of a bridge message into its reply: a returned value into `result`, an error
 * into `refusal`, both under the `id` of the request.
 */
import { logger } from '@main/logger';
import { isMissingHandler } from '@shared/bridge/missing-handler';
import type { BridgeToMain, MainToBridge } from '@shared/bridge/wire';
import { failureText } from '@shared/core/failure-text';
import type { RequestSender } from '../../desktop';
import type { RequestRouter } from '../../request-router';

/** Forwards a page's bridge requests to the router, and the responses back. */
export async function serveBridge(
  router: RequestRouter,
  message: BridgeToMain,
  sender: RequestSender,
  reply: (message: MainToBridge) => void,
): Promise<void> {
  const { channel, args } = message;
  // A `send` has no reply, so it leaves before the `try`.
  if (message.kind === 'send') return router.hear(sender, channel, args);
  const { id } = message;
  try {
    reply({ kind: 'result', id, value: await router.dispatch(sender, channel, args) });
  } catch (error) {
    // The page is refused either way; a missing handler is merely kept out of the log.
    if (!isMissingHandler(error)) {
      logger.warn(`[Desktop] The request "${channel}" failed:`, error);
    }
    reply({ kind: 'refusal', id, message: failureText(error) });
  }
}
