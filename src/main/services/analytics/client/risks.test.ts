/*
 * Tests the logging gap and the contract's remaining days as risks, with small hand-made rows and
 * a stub in place of the sampler. The stub plans no training, so that rule has no value to
 * measure. Each case spreads its own rows over the shared data.
 */
import { ALERT_RULES } from '@shared/analytics/client-alerts';
import { expect, it } from 'vitest';
import { computeContractAnalytics } from './contract-section';
import { assessClientRisks } from './risks';

const today = '2026-08-19';
/**
 * The last diary day is the 14th, so the gap is the 15th to the 19th, five days. These three leave
 * two, too few for a warning.
 */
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

/**
 * The facts beside the contract, held constant so that the alert depends on the contract alone.
 */
const FINE = {
  engagementScore: 80,
  isGraded: true,
  contractStatus: 'active',
  lastHealthSyncAt: null,
} as const;

const data = {
  lastDiaryDay: '2026-08-14',
  nutritionOverrides: [],
  contracts: [],
  today,
  calendarDay: today,
  now: Date.parse(today),
};

it.each([
  ['a client who stopped logging', {}, [5]],
  ['one who was on holiday since', { nutritionOverrides: skipped }, []],
])('warns of the logging gap of %s only if it was one', (_, rows, gaps) => {
  const risks = assessClientRisks({ ...data, ...rows }, sampler);
  expect(risks.filter(({ type }) => type === 'logging_gap').map(({ value }) => value)).toEqual(
    gaps,
  );
});

it.each([false, true])(
  'with auto_renew %s, a contract that ends soon is a risk and an alert',
  (auto_renew) => {
    const contracts = [{ id: 'it', status: 'active' as const, end_date: '2026-08-24', auto_renew }];
    const risks = assessClientRisks({ ...data, contracts }, sampler);
    expect(risks.some(({ type }) => type === 'contract_days_left')).toBe(true);
    // The alert takes its days from the contract section and the risk measures its own; both have
    // to warn five days ahead.
    const { isOpen, daysRemaining } = computeContractAnalytics(contracts, today);
    const facts = { hasOpenContract: isOpen, contractDaysRemaining: daysRemaining };
    expect(ALERT_RULES['contract-ending']({ ...FINE, ...facts }, data.now)).toBe(true);
  },
);
