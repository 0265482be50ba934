/*
 * Runs `preserveAbsentColumns` with a table of absent columns passed in, since the default one is
 * empty.
 */
import { expect, it } from 'vitest';
import type { MirrorRow } from '../sdk-storage';
import { eachTestStore } from '../testing/each-test-store';
import { preserveAbsentColumns } from './server-row-guards';

const test = eachTestStore();

it('keeps stored columns that the sync response omits, until it includes them', () => {
  const absent = { profiles: ['avatar_url', 'bio'] };
  const local = { id: 'a', avatar_url: 'x', bio: null };
  const bare = { id: 'a' };
  const keep = (server: MirrorRow, mine: MirrorRow | null) =>
    preserveAbsentColumns('profiles', server, mine, absent);
  // The stored null of `bio` is carried over too; only undefined counts as nothing to keep.
  expect(keep(bare, local)).toEqual(local);
  expect(keep(bare, { id: 'a' })).toBe(bare);
  expect(keep(bare, null)).toBe(bare);
  const carrying = { id: 'a', avatar_url: null, bio: 'new' };
  expect(keep(carrying, local)).toBe(carrying);
  expect(keep(carrying, local)).toBe(carrying);
  // Both columns arrive twice, yet each is warned of once, because the module remembers them
  // between calls.
  expect(test.log.lines('warn')).toHaveLength(2);
});
