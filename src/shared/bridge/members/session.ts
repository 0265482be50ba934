import type { UnknownRecord } from '../../core/guards';
import type { IpcFailure } from '../../core/ipc-response';
import type { SyncDeadLetterEvent } from '../dead-letter';
import { bareRequest, event, message, request } from '../member';
import type { LostWords } from './page-storage';

/** All that the server holds about a user. Its sections are the server's, and are saved unread. */
export type PersonalDataExport = UnknownRecord;

export interface SessionRecord {
  readonly userId: string | null;
  readonly companyId: string | null;
  readonly roles: readonly string[];
}

/** The account that a page claims to act for when it starts a longer operation. */
export interface ExpectedIdentity {
  readonly userId: string | null;
  readonly companyId: string | null;
}

/** Work that a sign-out would lose. */
export interface PendingWorkCounts {
  readonly total: number;
  readonly bySource: Readonly<Record<string, number>>;
  readonly perTable: Readonly<Record<string, number>>;
}

export interface PreparedSignOut extends PendingWorkCounts {
  /** What the server refused for good meanwhile, if anything. */
  readonly refused?: readonly SyncDeadLetterEvent[];
}

export interface MagicLinkErrorPayload {
  /** For the log; pages choose their message by `code`. */
  readonly error: string;
  readonly code?: string;
  readonly status?: number;
}

export type RefreshDegradedReason = 'keychain' | 'server' | 'rate_limited';

/** Sign-in, session, password and the account itself. */
export const sessionMembers = {
  login: request<
    [email: string, password: string],
    { readonly userId: string; readonly roles: readonly string[] } | undefined
  >('login'),
  loginReady: message('auth:loginReady'),
  completeLogin: request('auth:completeLogin'),
  signUp: request<[email: string, password: string]>('sync:signUp'),
  signInWithMagicLink: request<[email: string, redirectTo?: string], { readonly sent: true }>(
    'sync:signInWithMagicLink',
  ),
  verifyMagicLink: request<[email: string, code: string], { readonly userId?: string }>(
    'sync:verifyMagicLink',
  ),
  getOAuthUrl: request<[provider: string, redirectTo?: string], { readonly url: string }>(
    'sync:getOAuthUrl',
  ),
  resetPassword: request<[email: string]>('resetPassword'),
  changePassword: request<[current: string | undefined, next: string]>('changePassword'),

  isAuthenticated: request<[], boolean>('sync:isAuthenticated'),
  sdkIsAuthenticated: bareRequest<[], boolean>('sdk:isAuthenticated'),
  getSession: request<[], SessionRecord>('auth:getSession'),
  getUserId: request<[], string | null>('auth:getUserId'),

  prepareLogout: request<[], PreparedSignOut>('auth:prepareLogout'),
  logout: request('logout'),
  signOut: request('sync:signOut'),
  clearLocalData: request('sync:clearLocalData'),
  clearCredentials: request('sync:clearCredentials'),
  deleteAccount: request('deleteAccount'),
  deleteMyAccount: bareRequest<
    [],
    { readonly success: true; readonly hard_delete_at?: string } | IpcFailure
  >('gdpr:deleteMyAccount'),
  exportMyData: bareRequest<
    [],
    { readonly success: true; readonly json: PersonalDataExport } | IpcFailure
  >('gdpr:exportMyData'),

  /** `unsaved`: what the editors hold that could not be saved, as texts for their author. */
  completeEditorSave:
    request<[leaseId: string, saved: boolean, unsaved?: LostWords]>('editor-save:complete'),
  onEditorSaveRequest: event<string>('editor-save:request'),
  onEditorSaveRelease: event<string>('editor-save:release'),

  onAuthCompleted: event<{ readonly success: boolean; readonly error?: string }>('auth:completed'),
  onAuthLogout: event('auth:logout'),
  onAuthMagicLinkError: event<MagicLinkErrorPayload>('auth:magic-link-error'),
  onAuthRefreshDegraded: event<{ readonly reason: RefreshDegradedReason }>('auth:refresh-degraded'),
  onSessionExpired: event('auth:session-expired'),
};
