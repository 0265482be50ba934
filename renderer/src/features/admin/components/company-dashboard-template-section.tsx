/*
 * Edits a company's dashboard template and can store it, clear it or copy it onto the clients'
 * home screens. An edit is held locally and laid over the stored cards, both for display and again
 * at the time of saving, so changes stored by others in between survive. Copying works from the
 * stored template, so it stays locked while an edit is unsaved. All three actions share one busy
 * state and can't be started over each other.
 */
import { useId, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { DashboardCardListEditor } from '@/components/dashboard-card-list-editor';
import { SettingsGroup } from '@/components/settings-group';
import { Button, ConfirmDialog, ErrorState } from '@/components/ui';
import { LoadingState } from '@/components/ui/loading-state';
import { useUnsentGuard } from '@/hooks/use-unsent-guard';
import { type CardsEdit, editedCards } from '@/lib/dashboard-cards';
import { showSuccessToast } from '@/lib/feedback';
import {
  useApplyCompanyDashboardTemplate,
  useCompanySettings,
  useSetCompanyDashboardTemplate,
} from '../hooks/use-company-settings';

/** The cards that can be copied onto the clients' home screens. */
export function CompanyDashboardTemplateSection({ companyId }: { companyId: string }) {
  const { t } = useTranslation();
  const { data: settings, isLoading, error, refetch } = useCompanySettings(companyId);
  const write = useSetCompanyDashboardTemplate(companyId);
  const apply = useApplyCompanyDashboardTemplate();
  // A pair: the cards as arranged on screen, and the stored cards they were arranged from. With
  // both, editedCards can tell what was changed from what was merely there. Undefined means
  // nothing is unsaved.
  const [edited, setEdited] = useState<CardsEdit>();
  const [isAsking, setAsking] = useState(false);
  useUnsentGuard({
    isUnsent: edited !== undefined,
    isSending: write.isPending,
    // Dropping the pair is enough to go back, since the editor then shows the stored cards again.
    discard: () => setEdited(undefined),
  });
  // Null stands for a company without a template; clearing and copying are then disabled, and the
  // explainer says so once the settings have loaded.
  const stored = settings?.dashboard_cards ?? null;
  // Serves the editor with the stored cards and the save with the latest ones. It has to take its
  // base as an argument: closing over stored would write back an outdated list.
  const cardsOf = (latest: typeof stored) => editedCards(latest, edited);
  const explainer = useId();
  const busy = write.isPending || apply.isPending;

  // The change is a function from the latest cards to the new ones, not a finished list. Saving
  // passes cardsOf; clearing passes a function that returns null.
  const store = (change: Parameters<typeof write.mutate>[0], message: string) =>
    write.mutate(change, {
      // Here edited is the pair from the render in which the button was pressed. Each change in
      // the editor builds a new pair, so comparing identity tells a later edit from the saved one.
      // Clearing goes through here too and drops the edit with it.
      onSuccess() {
        // What was changed while the request ran is still unsaved.
        setEdited((now) => (now === edited ? undefined : now));
        showSuccessToast(message);
      },
    });
  // Sends no cards along, so what is on screen plays no part in what the clients get.
  const applyToAll = () =>
    apply.mutate(undefined, {
      // The dialog closes only on success. After a failure it stays open, and confirming again
      // retries.
      onSuccess({ applied }) {
        setAsking(false);
        showSuccessToast(t('clients.dashboardSettings.appliedToAll', { count: applied }));
      },
    });

  return (
    <SettingsGroup title={t('admin.companySettings.dashboardTemplate.title')}>
      <p id={explainer} className="pb-2 text-foreground-muted">
        {t('admin.companySettings.dashboardTemplate.explainer')}{' '}
        {settings && !stored && t('admin.companySettings.dashboardTemplate.none')}
      </p>
      {error && <ErrorState variant="compact" error={error} onRetry={() => void refetch()} />}
      {isLoading ? (
        <LoadingState message={t('admin.common.loading')} />
      ) : (
        <DashboardCardListEditor
          cards={cardsOf(stored)}
          onChange={(cards) => setEdited([cards, editedCards(stored)])}
        />
      )}
      <div className="flex flex-wrap justify-end gap-2 pt-4">
        <Button
          variant="ghost"
          aria-describedby={explainer}
          disabled={busy || !stored}
          onClick={() => store(() => null, t('admin.companySettings.dashboardTemplate.cleared'))}
        >
          {t('admin.companySettings.dashboardTemplate.clear')}
        </Button>
        <Button
          variant="ghost"
          aria-describedby={explainer}
          disabled={busy || !stored || edited !== undefined}
          onClick={() => setAsking(true)}
        >
          {t('clients.dashboardSettings.applyToAll')}
        </Button>
        <Button
          variant="secondary"
          disabled={busy || !edited}
          onClick={() => store(cardsOf, t('clients.dashboardSettings.templateSaved'))}
        >
          {t('clients.dashboardSettings.storeTemplate')}
        </Button>
      </div>
      <p className="pt-2 text-right text-2xs text-foreground-subtle">
        {t('admin.companySettings.dashboardTemplate.applyHint')}
      </p>
      {/* Nothing brings back what was arranged for single clients. */}
      <ConfirmDialog
        open={isAsking}
        title={t('clients.dashboardSettings.applyToAll')}
        message={t('admin.companySettings.dashboardTemplate.applyHint')}
        confirmLabel={t('admin.companySettings.dashboardTemplate.apply')}
        loading={apply.isPending}
        onConfirm={applyToAll}
        onCancel={() => setAsking(false)}
      />
    </SettingsGroup>
  );
}
