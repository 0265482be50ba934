/*
 * Checks the generic API, which reaches rows by entity name and events by channel name. Since
 * callers supply both names as free strings, most cases concern what is refused: an unlisted
 * entity, a write to a read-only one, or a channel outside the accepted prefixes. A refusal has to
 * happen before the shell sees anything, so the tests also look for empty `requests` and
 * `subscriptions`.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { createEntityApi } from './entity-api';
import { StandInShell } from './testing/stand-in-shell';

let shell: StandInShell;
let api: ReturnType<typeof createEntityApi>;

beforeEach(() => {
  shell = new StandInShell();
  api = createEntityApi(shell);
  vi.spyOn(console, 'warn').mockImplementation(() => undefined);
});

describe('rows by entity name', () => {
  it('sends an operation with its arguments to the channel of the entity', async () => {
    shell.answers['habitStreaks:update'] = { success: true, data: { id: 'a' } };
    const answer = await api.entity('habitStreaks').update?.('a', { streak: 3 });
    expect(answer).toEqual({ success: true, data: { id: 'a' } });
    expect(shell.requests).toEqual([['habitStreaks:update', 'a', { streak: 3 }]]);
  });

  // Only the listed spelling counts, so the table-style `habit_streaks` fails although
  // `habitStreaks` works. `__proto__` is included because a plain property lookup on an object
  // would find something under that name.
  it.each([
    ['habit_streaks', 'getPage', 'Entity "habit_streaks" is not in the allowlist'],
    ['companyRecipes', 'get', 'Entity "companyRecipes" is not in the allowlist'],
    ['__proto__', 'getPage', 'Entity "__proto__" is not in the allowlist'],
    ['sdk:getToken', 'get', 'Entity "sdk:getToken" is not in the allowlist'],
    ...['create', 'update', 'delete'].map((verb) => [
      'chatMessages',
      verb,
      'Entity "chatMessages" is read-only through the generic entity bridge',
    ]),
  ])('fails %s %s in the bridge itself', async (entity = '', verb = '', message = '') => {
    // `entity()` must not throw for a bad name; the failure arrives as a rejected promise from the
    // verb, the same way a failed request would.
    await expect(api.entity(entity)[verb]?.('id')).rejects.toThrow(message);
    expect(shell.requests).toEqual([]);
  });

  it('reads what pages may not write', async () => {
    await api.entity('chatMessages').getPage?.({ limit: 5 });
    expect(shell.requests).toEqual([['chatMessages:getPage', { limit: 5 }]]);
  });
});

describe('events by name', () => {
  it('hands the listener a record of its own and the payload, until it is released', () => {
    // Collecting all arguments with a rest parameter would reveal any extra value passed to the
    // listener.
    const heard: unknown[][] = [];
    const stop = api.on('sync:changes:client_notes', (...values) => heard.push(values));
    shell.emit('sync:changes:client_notes', { deletes: ['a'] });
    expect(heard).toEqual([[{ channel: 'sync:changes:client_notes' }, { deletes: ['a'] }]]);
    expect(Object.isFrozen(heard[0]?.[0])).toBe(true);
    stop();
    expect(shell.subscriptions).toEqual([]);
  });

  it('delivers only once to a one-time subscription', () => {
    const listener = vi.fn();
    api.once('auth:logout', listener);
    shell.emit('auth:logout');
    shell.emit('auth:logout');
    expect(listener).toHaveBeenCalledTimes(1);
  });

  it('subscribes to nothing outside the prefixes', () => {
    // This object answers true to every `startsWith` call but turns into `tab:open` when used as
    // text, so a check that trusts the argument's own method would let it through.
    const sly = { startsWith: () => true, toString: () => 'tab:open' } as unknown as string;
    for (const channel of ['tab:open', 'ai:changed', 'xsync:changes', '', sly]) {
      // Calling the result at once shows that even a refused subscription returns a release
      // function, so callers needn't test for one.
      api.on(channel, vi.fn())();
      api.once(channel, vi.fn());
    }
    expect(shell.subscriptions).toEqual([]);
    expect(console.warn).toHaveBeenCalledWith(expect.any(String), 'tab:open');
  });
});
