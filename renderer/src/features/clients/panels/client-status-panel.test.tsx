/*
 * Renders the status panel with stubbed data at a fixed time and checks whose calendar each “days
 * since” figure follows. The note, the message and the workout share one instant and one supplied
 * count of 1, so a differing result can only come from how the panel treats them.
 */
import { render, screen } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { useLookupStore } from '@/stores/lookup-store';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { ClientStatusPanel } from './client-status-panel';

signedIn();
// Puts the real clock back, so that the fixed date doesn't reach a later test.
afterEach(() => vi.useRealTimers());

it("counts since a note on the trainer's days, and since a workout on the client's", async () => {
  // Only `Date` is faked. The timers stay real, because `findByText` below needs them to poll.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.parse('2026-01-20T12:00:00Z') });
  // Still the evening before in Honolulu.
  const thisMorning = '2026-01-20T08:00:00Z';
  // 08:00 UTC is 22:00 on 19 January in Honolulu, hence the count of 1. A machine in a zone from
  // UTC−8 to UTC+11 has 20 January both then and at noon UTC, so the panel must work out 0 for
  // note and message and ignore their count of 1.
  const highlights = {
    risks: [],
    workout: {
      summary: { daysSinceLastWorkout: 1, lastWorkoutDate: thisMorning },
      patterns: {},
      volume: { avgVolumePerSession: { current: 0, previous: 0 } },
    },
    goals: { summary: {}, progress: {} },
    progress: { summary: { isWithheld: true } },
    communication: {
      notes: { lastNoteDate: thisMorning, daysSinceLastNote: 1 },
      messages: { lastMessageDate: thisMorning, daysSinceLastMessage: 1 },
    },
  };
  stubBridge({
    getClientContracts: async () => ok([]),
    getClientHighlights: async () => ok(highlights),
  });
  vi.stubGlobal('api', { entity: () => ({ get: async () => ok(null) }) });
  const profile = { id: 'client', timezone: 'Pacific/Honolulu' };
  useLookupStore.setState({ profiles: new Map([['client', profile]]) });
  render(<ClientStatusPanel clientId="client" />, { wrapper: withCache().wrapper });

  // The figures appear only once the highlights have loaded. After this wait the other rows are
  // there too and can be read synchronously.
  await screen.findByText('Letzte Notiz');
  // The value is the `dd` that directly follows the label's `dt`.
  const figure = (name: string) => screen.getByText(name).nextElementSibling;
  expect(figure('Letzte Notiz')).toHaveTextContent('Heute');
  expect(figure('Direktchat mit dir')).toHaveTextContent('Heute');
  expect(figure('Zuletzt eingetragen')).toHaveTextContent('Gestern');
});
