import type { UnknownRecord } from '../../core/guards';
import type { SyncProgress } from '../../mirror/sync-status';
import type { IpcFailure } from '../ipc-response';
import { bareRequest, event, request } from '../member';
import type { MediaCacheStats } from './files';

export type CaptchaState = 'solving' | 'solved' | 'cancelled' | 'unavailable' | 'failed';

export type TableList = { readonly success: true; readonly tables: readonly string[] } | IpcFailure;

/**
 * Channels that have no method of their own on `desktopApi`: events that pages hear through
 * `api.on`, and requests that only the bridge script, or no page at all, can send.
 */
export const unexposedMembers = {
  onCaptchaState: event<CaptchaState>('auth:captcha-state'),
  onSyncProgress: event<SyncProgress>('sync:progress'),
  onWindowMaximized: event('window-maximized'),
  onWindowUnmaximized: event('window-unmaximized'),
  onDevNavigation: event<{ readonly path: string }>('dev:nav'),

  openCameraSettings: request('app:openCameraSettings'),
  openInspector: bareRequest<[], { readonly ok: boolean; readonly error?: string }>(
    'dev:openInspector',
  ),

  isFileCached: request<[key: string], boolean>('file-storage:check-cached'),
  getFileCacheStats: request<[], MediaCacheStats>('file-storage:get-cache-stats'),
  clearFileCache: request('file-storage:clear-cache'),

  sdkGetToken: bareRequest<[], string | null>('sdk:getToken'),
  sdkGetRoles: bareRequest<[], readonly string[]>('sdk:getRoles'),
  sdkSync: request<[table: string, options?: UnknownRecord], object>('sdk:sync'),
  sdkGetAccessibleTables: bareRequest<[], TableList>('sdk:getAccessibleTables'),
  sdkGetCreatableTables: bareRequest<[], TableList>('sdk:getCreatableTables'),
};
