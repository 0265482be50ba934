/*
 * Binds the calls for signing in and out, synchronisation, the mutation queue and the session
 * check to bridge members by name. The fallbacks are chosen by what a wrong answer would cost: a
 * missing member must not block a sign-out, yet it must not hide unsent work either.
 */
import { NO_SYNC_DIAGNOSIS } from '@shared/mirror/sync-diagnosis';
import { empty, event, nothing, request } from './bridge-calls';

/**
 * Without its member `prepareLogout` reports a total of 0, so the sign-out goes on. `refreshToken`
 * asks `sdkIsAuthenticated`, the same member as `sdk.isAuthenticated`, and answers a bare boolean;
 * `isAuthenticated` in this group asks a different member.
 */
export const auth = {
  login: request('login'),
  signUp: request('signUp'),
  logout: request('logout'),
  prepareLogout: request('prepareLogout', empty({ total: 0, bySource: {}, perTable: {} })),
  deleteAccount: request('deleteAccount'),
  deleteMyAccount: request('deleteMyAccount'),
  signOut: request('signOut'),
  isAuthenticated: request('isAuthenticated'),
  getUserId: request('getUserId'),
  getSession: request('getSession'),
  /** The sign-in request has done this already; a second run opens a second window. */
  completeLogin: request('completeLogin', nothing),
  onMagicLinkError: event('onAuthMagicLinkError'),
  resetPassword: request('resetPassword'),
  changePassword: request('changePassword'),
  signInWithMagicLink: request('signInWithMagicLink'),
  verifyMagicLink: request('verifyMagicLink'),
  getOAuthUrl: request('getOAuthUrl'),
  refreshToken: request('sdkIsAuthenticated', false),
  clearLocalData: request('clearLocalData', nothing),
  clearCredentials: request('clearCredentials'),
  onAuthCompleted: event('onAuthCompleted'),
  onSessionExpired: event('onSessionExpired'),
};

/**
 * `listUnsent` and `takeDeadLetters` have no fallback, because an empty list would claim that
 * nothing is waiting. The two diagnosis calls share one constant as their answer, so a page must
 * not change the object it receives.
 */
export const sync = {
  writeTogether: request('writeTogether'),
  getStatus: request('getSyncStatus'),
  onStatusChanged: event('onSyncStatusChanged'),
  startInitialSync: request('startInitialSync', nothing),
  rehydrateLocal: request('rehydrateLocal', empty({ counts: {} })),
  syncToServer: request('syncToServer'),
  syncFromServer: request('syncFromServer'),
  now: request('syncNow'),
  getDiagnosis: request('getSyncDiagnosis', NO_SYNC_DIAGNOSIS),
  sendDiagnosis: request('sendSyncDiagnosis', NO_SYNC_DIAGNOSIS),
  checkConnectivity: request('checkConnectivity'),
  forceReinit: request('forceReinitSync', nothing),
  debugCounts: request('debugSyncCounts', empty({})),
  /** Takes the table's own name, `client_notes`. */
  onChanges: event('onSyncChanges'),
  onDeadLetter: event('onSyncDeadLetter'),
  takeDeadLetters: request('takeDeadLetters'),
  listUnsent: request('listUnsentChanges'),
  resendUnsent: request('resendUnsentChange'),
  discardUnsent: request('discardUnsentChange'),
  onUnsentChanged: event('onSyncUnsentChanged'),
};

export const mutations = {
  load: request('mutationQueueLoad'),
  getQueueCount: request('getMutationQueueCount'),
};

/**
 * The fallback is a bare `false`: without the member nobody counts as signed in, and there is no
 * `success` to branch on.
 */
export const sdk = {
  isAuthenticated: request('sdkIsAuthenticated', false),
};
