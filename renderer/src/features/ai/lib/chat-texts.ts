/*
 * Turns reason and code strings into translation keys. A string in neither list takes the fallback
 * key of its function, so no lookup is built from an unlisted value.
 */
import { isOneOf } from '@shared/core/guards';

const ACCOUNT_REASONS = ['ready', 'not_configured', 'account_disabled', 'budget_limit'] as const;

const STATES = [
  'not_configured',
  'account_disabled',
  'budget_limit',
  'scope_denied',
  'context_changed',
  'context_too_large',
  'app_locked',
  'source_unavailable',
] as const;

/** The server may give reasons and codes that this build doesn't know. */
export const accountReasonKey = (reason: string) =>
  isOneOf(ACCOUNT_REASONS, reason)
    ? (`aiChat.accountReasons.${reason}` as const)
    : 'aiChat.notConfigured';

/**
 * A listed code such as `app_locked` gives `aiChat.states.app_locked`; an unlisted one gives
 * `aiChat.states.error`.
 */
export const chatStateKey = (code: string) =>
  `aiChat.states.${isOneOf(STATES, code) ? code : 'error'}` as const;
