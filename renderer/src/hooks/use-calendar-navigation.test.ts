/*
 * Tests how `useCalendarNavigation` finds the day requested for its client, contract and panel.
 * Requests go through the real store, and only the contract lookup is replaced, so `TARGET`
 * matches what `diary` renders unless a test overrides a field.
 */
import { act, renderHook } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { useAuthStore } from '@/stores/auth-store';
import { useCalendarNavigationStore } from '@/stores/calendar-navigation-store';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { useCalendarNavigation } from './use-calendar-navigation';

vi.mock('./use-client-contract-id', () => ({
  useClientContractId: () => ({ contractId: 'contract' }),
}));

const TARGET = {
  clientId: 'client',
  contractId: 'contract',
  panelId: 'nutritionDiary',
  date: '2026-03-02',
  sourceId: 'entry',
};
const request = (other = {}) =>
  act(() => useCalendarNavigationStore.getState().request({ ...TARGET, ...other }));
const diary = () => renderHook(() => useCalendarNavigation('client', 'nutritionDiary')).result;

signedIn();
// The store outlives a test, and a request left in it could be picked up by the next one.
beforeEach(() => useCalendarNavigationStore.setState({ intents: {} }));

it('hands over the day until cleared, with a new scope for each request', () => {
  const panel = diary();
  request();
  const { navigation, scope } = panel.current;
  expect(navigation).toMatchObject(TARGET);
  // The same target again, so the new scope comes from the request and not from a changed day.
  request();
  expect(panel.current.scope).not.toBe(scope);
  act(panel.current.clear);
  expect(panel.current.navigation).toBeUndefined();
});

it.each(['clientId', 'contractId', 'panelId'])('ignores a request for another %s', (field) => {
  request({ [field]: 'other' });
  expect(diary().current.navigation).toBeUndefined();
});

it('forgets a request when the same person signs out and in again', () => {
  request();
  // The account is the same before and after, so comparing user ids alone would not drop the
  // request.
  useAuthStore.getState().clearAuth();
  useAuthStore.getState().setAuth(ACCOUNT);
  expect(diary().current.navigation).toBeUndefined();
});
