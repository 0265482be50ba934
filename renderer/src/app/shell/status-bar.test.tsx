import { render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { useSyncStore } from '@/stores/sync-store';
import { stubBridge } from '@/test/page-bridge';
import { withCache } from '@/test/with-cache';
import { StatusBar } from './status-bar';

it('counts each change once: it waits, or was parked for the user to decide', () => {
  useSyncStore.getState().setPendingCount(3, 1);
  stubBridge();
  render(<StatusBar />, withCache());
  expect(screen.getByText('2 Änderungen ausstehend')).toBeDefined();
  expect(screen.getByText('1 Änderung nicht gesendet')).toBeDefined();
});
