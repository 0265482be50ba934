/*
 * Plays two windows through entries in account storage and a lock named like one of them, then
 * expects only the words without a living lock to be offered.
 */
import { TYPED_WORDS } from '@shared/bridge/members/page-storage';
import { renderHook, waitFor } from '@testing-library/react';
import { expect, it } from 'vitest';
import { openAccountStorage } from '@/stores/account-storage';
import { useUnsavedWords } from '@/stores/unsaved-words';
import { stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { useTypedWords } from './use-typed-words';

signedIn();

it('offers what was typed in windows that have ended, and leaves the others theirs', async () => {
  const [lost, open] = [`${TYPED_WORDS}lost`, `${TYPED_WORDS}open`];
  const stored = { [lost]: '{"Halb":"Anna"}', [open]: '{"Noch":"Ben"}' };
  stubBridge();
  // Never settles, so the lock stays held and its entry is passed over.
  void navigator.locks.request(open, {}, () => new Promise(() => {}));
  openAccountStorage(ACCOUNT.userId, stored);
  renderHook(() => useTypedWords(true));
  await waitFor(() => expect([...useUnsavedWords.getState().keys()]).toEqual(['Halb']));
});
