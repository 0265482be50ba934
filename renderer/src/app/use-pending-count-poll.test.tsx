/*
 * Checks that a video comment which couldn't be sent is counted as pending wherever the count is
 * shown. The comment goes through the real annotation store, and the poll then carries its count
 * into the sync store, from which the status bar and the settings read.
 */
import { render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { annotationsOfClip } from '@/features/session-review/lib/account-annotations';
import { markOfDraft } from '@/features/session-review/lib/video-marks';
import { SyncSettings } from '@/features/settings/components/sync-settings';
import { openAccountStorage } from '@/stores/account-storage';
import { ok, stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { StatusBar } from './shell/status-bar';
import { usePendingCountPoll } from './use-pending-count-poll';

signedIn();

function Screens() {
  usePendingCountPoll(true);
  return (
    <>
      <StatusBar />
      <SyncSettings />
    </>
  );
}

it('counts a comment on a video that waits for a connection, on every screen', async () => {
  stubBridge({
    videoAnnotationsPut: async () => ({ success: false, error: 'Offline' }),
    videoAnnotationsList: async () => ok({ annotations: [] }),
    // The main process reports an empty queue, so the expected count is 0 + 1, with the 1 coming
    // from the page's own storage.
    getMutationQueueCount: async () => ok({ total: 0, bySource: {}, perTable: {} }),
  });
  openAccountStorage(ACCOUNT.userId, {});
  const clip = annotationsOfClip(ACCOUNT.userId, 'clip');
  await clip.start();
  clip.add(markOfDraft({ type: 'comment', text: 'Knee', timestampMs: 0 }, 'clip'));
  // The stub refuses the upload, which leaves the comment waiting.
  await clip.sync();
  clip.stop();

  render(<Screens />, withCache());
  expect(await screen.findAllByText('1 Änderung ausstehend')).toHaveLength(2);
});
