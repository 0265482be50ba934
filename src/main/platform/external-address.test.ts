/*
 * Pins down how much of an address reaches the log and which `tel:` addresses may be handed to
 * other programs.
 */
import { expect, it } from 'vitest';
import { isSafeExternalUrl, loggedAddress } from './external-address';

it.each([
  ['quorvandel://auth/callback?email=a@b.c&code=123', 'quorvandel://auth/callback?…'],
  ['https://example.org/reset#token=123', 'https://example.org/reset?…'],
  ['javascript:send("123")', 'javascript:…'],
  ['file:///etc/hosts', 'file:///etc/hosts'],
])('keeps what %s carries out of the log', (address, logged) => {
  expect(loggedAddress(address)).toBe(logged);
});

it('accepts only plain phone numbers', () => {
  const plain = ['tel:+4930123', 'tel:030123'];
  // `$` without the `m` flag matches only at the very end, so even a trailing newline is refused.
  const others = ['tel:', 'tel:*21*030#', 'tel:1;ext=2', 'tel://1', 'tel:1 2', 'tel:1\n', 'sms:1'];
  expect([...plain, ...others].filter(isSafeExternalUrl)).toEqual(plain);
});
