/** The server decides every group rule. These checks only spare it requests that can't succeed. */
import { activeMembersOf, userIdsOf } from '../chat/memberships';
import { chatErrorStatus } from '../chat/rest/chat-rest-error';
import { getChatRestService } from '../chat/rest/chat-rest-service';
import type { Account } from './account';
import { pruneStaleParticipant, refreshConversation } from './conversation-actions';

const chat = getChatRestService();

/** Returns the group's admins, of whom the user must be one. */
function requireAdmin({ userId }: Account, conversationId: string, action: string): string[] {
  // Throws before a request is made if the user isn't among the admins, so a returned list holds
  // at least the user.
  const admins = userIdsOf(
    activeMembersOf([conversationId]).filter(({ role }) => role === 'admin'),
  );
  if (!admins.includes(userId)) throw new Error(`Only group admins can ${action}`);
  return admins;
}

async function endMembership(account: Account, id: string, userId: string): Promise<void> {
  // A 403 counts as success only for users who end their own membership. Other errors go on to the
  // caller, and the local participant then stays.
  await chat.removeParticipant(id, userId).catch((error: unknown) => {
    // Who has left already may no longer name the group.
    if (userId !== account.userId || chatErrorStatus(error) !== 403) throw error;
  });
  // The account may have changed during the request, and the pruning below must not touch another
  // account's data.
  account.assertSame();
  pruneStaleParticipant(id, userId);
}

export async function addParticipant(account: Account, id: string, userId: string): Promise<void> {
  requireAdmin(account, id, 'add participants');
  await chat.addParticipant(id, userId);
  await refreshConversation(account, id);
}

export async function removeParticipant(
  account: Account,
  id: string,
  userId: string,
): Promise<void> {
  requireAdmin(account, id, 'remove participants');
  // Leaving has its own path because it needs no admin role.
  if (userId === account.userId) throw new Error('Use leaveGroup to remove yourself');
  await endMembership(account, id, userId);
}

export async function promoteToAdmin(account: Account, id: string, userId: string): Promise<void> {
  requireAdmin(account, id, 'promote members');
  await chat.promoteToAdmin(id, userId);
  await refreshConversation(account, id);
}

export async function demoteFromAdmin(account: Account, id: string, userId: string): Promise<void> {
  const admins = requireAdmin(account, id, 'demote members');
  // True only when the target is the sole admin, as the list is never empty here. With admins [A],
  // demoting A throws; with [A, B] it goes ahead. A target who is no admin passes too and is left
  // to the server.
  if (admins.every((admin) => admin === userId))
    throw new Error('Cannot demote the last remaining admin');
  await chat.demoteFromAdmin(id, userId);
  await refreshConversation(account, id);
}

/**
 * Skips the admin check, since members without that role may leave as well.
 */
export const leaveGroup = (account: Account, id: string): Promise<void> =>
  endMembership(account, id, account.userId);
