import { networkInterfaces } from 'node:os';
import type { Release } from '@shared/core/release';

const LOOPBACK = /^(localhost|.+\.localhost|127(\.\d+){3}|\[::1\])$/;

/** A server on this machine needs no link; any other needs one to be up. */
export const networkOnline = (address: string, links = networkInterfaces()): boolean =>
  LOOPBACK.test(new URL(address).hostname) ||
  Object.values(links).some((addresses) => addresses?.some(({ internal }) => !internal));

const LOOK_MS = 5000;
/** Containers come and go with addresses like these, which lead nowhere else. */
const LINK_LOCAL = /^(fe80:|169\.254\.)/i;

const ownAddresses = (links: ReturnType<typeof networkInterfaces>): string =>
  Object.values(links)
    .flatMap((addresses = []) => addresses)
    .filter(({ address, internal }) => !internal && !LINK_LOCAL.test(address))
    .map(({ address }) => address)
    .sort()
    .join();

/** Node.js has no event for it, so this looks at the machine's addresses every few seconds. */
export function onNetworkChange(changed: () => void, links = networkInterfaces): Release {
  let known = ownAddresses(links());
  const rhythm = setInterval(() => {
    const before = known;
    known = ownAddresses(links());
    if (known !== before && known !== '') changed();
  }, LOOK_MS);
  rhythm.unref();
  return () => clearInterval(rhythm);
}
