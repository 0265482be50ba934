/*
 * Registers one AI channel and turns whatever its action does into an answer. The sender is
 * checked first, then the action runs, and an error from either goes through the caller's
 * `failure`, so the page gets a response instead of a rejected call.
 */
import { requireAi } from '@shared/ai/ai-error';
import type { RequestMember } from '@shared/bridge/member';
import type { IpcFailure } from '@shared/core/ipc-response';
import { desktop } from '../../../platform/current';
import type { RequestSender } from '../../../platform/desktop';
import { measuredIpcHandle } from '../measured-ipc-handle';
import { isTrustedSender, type OwnPage } from '../trusted-sender';

/**
 * `Data` is inferred from the member alone; `NoInfer` makes the action fit it.
 */
export type Member<Data> = Pick<RequestMember<never, Data, false>, 'channel' | 'call'>;
export type Action<Data> = (args: unknown[], sender: OwnPage) => Data | Promise<Data>;

function trustedSender(sender: RequestSender): OwnPage {
  requireAi(isTrustedSender(sender), 'scope_denied', 'Ungültige App-Anfrage.');
  return sender;
}

/**
 * Not a `BaseIpcHandler`: these channels have their own order of checks, and their failures are
 * sentences that the page shows as they are.
 */
export function serveChannel<Data>(
  { channel }: Member<Data>,
  action: Action<NoInfer<Data>>,
  failure: (error: unknown) => IpcFailure,
): void {
  // Lets the same channel be registered again.
  desktop().requests.removeHandler(channel);
  measuredIpcHandle(channel, async (sender, ...args) => {
    try {
      // The `await` keeps a rejected promise inside this `try`.
      const data = await action(args, trustedSender(sender));
      // An undefined result leaves `data` out, while null is sent as null.
      return data === undefined ? { success: true } : { success: true, data };
    } catch (error) {
      return failure(error);
    }
  });
}
