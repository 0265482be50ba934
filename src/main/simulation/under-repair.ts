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

/** What is left out of a life once one of these has happened in it. */
export const LEFT_OUT_AFTER: Readonly<Partial<Record<ActionName, readonly ActionName[]>>> = {
  // Nothing tells when that happened, so the days for which it was off count as missed.
  'switch something on elsewhere': [
    'close or reopen a supplement plan',
    'switch a habit off or on',
    'archive a habit or take it back',
    'switch a nutrition plan off or on',
  ],
};
