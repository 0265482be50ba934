import type { Release } from '@shared/core/release';
import { showErrorToast } from '@/lib/feedback';
import { ipc, unwrap } from '@/lib/ipc';
import { onAccountReset } from './account-reset';

const items = new Map<string, string>();
/** By item, the write that is under way. */
const writes = new Map<string, Promise<void>>();
let opened: { readonly account: string; readonly release: Release } | null = null;

const read = (name: string): string | null => items.get(name) ?? null;

function keep(name: string, value: string | null): void {
  if (value === null) items.delete(name);
  else items.set(name, value);
}

/** Announces it as the browser does a change of its own storage by another window. */
function take(name: string, value: string | null): void {
  keep(name, value);
  window.dispatchEvent(new StorageEvent('storage', { key: name, newValue: value }));
}

function change(name: string, value: string | null): void {
  if (!opened || read(name) === value) return;
  const { account } = opened;
  keep(name, value);
  if (writes.has(name)) return;
  const written = write(name, account).finally(() => writes.delete(name));
  writes.set(name, written);
  written.catch((error) => opened?.account === account && showErrorToast(error));
}

/** One write at a time for each item: the next one takes whatever is newest by then. */
async function write(name: string, account: string): Promise<void> {
  let value: string | null;
  do {
    value = read(name);
    unwrap(await ipc.pageStorage.set({ account, name, value }));
  } while (opened?.account === account && read(name) !== value);
}

/**
 * Local storage for whatever may name a client. The browser keeps its own readable on disk; this
 * one lies in the encrypted mirror. It is empty and takes nothing while nobody is signed in.
 */
export const accountStorage = {
  keys: (): readonly string[] => [...items.keys()],
  getItem: read,
  setItem: change,
  removeItem: (name: string) => change(name, null),
  /** Resolves once the last change of the item is on the disk, or rejects. */
  saved: async (name: string): Promise<void> => writes.get(name),
};

/** Fills the storage. Whoever has read it before follows the window's `storage` events. */
export function openAccountStorage(account: string, stored: Record<string, string>): void {
  opened?.release();
  const release = ipc.pageStorage.onChange((item) => {
    if (item.account === account) take(item.name, item.value);
  });
  opened = { account, release };
  for (const [name, value] of Object.entries(stored)) take(name, value);
}

// Joins before the stores that write here, so that what their own reset leaves isn't saved.
onAccountReset(() => {
  opened?.release();
  opened = null;
  items.clear();
});
