/*
 * Pins the ids of stableMutationId: the literal fails if the seed or the hashing changes, which
 * would give an edit a new id on its retry.
 */
import { describe, expect, it } from 'vitest';
import { stableMutationId } from './mutations';

describe('mutation ids', () => {
  const edit = { id: 'abc', updated_at: '2026-01-01T00:00:00Z' };

  it('stay the same for the same edit of a row', () => {
    // The content takes no part in the seed; table, operation, id and stamp do.
    expect(stableMutationId('client_notes', 'update', { ...edit, content: 'x' })).toBe(
      '9cd5bfab-e014-4a64-a22f-0fa93655dfca',
    );
  });

  it('are random for a row without a stamp', () => {
    // A stamp that is not a string counts as none.
    const unstamped = { id: 'abc', updated_at: 5 };
    const first = stableMutationId('client_notes', 'update', unstamped);
    expect(first).toMatch(/^[0-9a-f-]{36}$/);
    expect(stableMutationId('client_notes', 'update', unstamped)).not.toBe(first);
  });
});
