import { networkInterfaces } from 'node:os';

const LOOPBACK = /^(localhost|.+\.localhost|127(\.\d+){3}|\[::1\])$/;

/** A server on this machine needs no link; any other needs one to be up. */
export const networkOnline = (address: string, links = networkInterfaces()): boolean =>
  LOOPBACK.test(new URL(address).hostname) ||
  Object.values(links).some((addresses) => addresses?.some(({ internal }) => !internal));
