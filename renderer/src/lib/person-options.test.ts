/*
 * Checks that missing people are appended after the offered ones.
 */
import { expect, it } from 'vitest';
import { withNamedPeople } from './person-options';

it('adds whoever a record names and the choice no longer offers', () => {
  const options = [{ value: 'anna', label: 'Anna' }];
  // Only "emre" is new, and is added once; null and the empty string name nobody.
  const named = ['emre', null, 'anna', 'emre', ''];
  expect(withNamedPeople(options, named, (id) => `${id} by name`)).toEqual([
    { value: 'anna', label: 'Anna' },
    { value: 'emre', label: 'emre by name' },
  ]);
});
