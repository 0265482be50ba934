/*
 * Pins the rules for a password change: which problem is named first, how the current password is
 * sent, and which failures the user can correct.
 */
import { expect, it } from 'vitest';
import {
  concernsThePassword,
  currentPasswordForWire,
  validatePasswordChange,
} from './password-change';

// The first row is both too short and mismatched, which fixes the order of the checks. Eight
// characters just pass, 129 are one too many.
it.each([
  ['', 'abc', 'xyz', 'passwordTooShort'],
  ['', '12345678', '12345678', null],
  ['', 'x'.repeat(129), 'x'.repeat(129), 'passwordTooLong'],
  ['', '12345678', '12345679', 'passwordMismatch'],
  ['12345678', '12345678', '12345678', 'passwordSameAsCurrent'],
])('judges case %#', (currentPassword, newPassword, confirmPassword, problem) => {
  expect(validatePasswordChange({ currentPassword, newPassword, confirmPassword })).toBe(
    problem && `settings.profile.${problem}`,
  );
});

it('sends the current password as typed, and none for blanks only', () => {
  expect([' secret ', '  ', ''].map(currentPasswordForWire)).toEqual([
    ' secret ',
    undefined,
    undefined,
  ]);
});

it.each([
  ['Current password is incorrect', 401, true],
  ['fetch failed', undefined, false],
  ['Password change failed: 503', 503, false],
  ['Too many attempts', 429, false],
])('judges whether "%s" tells the user what to correct', (error, status, expected) => {
  // A missing status is left out, so the default of 0 applies and the message alone decides.
  expect(concernsThePassword({ success: false, error, ...(status && { status }) })).toBe(expected);
});
