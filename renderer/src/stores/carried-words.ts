import type { Release } from '@shared/core/release';
import { accountStorage } from './account-storage';

const itemOf = (place: string) => `carried-words:${place}`;

/** Hands half-written words to the same place in the window that opens. The release takes them back. */
export function carryWords(place: string, words: string): Release {
  accountStorage.setItem(itemOf(place), words);
  return () => accountStorage.removeItem(itemOf(place));
}

/** Takes what was carried here, now and while the other window still lets its user type. */
export function takeCarriedWords(place: string, take: (words: string) => void): Release {
  const item = itemOf(place);
  function look(): void {
    const words = accountStorage.getItem(item);
    if (!words) return;
    accountStorage.removeItem(item);
    take(words);
  }
  const onStorage = ({ key }: StorageEvent) => key === item && look();
  look();
  window.addEventListener('storage', onStorage);
  return () => window.removeEventListener('storage', onStorage);
}
