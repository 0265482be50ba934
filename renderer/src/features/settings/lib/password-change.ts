import type { IpcFailure } from '@shared/core/ipc-response';
import { isTransportNoiseMessage } from '@shared/sdk/transport-noise';

export const PASSWORD_MIN_LENGTH = 8;
export const PASSWORD_MAX_LENGTH = 128;

export interface PasswordChange {
  readonly currentPassword: string;
  readonly newPassword: string;
  readonly confirmPassword: string;
}

/** The text key of the first problem, or null when the change may be sent. */
export function validatePasswordChange({
  currentPassword,
  newPassword,
  confirmPassword,
}: PasswordChange) {
  if (newPassword.length < PASSWORD_MIN_LENGTH) return 'settings.profile.passwordTooShort';
  if (newPassword.length > PASSWORD_MAX_LENGTH) return 'settings.profile.passwordTooLong';
  if (newPassword !== confirmPassword) return 'settings.profile.passwordMismatch';
  return currentPassword === newPassword ? 'settings.profile.passwordSameAsCurrent' : null;
}

/**
 * An account that signs in by code has no password yet, and the server refuses an empty one.
 * Never trimmed: a password may begin or end with a space.
 */
export const currentPasswordForWire = (typed: string): string | undefined =>
  typed.trim() === '' ? undefined : typed;

/** Whether a refusal's own text says what to correct, rather than what broke on the way. */
export const concernsThePassword = ({ status = 0, error }: IpcFailure): boolean =>
  status !== 429 && status < 500 && !isTransportNoiseMessage(error);
