/*
 * Checks rules between the help modules that types can't express, from quoted labels and mail
 * encoding to stored progress, requests and the spotlight's geometry. The tests run signed in,
 * because the store opens a tour only for a coaching scope, and in English, because the expected
 * mail text is English.
 */
import { beforeAll, expect, it } from 'vitest';
import { i18n } from '@/i18n';
import { useAuthStore } from '@/stores/auth-store';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { words as tourWords } from '../components/coach-onboarding-tour.words';
import { words as helpWords } from '../pages/help-page.words';
import { spotlightAround } from './spotlight';
import { supportMailAddress } from './support-mail';
import { readProgress, useCoachTourRequestStore } from './tour-progress';

signedIn();
beforeAll(() => i18n.changeLanguage('en'));

it('quotes only labels that exist', () => {
  // Serialising both catalogues reaches each $t(...) at any depth and in both languages; the group
  // captures the bare key, such as nav.tasks.
  const quoted = [...JSON.stringify([helpWords, tourWords]).matchAll(/\$t\((.+?)\)/g)].map(
    ([, key = '']) => key,
  );
  // An empty list would let the next check pass without testing anything.
  expect(quoted).not.toEqual([]);
  expect(quoted.filter((key) => !i18n.exists(key))).toEqual([]);
});

it('hands the mail program subject and body intact', () => {
  // The blank subject must give way to the default and the outer line breaks must go, while the
  // umlaut, the ampersand and the inner break must survive.
  const mail = { topic: 'billing', subject: ' ', message: '\nÄrger & Co?\nZeile 2\n' };
  const { searchParams } = new URL(supportMailAddress(mail, undefined, i18n.t));
  expect(searchParams.get('subject')).toBe('Support request: Billing');
  expect(searchParams.get('body')).toMatch(
    /^Ärger & Co\?\nZeile 2\n\n---\nUser ID: Unknown\nTopic: Billing\n/,
  );
});

it.each([{ version: 2 }, { step: 7 }, { step: 2.5 }, { status: 'done' }])(
  'ignores stored progress with %o',
  (fault) => {
    const store = (changes: object) =>
      localStorage.setItem(
        'quorvandel-coach-tour-v1:me',
        JSON.stringify({ version: 1, step: 3, status: 'paused', ...changes }),
      );
    // The valid entry is read first, so the rejection below comes from the one changed value. Step
    // 7 lies just beyond LAST_STEP, which is 6.
    store({});
    expect(readProgress('me').progress).toEqual({ step: 3, status: 'paused', clientId: null });
    store(fault);
    expect(readProgress('me')).toEqual({ progress: null, error: true });
  },
);

it('drops a request for the tour when the company changes', () => {
  useCoachTourRequestStore.getState().open();
  expect(useCoachTourRequestStore.getState().request).not.toBeNull();
  useAuthStore.getState().setAuth({ ...ACCOUNT, companyId: 'another' });
  expect(useCoachTourRequestStore.getState().request).toBeNull();
});

// Left 1 minus the margin of 3 would be -2 and is clamped to 0. The two null cases only touch the
// window's edge, with a bottom of 0 and a top of 600.
it.each([
  [
    { left: 1, top: 10, bottom: 30 },
    { x: 0, y: 7, width: 56, height: 26 },
  ],
  [
    { left: 750, top: 10, bottom: 30 },
    { x: 747, y: 7, width: 50, height: 26 },
  ],
  [{ left: 1, top: -20, bottom: 0 }, null],
  [{ left: 1, top: 600, bottom: 620 }, null],
])('keeps the spotlight around %o inside the window', (edges, spotlight) => {
  expect(
    spotlightAround({ ...edges, width: 50, height: 20 }, { innerWidth: 800, innerHeight: 600 }),
  ).toEqual(spotlight);
});
