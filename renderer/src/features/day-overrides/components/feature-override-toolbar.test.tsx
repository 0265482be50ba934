import { act, fireEvent, render, screen } from '@testing-library/react';
import { expect, it, onTestFinished, vi } from 'vitest';
import { i18n } from '@/i18n';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { FeatureOverrideToolbar } from './feature-override-toolbar';

signedIn();

const shownDay = () =>
  screen.getByLabelText<HTMLInputElement>(i18n.t('workouts.overrides.day')).value;
const pass = (hours: number) => act(() => vi.advanceTimersByTimeAsync(hours * 3_600_000));

it('offers the new day after midnight, but never moves a day that was chosen or is being edited', async () => {
  vi.useFakeTimers({ now: new Date(2031, 0, 1, 22) });
  onTestFinished(() => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  });
  const getPageAdvanced = async () => ({ success: true, data: { items: [], total: 0 } });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
  render(<FeatureOverrideToolbar feature="survey" clientContractId="k" />, withCache());
  await pass(0);
  expect(shownDay()).toBe('2031-01-01');
  await pass(3);
  expect(shownDay()).toBe('2031-01-02');

  const chosen = { target: { value: '2031-01-20' } };
  fireEvent.change(screen.getByLabelText(i18n.t('workouts.overrides.day')), chosen);
  await pass(24);
  expect(shownDay()).toBe('2031-01-20');

  const name = i18n.t('workouts.overrides.change', {
    feature: i18n.t('workouts.overrides.feature.survey'),
  });
  const today = { target: { value: '2031-01-03' } };
  fireEvent.change(screen.getByLabelText(i18n.t('workouts.overrides.day')), today);
  fireEvent.click(screen.getByRole('button', { name }));
  await pass(24);
  expect(shownDay()).toBe('2031-01-03');
});
