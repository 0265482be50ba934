/*
 * Checks that a video comment that couldn't be sent shows up as a pending change in the sync
 * settings. The comment takes the real path through the account's annotations, and the bridge stub
 * supplies the failure.
 */
import { render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { annotationsOfClip } from '@/features/session-review/lib/account-annotations';
import { markOfDraft } from '@/features/session-review/lib/video-marks';
import { showLanguage } from '@/i18n';
import { openAccountStorage } from '@/stores/account-storage';
import { ok, stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { SyncSettings } from './sync-settings';

signedIn();

it('counts a comment on a video that waits for a connection', async () => {
  // Sending fails while listing succeeds with nothing, so the comment exists on this device only.
  stubBridge({
    videoAnnotationsPut: async () => ({ success: false, error: 'Offline' }),
    videoAnnotationsList: async () => ok({ annotations: [] }),
  });
  await openAccountStorage(ACCOUNT.userId);
  const clip = annotationsOfClip(ACCOUNT.userId, 'clip');
  await clip.start();
  clip.add(markOfDraft({ type: 'comment', text: 'Knee', timestampMs: 0 }, 'clip'));
  await clip.sync();
  clip.stop();

  await showLanguage('en');
  render(<SyncSettings />, withCache());
  screen.getByText('1 change pending');
  // Guards against the idle text appearing in place of the backlog.
  expect(screen.queryByText('No changes are waiting to be sent')).toBeNull();
});
