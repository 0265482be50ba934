/*
 * Checks that a group picture is stored only if the account that began the upload is still signed
 * in when it ends. One test body runs for both cases: the bridge is stubbed, the button clicked,
 * and the conversation updates counted afterwards.
 */
import type { ConversationItem } from '@shared/chat/records';
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { useAuthStore } from '@/stores/auth-store';
import { stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { GroupPicture } from './group-picture';

signedIn();

it.each([
  ['stores a picture once it is uploaded', ACCOUNT.userId],
  ['stores no picture whose upload ends under another account', 'somebody-else'],
])('%s', async (_, signedInAfterwards) => {
  const chatUpdateConversation = vi.fn(async () => ({ success: true, data: {} }));
  const uploadViaServer = vi.fn(async () => {
    // Signs in again while the upload is still pending, so the component sees the account of the
    // case as soon as the result arrives.
    useAuthStore.getState().setAuth({ ...ACCOUNT, userId: signedInAfterwards });
    return { success: true, data: { url: '/media/1' } };
  });
  stubBridge({
    selectFile: async () => ({ success: true, data: ['team.png'] }),
    uploadViaServer,
    chatUpdateConversation,
  });
  const group = { id: 'c', title: 'Team', isGroup: true } as ConversationItem;
  render(<GroupPicture conversation={group} />, { wrapper: withCache().wrapper });
  fireEvent.click(screen.getByText(i18n.t('chat.groupInfo.changePicture')));
  await vi.waitFor(() => expect(uploadViaServer).toHaveBeenCalled());
  // The button is enabled again once nothing is running. Without this wait the empty call list of
  // the second case could pass too early.
  await vi.waitFor(() => expect(screen.getByRole('button')).toBeEnabled());
  expect(chatUpdateConversation.mock.calls).toEqual(
    signedInAfterwards === ACCOUNT.userId ? [['c', { group_avatar_url: '/media/1' }]] : [],
  );
});
