import { expect, it } from 'vitest';
import { assessClientRisks } from './risks';

const today = '2026-08-19';
const skipped = ['2026-08-15', '2026-08-16', '2026-08-17'].map((override_date) => ({
  id: '',
  override_date,
  feature: 'nutrition',
  mode: 'skip',
}));
const sampler = {
  trainingAdherenceAt: () => ({ planned: 0, completed: 0, pct: null }),
  tenureDaysAt: () => 90,
};

it.each([
  ['a client who stopped logging', {}, [5]],
  ['one who was on holiday since', { nutritionOverrides: skipped }, []],
])('warns of the logging gap of %s only if it was one', (_, rows, gaps) => {
  const data = {
    lastDiaryDay: '2026-08-14',
    nutritionOverrides: [],
    contracts: [],
    today,
    calendarDay: today,
    now: Date.parse(today),
  };
  const risks = assessClientRisks({ ...data, ...rows }, sampler);
  expect(risks.filter(({ type }) => type === 'logging_gap').map(({ value }) => value)).toEqual(
    gaps,
  );
});
