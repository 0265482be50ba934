import type { Looks } from '../media/drawings';
import { between, pick, type Seed } from './seed';

/** Some clients have no picture, as in any real roster. */
export const clientHasPortrait = (index: number): boolean => index < 60 && index % 3 !== 2;

export const portraitId = (seed: Seed, personId: string): string => seed.id('portrait', personId);

/** A path only: the data don't know at which address the server will run. */
export const portraitAddress = (seed: Seed, personId: string): string =>
  `/api/v1/media/${portraitId(seed, personId)}`;

export function looksOf(seed: Seed, name: string, longHair: boolean): Looks {
  const dice = seed.dice('looks', name);
  return {
    hue: between(dice, 0, 359),
    skin: pick(dice, ['#f1c9a5', '#e0ac82', '#c68a5c', '#8d5a3b']),
    hair: pick(dice, ['#2b2118', '#5a3a22', '#a8742f', '#77726c']),
    longHair,
  };
}
