/*
 * Checks that an open rollover dialog notices when the move has already been made elsewhere. The
 * banner is rendered with a habit bound to the ended phase, the dialog is opened, and the banner
 * is rendered again with the habit bound to the next phase. The dialog must then stay open with an
 * alert and a disabled confirm button.
 */
import { addDays } from '@shared/days/civil-day';
import { todayLocalKey } from '@shared/text/format-date';
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { toHabitCardVM } from '@/features/habits/lib/habit-records';
import { toPhaseCardVM } from '@/features/phases/lib/phase-records';
import { i18n } from '@/i18n';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { PhaseRolloverBanner } from './phase-rollover-banner';

signedIn();

it('says that a colleague has moved the client on while the choices were being made', async () => {
  const day = (offset: number) => addDays(todayLocalKey(), offset);
  // Base ended ten days ago and Cut began the day after with no end, so today lies in Cut while
  // the habit still hangs on Base.
  const phases = [
    { id: 'base', name: 'Base', start_date: day(-60), end_date: day(-10) },
    { id: 'cut', name: 'Cut', start_date: day(-9) },
  ].map(toPhaseCardVM);
  stubBridge({ getClientContracts: async () => ok([]) });
  const getPageAdvanced = async () => ok({ items: [], total: 0 });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
  const banner = (phase_id: string) => (
    <PhaseRolloverBanner
      clientId="kim"
      phases={phases}
      habits={[toHabitCardVM({ id: 'walk', name: 'Walk', is_active: true, phase_id }, null)]}
      onRolledOver={() => {}}
    />
  );
  const { rerender } = render(banner('base'), withCache());
  const review = await screen.findByRole('button', {
    name: i18n.t('clients.phases.rollover.review'),
  });
  // The review button is disabled while the bound plans load, so a click before this point would
  // open nothing.
  await expect.poll(() => review).toBeEnabled();
  await userEvent.click(review);
  rerender(banner('cut'));
  expect(screen.getByRole('alert')).toHaveTextContent(i18n.t('clients.phases.rollover.isOver'));
  expect(
    screen.getByRole('button', { name: i18n.t('clients.phases.rollover.confirm') }),
  ).toBeDisabled();
});
