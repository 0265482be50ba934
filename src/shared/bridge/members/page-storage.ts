import { event, request } from '../member';

export interface StoredPageItem {
  readonly account: string;
  readonly name: string;
  /** Null removes it. */
  readonly value: string | null;
}

/**
 * Begins the name of an item that holds words which nothing could save; they are the rest of it, so
 * that none are kept twice. Its value tells why, or only whose they are when the session had ended, in a
 * line for each record that has lost them.
 * It waits for its author, also over a sign-out, until the words have been copied or put away.
 */
export const UNSAVED_WORDS = 'unsaved_words:';

/** Begins the name of the item in which a window notes what is being typed there and not yet saved. */
export const TYPED_WORDS = 'typed_words:';

/** Texts that nothing could save. Each says into whose record or chat it was typed, and on which day. */
export type LostWords = Readonly<Record<string, string>>;

/** What pages remember between starts and must not leave readable on disk. */
export const pageStorageMembers = {
  getPageItems: request<[], Readonly<Record<string, string>>>('page-storage:get'),
  setPageItem: request<[item: StoredPageItem]>('page-storage:set'),
  /** For the other windows. */
  onPageItemChanged: event<StoredPageItem>('page-storage:changed'),
};
