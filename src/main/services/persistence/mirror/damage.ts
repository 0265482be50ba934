import type { Release } from '@shared/core/release';
import { isDamage } from '../store/engine-errors';

let damageFound: (() => void) | null = null;

/** Hears of every read and write of the mirror that meets a damaged page. */
export function onDamageFound(listener: () => void): Release {
  damageFound = listener;
  return () => {
    if (damageFound === listener) damageFound = null;
  };
}

export function noticingDamage<T>(work: () => T): T {
  try {
    return work();
  } catch (error) {
    if (isDamage(error)) damageFound?.();
    throw error;
  }
}
