/** Faults that are known and not mended yet. Whoever mends one takes it out of here. */
import type { PhonePage } from './client-phone';
import type { ActionName } from './trainer-actions';

/**
 * What still sets the phone apart from the screens: once it has happened in a life, that page isn't
 * compared any more.
 */
export const UNDER_REPAIR: Readonly<Partial<Record<PhonePage, readonly ActionName[]>>> = {
  'to train': ['archive a workout plan or take it back', "replace a day's workout"],
};
