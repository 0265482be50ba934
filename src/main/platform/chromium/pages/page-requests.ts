import { logger } from '@main/logger';
import type { BridgeToMain, MainToBridge } from '@shared/bridge-wire';
import { failureText } from '@shared/failure-text';
import { isMissingHandler } from '@shared/missing-handler';
import type { RequestSender } from '../../desktop';
import type { RequestDesk } from '../../request-desk';

/** Takes to the desk what a page's bridge has sent, and the answer back. */
export async function serveBridge(
  desk: RequestDesk,
  message: BridgeToMain,
  sender: RequestSender,
  reply: (message: MainToBridge) => void,
): Promise<void> {
  const { channel, args } = message;
  if (message.kind === 'send') return desk.hear(sender, channel, args);
  const { id } = message;
  try {
    reply({ kind: 'answer', id, value: await desk.answer(sender, channel, args) });
  } catch (error) {
    if (!isMissingHandler(error)) {
      logger.warn(`[Desktop] The request "${channel}" failed:`, error);
    }
    reply({ kind: 'refusal', id, message: failureText(error) });
  }
}
