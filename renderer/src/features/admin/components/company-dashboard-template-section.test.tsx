/*
 * Plays through an edit of the dashboard template while the stored one changes underneath. The
 * bridge stub answers from a variable that the test reassigns midway, and the saved cards must
 * carry both changes.
 */
import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { foldPresetOntoCatalog } from '@/lib/dashboard-cards';
import { ok, stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { CompanyDashboardTemplateSection } from './company-dashboard-template-section';

signedIn();

it('changes only the cards that were edited, whatever another manager has stored meanwhile', async () => {
  const user = userEvent.setup();
  const { companyId } = ACCOUNT;
  // Builds the full catalogue with every card visible except the named ones, so that whole lists
  // can be compared.
  const withHidden = (...hidden: string[]) =>
    foldPresetOntoCatalog([]).map((card) => ({ ...card, visible: !hidden.includes(card.id) }));
  let dashboard_cards = withHidden();
  const store = vi.fn(async () => ok({ dashboard_cards }));
  stubBridge({
    // Reads the variable on each call, so a later read returns whatever has been assigned by then.
    getCompanySettings: async () => ok({ dashboard_cards }),
    setCompanyDashboardTemplate: store,
  });
  render(<CompanyDashboardTemplateSection companyId={companyId} />, withCache());
  const label = i18n.t('clients.dashboardSettings.cards.weight');
  const name = i18n.t('clients.dashboardSettings.toggleVisible', { label });
  await user.click(await screen.findByRole('switch', { name }));
  // It would hand out what is stored, not what is on screen.
  const apply = screen.getByRole('button', {
    name: i18n.t('clients.dashboardSettings.applyToAll'),
  });
  expect(apply).toHaveProperty('disabled', true);
  // Stands for another manager hiding 'goals' after this screen loaded and 'weight' was switched
  // off, but before the save.
  dashboard_cards = withHidden('goals');
  const save = i18n.t('clients.dashboardSettings.storeTemplate');
  await user.click(screen.getByRole('button', { name: save }));
  // Sending the list as it was on screen would bring 'goals' back. The expected list hides both
  // cards: one from the fresh read, one from the edit.
  await waitFor(() =>
    expect(store).toHaveBeenCalledWith({ companyId, cards: withHidden('goals', 'weight') }),
  );
  // A successful save drops the edit, which is what unlocks the button.
  await waitFor(() => expect(apply).toHaveProperty('disabled', false));
});
