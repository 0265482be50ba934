/*
 * Exercises the object from `createDesktopApi` against a recording shell. Calls made through the
 * API show up in the shell's `requests`, `messages` and `subscriptions`, while `answers` and
 * `emit` play the other side. Beyond plain forwarding, the tests fix which channels must stay out
 * of reach and how performance batches are filtered before they are sent.
 */
import type { DesktopApi } from '@shared/bridge/bridge-members';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { createDesktopApi } from './desktop-api';
import { StandInShell } from './testing/stand-in-shell';

let shell: StandInShell;
let api: DesktopApi;

beforeEach(() => {
  shell = new StandInShell();
  api = createDesktopApi(shell) as unknown as DesktopApi;
});
// The heap test installs a fake clock, which would otherwise stay in force for later tests.
afterEach(() => vi.useRealTimers());

/** Every function of the object, nested ones included. */
const functionsOf = (value: object): ((...args: unknown[]) => unknown)[] =>
  Object.values(value).flatMap((member) => {
    // Nested groups such as `api.ai.chat` are walked recursively, while plain values such as
    // strings contribute nothing.
    if (typeof member === 'function') return [member];
    return typeof member === 'object' && member !== null ? functionsOf(member) : [];
  });

it('sends exactly the arguments given and returns the response unchanged', async () => {
  shell.answers['get-language'] = 'de';
  expect(await api.getLanguage()).toBe('de');
  await api.getTrainerClients();
  await api.ai.chat.cancel('context');
  api.setLanguage('en');
  expect(shell.requests).toEqual([
    ['get-language'],
    ['contracts:getTrainerClients'],
    ['ai:chat:cancel', 'context'],
  ]);
  expect(shell.messages).toEqual([['set-language', 'en']]);
});

it('has no member that leads to the session token or around the entity lists', () => {
  for (const call of functionsOf(api)) {
    try {
      // The arguments suit several kinds of member at once: a request or message forwards them,
      // and a topic takes the first as its name and the second as its listener.
      call('chatMessages', () => undefined);
    } catch {
      // Some members need a proper argument; what they'd reach is recorded before.
    }
  }
  const reached = [...shell.requests, ...shell.messages].map(([channel]) => channel);
  // Guards the two filters below, which would also pass on an empty list if the walk found no
  // functions.
  expect(reached.length).toBeGreaterThan(300);
  expect(reached.filter((channel) => /^sdk:(?!isAuthenticated)/.test(channel))).toEqual([]);
  // Catches `chatMessages:` and names with an underscore before the first colon:
  // `client_notes:get` would match, but `mutation-queue:load` doesn't, because a hyphen is not a
  // word character.
  expect(reached.filter((channel) => /^(chatMessages|[a-z]\w+_\w+):/.test(channel))).toEqual([]);
});

it("passes only the payload to an event's callback", () => {
  const changes = vi.fn();
  const states = vi.fn();
  const stopChanges = api.onSyncChanges('client_notes', changes);
  const stopStates = api.onWindowStateChange(states);
  shell.emit('sync:changes:client_notes', { deletes: ['a'] });
  shell.emit('sync:changes:tasks', { deletes: ['b'] });
  shell.emit('window-unmaximized');
  expect(changes.mock.calls).toEqual([[{ deletes: ['a'] }]]);
  expect(states.mock.calls).toEqual([['unmaximized']]);
  // The window listener holds two subscriptions, one for each state, so its single stop function
  // has to release both for the list to end up empty.
  stopChanges();
  stopStates();
  expect(shell.subscriptions).toEqual([]);
});

it('presents the bare mutation queue as an envelope', async () => {
  shell.answers['mutation-queue:load'] = [{ id: 'a' }];
  expect(await api.mutationQueueLoad()).toEqual({ success: true, data: [{ id: 'a' }] });
});

describe('performance batches', () => {
  const sample = { operation: 'ui.longtask' as const, durationMs: 61.239, metadata: {} };
  const batch = { version: 1 as const, heartbeat: true, visible: true, samples: [sample] };

  it('keeps only catalogue values', () => {
    // Each field shows a different outcome: `table` passes unchanged, the free text in `phase` and
    // the unknown key `note` are dropped, and `count` is cut from 2.9 to 2. The duration is
    // rounded to two decimals, from 61.239 to 61.24.
    const metadata = { table: 'client_notes', phase: 'my diary', count: 2.9, note: 'Anna' };
    api.desktopPerformanceSignal({ ...batch, samples: [{ ...sample, metadata }] });
    expect(shell.messages).toEqual([
      [
        'performance:signal',
        {
          ...batch,
          samples: [
            {
              operation: 'ui.longtask',
              durationMs: 61.24,
              metadata: { table: 'client_notes', count: 2 },
            },
          ],
        },
      ],
    ]);
  });

  // A batch is accepted or dropped as a whole: in the duration case the valid first sample is lost
  // along with the one of 600,001 ms.
  it.each([
    ['another version', { ...batch, version: 2 }],
    ['33 samples', { ...batch, samples: Array(33).fill(sample) }],
    ['too long a duration', { ...batch, samples: [sample, { ...sample, durationMs: 600_001 }] }],
    ['an operation of others', { ...batch, samples: [{ ...sample, operation: 'ipc.request' }] }],
    ['no record at all', null],
  ])('drops a batch with %s', (_case, bad) => {
    api.desktopPerformanceSignal(bad as typeof batch);
    expect(shell.messages).toEqual([]);
  });

  it('adds its own heap reading, never the one of the page, at most every 15 seconds', async () => {
    vi.useFakeTimers();
    shell.heapReading = { usedBytes: 10, totalBytes: 20 };
    const signal = () =>
      api.desktopPerformanceSignal({ ...batch, heap: { usedBytes: 1, totalBytes: 1 } });
    const heaps = () =>
      shell.messages.map(([, sent]) => (sent as typeof batch & { heap?: object }).heap);

    // The first signal carries no heap because the enabled state hasn't been fetched yet. After
    // that, the signal at 0 s carries the shell's reading, the one at 10 s comes too early and has
    // none, and the one at 15 s carries it again. The page's own 1/1 reading never appears.
    signal();
    shell.answers['performance:get-enabled'] = true;
    await api.desktopPerformanceGetEnabled();
    signal();
    vi.advanceTimersByTime(10_000);
    signal();
    vi.advanceTimersByTime(5_000);
    signal();
    expect(heaps()).toEqual([undefined, shell.heapReading, undefined, shell.heapReading]);
  });
});
