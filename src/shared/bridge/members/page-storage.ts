import { event, request } from '../member';

export interface StoredPageItem {
  readonly account: string;
  readonly name: string;
  /** Null removes it. */
  readonly value: string | null;
}

/** The item with what a user was typing when the session ended, and nothing could save. */
export const UNSAVED_TEXTS = 'unsaved_texts';

/** What pages remember between starts and must not leave readable on disk. */
export const pageStorageMembers = {
  getPageItems: request<[], Readonly<Record<string, string>>>('page-storage:get'),
  setPageItem: request<[item: StoredPageItem]>('page-storage:set'),
  /** For the other windows. */
  onPageItemChanged: event<StoredPageItem>('page-storage:changed'),
};
