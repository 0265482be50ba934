/*
 * Checks that a client's name is added to a title only if the title lacks it, whatever the case.
 */
import { expect, it } from 'vitest';
import { taskTitle } from './task-title';

it.each([
  ['Weekly call', 'Aylin Krämer', 'Weekly call · Aylin Krämer'],
  ['Call aylin krämer back', 'Aylin Krämer', 'Call aylin krämer back'],
  ['Order chalk', undefined, 'Order chalk'],
])('%s for %s is listed as %s', (title, client, listed) =>
  expect(taskTitle(title, client)).toBe(listed),
);
