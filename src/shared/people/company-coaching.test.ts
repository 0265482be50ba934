/*
 * Checks that company coaching survives the trip through positions in a shared list of texts.
 */
import { expect, it } from 'vitest';
import { packCoaching, unpackCoaching } from './company-coaching';

it('comes back from packing as it was, without the assignments of unlisted contracts', () => {
  // Null rather than left out, since a missing text comes back as null.
  const open = { title: null, start_date: '2026-01-01', end_date: null, renewed_from_id: null };
  // `max` is both trainer and client, and `active` both status and title, so one position must
  // serve several columns.
  const coaching = {
    roles: [{ user_id: 'max', role: 'trainer' }],
    contracts: [
      { ...open, id: 'a', client_id: 'anna', status: 'active', state: 'expired' },
      {
        ...open,
        id: 'b',
        client_id: 'max',
        status: 'pending',
        state: 'pending',
        title: 'active',
        end_date: '2026-06-30',
        renewed_from_id: 'a',
      },
    ],
    assignments: ['max', 'ida'].map((trainer_id) => ({ client_contract_id: 'a', trainer_id })),
  };
  const assignments = [
    ...coaching.assignments,
    { client_contract_id: 'deleted', trainer_id: 'max' },
  ];
  expect(unpackCoaching(packCoaching({ ...coaching, assignments }))).toEqual(coaching);
});
