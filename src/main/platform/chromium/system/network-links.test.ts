/*
 * Checks networkOnline without any interfaces, and onNetworkChange with a scripted series of
 * interface lists under fake timers.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { networkOnline, onNetworkChange } from './network-links';

afterEach(() => void vi.useRealTimers());

it.each([
  ['http://127.0.0.1:4000', true],
  ['http://localhost', true],
  ['http://[::1]:4000', true],
  ['https://127.example.org', false],
])('without any link, %s can be reached: %s', (address, expected) => {
  expect(networkOnline(address, {})).toBe(expected);
});

it.each([
  ['another network', ['192.168.1.7', '10.0.0.7'], 1],
  ['no network, then the same one', ['192.168.1.7', '', '192.168.1.7'], 1],
  ['a container', ['192.168.1.7', '192.168.1.7 fe80::1'], 0],
])('announces a change of network: %s', (_what, looks, times) => {
  vi.useFakeTimers();
  const rest = { family: 'IPv4', internal: false, netmask: '', mac: '', cidr: null } as const;
  const link = (address: string) => ({ address, ...rest });
  // Each string is one look at the machine. Two addresses split at the space; filter(Boolean)
  // makes an empty string no address instead of a blank one.
  const left = looks.map((addresses) => ({ eth0: addresses.split(' ').filter(Boolean).map(link) }));
  const changed = vi.fn();
  const release = onNetworkChange(changed, () => left.shift() ?? {});
  // Subscribing has already taken the first look, so three looks leave two, reached after 10,000
  // ms.
  vi.advanceTimersByTime(5000 * left.length);
  release();
  expect(changed).toHaveBeenCalledTimes(times);
});
