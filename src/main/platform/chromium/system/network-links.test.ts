import { expect, it } from 'vitest';
import { networkOnline } from './network-links';

it.each([
  ['http://127.0.0.1:4000', true],
  ['http://localhost', true],
  ['http://[::1]:4000', true],
  ['https://127.example.org', false],
])('without any link, %s can be reached: %s', (address, expected) => {
  expect(networkOnline(address, {})).toBe(expected);
});
