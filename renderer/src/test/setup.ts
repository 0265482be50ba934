import '@testing-library/jest-dom/vitest';
import { webcrypto } from 'node:crypto';
import { LANGUAGES } from '@shared/text/language';
import { cleanup, configure } from '@testing-library/react';
import { afterAll, afterEach, vi } from 'vitest';
import { loadTexts } from '@/i18n';
import { passFocusOn } from '@/lib/input/focus-place';
import { useSyncStore } from '@/stores/sync-store';

await Promise.all(LANGUAGES.map(loadTexts));

afterEach(cleanup);

afterAll(passFocusOn());

// A time zone is the process's, which goes on with other files.
afterAll(() => void vi.unstubAllEnvs());

// A page opens on a filled mirror, except in the first minutes after a sign-in.
useSyncStore.getState().setInitialSyncComplete(true);

// The default of one second is too short for a large page on a busy machine.
configure({ asyncUtilTimeout: 15_000 });

// The test page has no layout: nothing ever changes its size or scrolls.
globalThis.ResizeObserver ??= class {
  observe() {}
  unobserve() {}
  disconnect() {}
};
Element.prototype.scrollIntoView ??= () => {};

// Nor is it ever too busy.
Object.assign(globalThis, { scheduler: { postTask: async (run: () => unknown) => run() } });

// A browser dates events by the clock of `performance`.
Object.defineProperty(Event.prototype, 'timeStamp', { get: () => performance.now() });

// The test page lacks what derives ids.
Object.defineProperty(crypto, 'subtle', { value: webcrypto.subtle });

// It copies with the process's own function, whose objects are none of the page's: nothing would take
// them for plain ones.
const copyOutside = structuredClone;
const adopted = <T>(value: T): T => {
  if (typeof value !== 'object' || value === null) return value;
  for (const part of Object.values(value)) adopted(part);
  return Object.setPrototypeOf(value, Reflect.get(globalThis, value.constructor.name).prototype);
};
globalThis.structuredClone = (value, options) => adopted(copyOutside(value, options));

const heldLocks = new Set<{ readonly name: string }>();
Object.defineProperty(navigator, 'locks', {
  value: {
    async request(name: string, _options: LockOptions, hold: () => Promise<void>) {
      const lock = { name };
      heldLocks.add(lock);
      await hold();
      heldLocks.delete(lock);
    },
    query: async () => ({ held: [...heldLocks] }),
  },
});
