/*
 * Edits a client's preset of dashboard cards as a draft over the stored one. Changes in the editor
 * and the company template both go into the draft, and editedCards combines it with the stored
 * cards for display. Saving reads the preset again, applies the draft to that answer and then
 * drops the draft; closing the window goes through the same function. Removing the preset needs a
 * confirmation and drops the draft as well.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { DashboardCardListEditor } from '@/components/dashboard-card-list-editor';
import { ReadView } from '@/components/read-view';
import { Button, ConfirmDialog } from '@/components/ui';
import { useCompanySettings } from '@/features/admin/hooks/use-company-settings';
import type { PanelProps } from '@/features/contribution';
import { useWorkspaceContract } from '@/hooks/use-client-contracts';
import { useCompanyId } from '@/hooks/use-company-id';
import { useWindowCloseSave } from '@/hooks/use-window-close-save';
import { type CardsEdit, editedCards } from '@/lib/dashboard-cards';
import { showSuccessToast } from '@/lib/feedback';
import { useClientDashboardSettings } from '../hooks/use-client-dashboard-settings';

/** The cards of one client's home screen. */
export function ClientDashboardSettingsPanel({ clientId }: PanelProps) {
  const { t } = useTranslation(undefined, { keyPrefix: 'clients.dashboardSettings' });
  const { contract } = useWorkspaceContract(clientId);
  const { preset, save, reset } = useClientDashboardSettings(clientId, contract?.id ?? '');
  // Undefined until the settings are loaded or when the company has no template; the button that
  // takes it over is then left out.
  const template = useCompanySettings(useCompanyId()).data?.dashboard_cards;
  /** Undefined while the editor follows the stored preset. */
  const [draft, setDraft] = useState<CardsEdit>();
  const [isAsking, setAsking] = useState(false);
  const stored = preset.data?.cards;
  const cards = editedCards(stored, draft);
  // Keeps the new cards together with the stored ones they were made from, so that editedCards
  // gets both sides of the change when it later meets a newer stored list.
  const edit = (next: typeof cards) => setDraft([next, editedCards(stored)]);
  // Without a contract there is nothing to attach a preset to, and a save and a removal must not
  // be started over each other.
  const disabled = !contract || save.isPending || reset.isPending;

  // Rejects when the save fails. The draft is cleared after the await, so a failed save leaves it
  // in place for another try.
  async function saveCards(): Promise<void> {
    // In a hidden tab, the list is as old as its last look.
    const { data: latest } = await preset.refetch();
    // The draft is the one from the render in which the save began. The comparison below relies on
    // that: an edit made meanwhile has created a new array.
    await save.mutateAsync(editedCards(latest?.cards, draft));
    // What was sorted during the save stays a draft.
    setDraft((now) => (now === draft ? undefined : now));
    showSuccessToast(t('presetSaved'));
  }
  // Counts as unsaved as soon as a draft exists, even if its cards equal the stored ones. The
  // draft text holds the full list on display, not just the changes.
  useWindowCloseSave(() => draft !== undefined, saveCards, {
    getDraft: () => JSON.stringify(cards),
    discard() {
      setDraft(undefined);
      return true;
    },
  });
  // Runs after a successful removal. On failure the dialog stays open and the draft is kept.
  function onReset(): void {
    setDraft(undefined);
    setAsking(false);
    showSuccessToast(t('presetRemoved'));
  }

  // With a preset, saving needs a draft. Without one it is possible at once, so that the cards on
  // display can be stored unchanged as the first preset.
  return (
    <ReadView read={preset}>
      {({ configured }) => (
        <div className="flex max-w-160 flex-col gap-3">
          <p className="text-foreground-muted">
            {t(!contract ? 'needsContract' : configured ? 'presetIntro' : 'notConfigured')}
          </p>
          <DashboardCardListEditor cards={cards} onChange={edit} />
          <div className="flex justify-end gap-2">
            {template && (
              <Button
                variant="ghost"
                disabled={disabled}
                onClick={() => edit(editedCards(template))}
              >
                {t('takeOverTemplate')}
              </Button>
            )}
            {configured && (
              <Button variant="ghost" disabled={disabled} onClick={() => setAsking(true)}>
                {t('resetPreset')}
              </Button>
            )}
            <Button
              variant="secondary"
              disabled={disabled || (configured && !draft)}
              loading={save.isPending}
              onClick={() => saveCards().catch(() => {})}
            >
              {t('savePreset')}
            </Button>
          </div>
          <ConfirmDialog
            open={isAsking}
            title={t('resetQuestion')}
            confirmLabel={t('resetPreset')}
            loading={reset.isPending}
            onCancel={() => setAsking(false)}
            onConfirm={() => reset.mutate(undefined, { onSuccess: onReset })}
          />
        </div>
      )}
    </ReadView>
  );
}
