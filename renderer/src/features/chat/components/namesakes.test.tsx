/*
 * Checks that the page for a new chat and the sidebar show an address beside a name only where two
 * people share it. Both screens get the same three people from a stubbed bridge, so one test body
 * serves them.
 */
import { render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { useLookupStore } from '@/stores/lookup-store';
import { ok, stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { NewChatPage } from '../pages/new-chat-page';
import { ChatSidebar } from './list/chat-sidebar';

signedIn();

/**
 * The first two names differ only in the case of one letter and must still count as the same. Ben
 * shares just the last name, which isn't enough.
 */
const PEOPLE = [
  { id: 'a', first_name: 'Anna', last_name: 'Krämer', email: 'anna@first.example' },
  { id: 'b', first_name: 'anna', last_name: 'Krämer', email: 'anna@second.example' },
  { id: 'c', first_name: 'Ben', last_name: 'Krämer', email: 'ben@first.example' },
];

it.each([
  ['a new chat', NewChatPage],
  ['the conversations', ChatSidebar],
])('tells two people of one name apart by their addresses in %s', async (_, Screen) => {
  useLookupStore.getState().updateProfiles(PEOPLE);
  stubBridge({
    chatGetClients: async () =>
      ok(PEOPLE.map(({ first_name, ...each }) => ({ ...each, name: `${first_name} Krämer` }))),
    chatGetAllConversations: async () =>
      ok(
        PEOPLE.map(({ id }) => {
          const participantIds = [ACCOUNT.userId, id];
          return { id, title: null, isGroup: false, isArchived: false, participantIds };
        }),
      ),
  });
  render(<Screen />, withCache());
  await screen.findByRole('button', { name: /^Anna Krämer.*anna@first/ });
  await screen.findByRole('button', { name: /^anna Krämer.*anna@second/ });
  // Looked for last, since before the list has loaded no address would be found anyway.
  expect(screen.queryByText('ben@first.example')).toBeNull();
});
