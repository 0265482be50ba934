/*
 * Walks the page through the stages of a first synchronisation and checks what an empty list and
 * the status bar say at each one. A stubbed bridge holds the status, and each report changes it
 * and signals the page, which then asks for it.
 */
import { act, render, screen } from '@testing-library/react';
import { expect, it, onTestFinished } from 'vitest';
import { EmptyState } from '@/components/ui';
import { i18n } from '@/i18n';
import { createQueryClient } from '@/lib/query/query-client';
import { QueryClientProvider } from '@/lib/query/view-query';
import { stubBridge } from '@/test/page-bridge';
import { followSyncStatus } from './follow-sync-status';
import { StatusBar } from './shell/status-bar';

it('calls nothing empty before the main process reports a whole mirror', async () => {
  let status = { initialSyncComplete: false, missingTables: ['tasks'], isSyncing: true };
  const page = stubBridge({ getSyncStatus: async () => ({ success: true, data: status }) });
  // Registers the release that followSyncStatus returns, so that the subscription ends with the
  // test, even a failing one.
  onTestFinished(followSyncStatus());
  const report = (next: Partial<typeof status>) => {
    // Replaced before the signal is sent, since the signal carries no status and the page fetches
    // whatever stands here. Fields that a report leaves out keep their last value.
    status = { ...status, ...next };
    return act(async () => page.send('onSyncStatusChanged'));
  };
  render(
    <QueryClientProvider client={createQueryClient()}>
      <EmptyState title="No tasks" />
      <StatusBar />
    </QueryClientProvider>,
  );
  const firstSync = i18n.t('common.initialSync');

  await report({ initialSyncComplete: false, isSyncing: true });
  // The list may still fill up, so it shows that it is loading and does not claim to be empty.
  expect(screen.queryByText('No tasks')).toBeNull();
  expect(screen.getByText(i18n.t('common.loading'))).toBeVisible();
  expect(screen.getByText(firstSync)).toBeVisible();
  expect(screen.getByText(i18n.t('common.syncing'))).toBeVisible();

  // The server has gone away: nothing runs, but nothing is complete either.
  await report({ initialSyncComplete: false, isSyncing: false });
  expect(screen.queryByText(i18n.t('common.syncing'))).toBeNull();
  expect(screen.queryByText('No tasks')).toBeNull();
  expect(screen.getByText(firstSync)).toBeVisible();

  // The server failed on a table, which the next pass brings.
  await report({ initialSyncComplete: true });
  // The first pass counts as complete, but "tasks" is still missing, so the page treats the mirror
  // as unfinished.
  expect(screen.queryByText('No tasks')).toBeNull();
  expect(screen.getByText(firstSync)).toBeVisible();

  await report({ missingTables: [] });
  expect(screen.getByText('No tasks')).toBeVisible();
  expect(screen.queryByText(firstSync)).toBeNull();
});
