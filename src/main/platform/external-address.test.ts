import { expect, it } from 'vitest';
import { loggedAddress } from './external-address';

it.each([
  ['quorvandel://auth/callback?email=a@b.c&code=123', 'quorvandel://auth/callback?…'],
  ['https://example.org/reset#token=123', 'https://example.org/reset?…'],
  ['javascript:send("123")', 'javascript:…'],
  ['file:///etc/hosts', 'file:///etc/hosts'],
])('keeps what %s carries out of the log', (address, logged) => {
  expect(loggedAddress(address)).toBe(logged);
});
