import type { UserEncryption } from '../../desktop';

/**
 * Node.js has no access to encryption that the operating system binds to its user. Rather than
 * pretend with a key that is stored beside the data, there is none: what the credential store
 * refuses is not kept.
 */
export const noEncryption: UserEncryption = {
  backend: () => 'none',
  encrypt() {
    throw new Error('This system offers no encryption bound to its user');
  },
  decrypt() {
    throw new Error('This system offers no encryption bound to its user');
  },
};
