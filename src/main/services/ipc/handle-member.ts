import type { BridgeMember } from '@shared/bridge-members/member';
import { desktop } from '../../platform/current';
import type { RequestSender } from '../../platform/desktop';
import { measuredIpcHandle } from './measured-ipc-handle';

/** Pages are not trusted, so arguments arrive unknown; the answer must be the member's own. */
export type MemberHandler<Answer> = (
  sender: RequestSender,
  ...args: unknown[]
) => Answer | Promise<Answer>;

/**
 * Serves a request member of `desktopApi`: `handleMember(bridgeMembers.getSession, …)`. Takes the
 * place of an earlier handler, so that a family can register again at any time.
 */
export function handleMember<Args extends readonly unknown[], Answer>(
  member: BridgeMember<'request', (...args: Args) => Promise<Answer>>,
  handler: MemberHandler<NoInfer<Answer>>,
): void {
  desktop().requests.removeHandler(member.channel);
  measuredIpcHandle(member.channel, handler);
}
