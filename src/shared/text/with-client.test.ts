/*
 * Checks that a client's name is appended only when there is one and the title lacks it, ignoring
 * case.
 */
import { expect, it } from 'vitest';
import { withClient } from './with-client';

it.each([
  ['Weekly call', 'Aylin Krämer', 'Weekly call · Aylin Krämer'],
  ['Call aylin krämer back', 'Aylin Krämer', 'Call aylin krämer back'],
  ['Order chalk', undefined, 'Order chalk'],
])('%s for %s is listed as %s', (title, client, listed) =>
  expect(withClient(title, client)).toBe(listed),
);
