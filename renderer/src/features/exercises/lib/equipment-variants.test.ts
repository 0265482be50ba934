/*
 * Checks the order, the labels and the offer of machines, feeding raw rows through
 * `orderedVariants` each time.
 */
import { expect, it } from 'vitest';
import { isOfferedTo, machineLabel, orderedVariants } from './equipment-variants';

it("lists the catalogue's machines, then the company's, then the user's", () => {
  // The names run against the expected order, so sorting by name alone would fail; only Y and Z,
  // of equal rank, are ordered by name.
  const variants = orderedVariants([
    { id: 'own', name: 'A' },
    { id: 'company', name: 'B', company_id: 'gym' },
    { id: 'last', name: 'Z', is_global: true },
    { id: 'first', name: 'Y', is_global: true },
  ]);
  expect(variants.map(({ id }) => id)).toEqual(['first', 'last', 'company', 'own']);
});

// The name found by `brand_id` wins over the free text, which serves when the id is not in the
// list.
it.each([
  [{ brand_id: 'known', brand: 'Old text' }, 'Press · Elbstahl'],
  [{ brand_id: 'missing', brand: 'Old text' }, 'Press · Old text'],
  [{}, 'Press'],
])('labels a machine with %o as "%s"', (columns, label) => {
  const labels = orderedVariants([{ id: 'press', name: 'Press', ...columns }]).map(
    (variant) => machineLabel(variant, [{ id: 'known', name: 'Elbstahl' }]).label,
  );
  expect(labels).toEqual([label]);
});

it('offers no retired machine, and that of a client to this one alone', () => {
  const variants = orderedVariants([
    { id: 'a', name: 'A' },
    { id: 'b', name: 'B', is_retired: true },
    { id: 'c', name: 'C', user_id: 'anna' },
    { id: 'd', name: 'D', user_id: 'kim' },
  ]);
  const offered = variants.filter((machine) => isOfferedTo(machine, ['trainer', 'anna']));
  expect(offered.map(({ id }) => id)).toEqual(['a', 'c']);
});
