import { mergeEdit } from './merge-edit';

/**
 * What was changed since `base`, on top of what is stored by now: for what is written as a whole. Of
 * two versions of the same thing, the own one stands.
 */
export function laidOver<Fields extends object>(own: Fields, base: Fields, latest: Fields): Fields {
  const edit = mergeEdit(own, base, latest);
  return { ...latest, ...edit?.updates, ...edit?.lost };
}
