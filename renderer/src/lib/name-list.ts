import type { TFunction } from 'i18next';

const NAMED = 8;

/** Who is meant by an action on many: the first few by name, since nobody reads a hundred. */
export function nameList(t: TFunction, people: readonly { readonly name: string }[]): string {
  const distinct = [...new Set(people.map(({ name }) => name))];
  const count = distinct.length - NAMED;
  return count > 1
    ? t('common.andMore', { names: distinct.slice(0, NAMED).join(', '), count })
    : distinct.join(', ');
}
