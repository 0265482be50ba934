/*
 * Checks which figures and times the status bar shows for given states of the sync store. The
 * texts are matched in German, and the store is shared by the tests, so each sets the fields it
 * relies on.
 */
import { act, render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { useSyncStore } from '@/stores/sync-store';
import { stubBridge } from '@/test/page-bridge';
import { withCache } from '@/test/with-cache';
import { StatusBar } from './status-bar';

it('says of when the data are while the server is away', () => {
  stubBridge();
  useSyncStore.getState().setSyncState({ mirrorAsOf: '2027-01-03T17:00:00+01:00' });
  render(<StatusBar />, withCache());
  expect(screen.queryByText(/^Daten vom/)).toBeNull();
  act(() => useSyncStore.getState().setOnline(false));
  expect(screen.getByText(/^Daten vom 03\.01\.2027/)).toBeDefined();
  // Puts the shared store back online for the tests that follow.
  act(() => useSyncStore.getState().setOnline(true));
});

it('counts each change once: it waits, or was parked for the user to decide', () => {
  // Three pending changes in all, one of them parked, so 3 - 1 = 2 are left waiting.
  useSyncStore.getState().setPendingCount(3, 1);
  stubBridge();
  render(<StatusBar />, withCache());
  expect(screen.getByText('2 Änderungen ausstehend')).toBeDefined();
  expect(screen.getByText('1 Änderung nicht gesendet')).toBeDefined();
});

it('counts what waits also while a pass hangs because the connection is lost', () => {
  // With isSyncing alone deciding, the spinner would take the place of the count here.
  useSyncStore.setState({ isOnline: false, isSyncing: true, pendingCount: 3, unsentCount: 0 });
  stubBridge();
  render(<StatusBar />, withCache());
  expect(screen.getByText('3 Änderungen ausstehend')).toBeDefined();
});
