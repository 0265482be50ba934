/*
 * Walks through the fallbacks of a label, from the full name over one name and the address to the
 * unknown label.
 */
import { expect, it } from 'vitest';
import { personLabelWithId } from './person-name';

it.each([
  [{ first_name: ' Anna ', last_name: 'Meier', email: 'a@b.de' }, { label: 'Anna Meier' }],
  [{ first_name: ' ', last_name: 'Meier' }, { label: 'Meier' }],
  [{ email: ' anna.m@b.de' }, { label: 'anna.m' }],
  [
    { first_name: '', email: '@b.de' },
    { label: 'Unknown', title: 'id-1' },
  ],
  [undefined, { label: 'Unknown', title: 'id-1' }],
])('labels %o as %o', (profile, label) => {
  const profiles = new Map(profile ? [['id-1', profile]] : []);
  // Strict, so that a `title` present but undefined would fail.
  expect(personLabelWithId('id-1', profiles, 'Unknown')).toStrictEqual(label);
});
