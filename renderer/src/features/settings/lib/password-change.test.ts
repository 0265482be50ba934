import { expect, it } from 'vitest';
import { currentPasswordForWire, validatePasswordChange } from './password-change';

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
