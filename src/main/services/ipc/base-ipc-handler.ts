import type { BridgeMember } from '@shared/bridge/member';
import { memberNamed } from '@shared/bridge/member-names';
import { desktop } from '../../platform/current';
import type { RequestSender } from '../../platform/desktop';
import { accountContextChanged } from '../sdk/contracts-api-error';
import { captureIdentity } from '../sdk/identity-guard';
import { invalidRequest, labelled, Refusal, refuse, untrustedSender } from './failure';
import { measuredIpcHandle } from './measured-ipc-handle';
import type { Entry, RequestContext, RequestTable } from './request-table';
import { isSignInSender, isTrustedSender } from './trusted-sender';

type AnyEntry = Entry<unknown, unknown, unknown>;

/**
 * A family of requests. A subclass only fills in `requests`; this class checks the sender, the
 * account and the arguments, and builds the response. Handlers live as long as the process, so
 * they must not keep anything that belongs to an account.
 */
export abstract class BaseIpcHandler {
  abstract readonly requests: RequestTable;

  /** Replaces any earlier handlers of the family's requests. */
  registerHandlers(): void {
    // `RequestTable` has already matched each entry to its member.
    for (const [name, entry] of Object.entries(this.requests as Record<string, AnyEntry>)) {
      const member = memberNamed(name);
      const handle = (sender: RequestSender, ...raw: unknown[]) =>
        executeHandler(member, entry, () => runChecked(entry, sender, raw));
      if (member.kind === 'message') {
        desktop().requests.onMessage(member.channel, handle);
      } else {
        desktop().requests.removeHandler(member.channel);
        measuredIpcHandle(member.channel, handle);
      }
    }
  }
}

async function runChecked(entry: AnyEntry, sender: RequestSender, raw: readonly unknown[]) {
  const isOurs = isTrustedSender(sender) || (entry.open === true && isSignInSender(sender));
  if (!isOurs) refuse(untrustedSender);
  const identity = captureIdentity();
  const context: RequestContext = {
    ...sender,
    get account() {
      if (!identity.userId) throw new Error('Not authenticated');
      return { ...identity, userId: identity.userId };
    },
  };
  const run = async () => entry.run(parseArgs(entry.args, raw), context);
  if (entry.open) return run();
  const { isSame } = context.account;
  // Neither the result nor the error of one account may reach the next.
  return run().finally(() => {
    if (!isSame()) throw accountContextChanged();
  });
}

/** A message given in the schema, as in `z.string('Invalid id')`, replaces the standard one. */
function parseArgs(parser: AnyEntry['args'], raw: readonly unknown[]): unknown {
  if (!parser) return [];
  if (typeof parser === 'function') return parser(raw);
  const { success, data, error } = parser.safeParse(raw, { error: () => invalidRequest.error });
  return success ? data : refuse({ ...invalidRequest, error: error.issues[0]?.message });
}

/** A bare request has no envelope to fail in: it rejects, unless `failure` gives a fallback. */
async function executeHandler(
  { kind, channel, bare }: BridgeMember,
  { label, failure }: AnyEntry,
  operation: () => Promise<unknown>,
): Promise<unknown> {
  try {
    const data = await operation();
    if (bare) return data;
    return data === undefined ? { success: true } : { success: true, data };
  } catch (error) {
    if (bare && !failure) throw error;
    if (kind === 'request' && !bare && error instanceof Refusal) return error.response;
    return (failure ?? labelled(`[IPC] ${channel} failed:`))(error, label);
  }
}
