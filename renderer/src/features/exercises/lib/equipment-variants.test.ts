import { expect, it } from 'vitest';
import { machineLabel, orderedVariants } from './equipment-variants';

it("lists the catalogue's machines, then the company's, then the user's", () => {
  const variants = orderedVariants([
    { id: 'own', name: 'A' },
    { id: 'company', name: 'B', company_id: 'gym' },
    { id: 'last', name: 'Z', is_global: true },
    { id: 'first', name: 'Y', is_global: true },
  ]);
  expect(variants.map(({ id }) => id)).toEqual(['first', 'last', 'company', 'own']);
});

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
