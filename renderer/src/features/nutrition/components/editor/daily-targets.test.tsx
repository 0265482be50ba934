/*
 * Checks which notice the daily targets show for different calorie values beside a fixed amount of
 * protein.
 */
import { render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { i18n } from '@/i18n';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { DailyTargets } from './daily-targets';

signedIn();

// 100 g of protein makes 400 kcal, so 400 agrees and 900 doesn't. A missing value and 0 are
// separate cases: only the former asks for calories.
it.each([
  [undefined, 'The other targets only count together with calories'],
  [0, undefined],
  [400, undefined],
  [900, 'The macros add up to 400 kcal'],
])('says beside 100 g of protein and %s kcal: %s', async (calories, text) => {
  await i18n.changeLanguage('en');
  const macros = { protein_g: 100, calories };
  render(<DailyTargets clientId={null} macros={macros} onChange={() => {}} />, withCache());
  // Comparing the whole list also fails if a second notice appears.
  expect(screen.queryAllByRole('status').map(({ textContent }) => textContent)).toEqual(
    text ? [expect.stringContaining(text)] : [],
  );
});
