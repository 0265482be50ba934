/*
 * Draws a client's medication page from one workspace hook, kept under a key of user, company and
 * client. Each item gets its mapping from `mappingOf`, which falls back on the item's name until
 * the trainer has chosen one, and an edit goes back through `choose`. `SubstanceModel` hands a
 * substance, form and scenarios to a render function, which paints the curve only when there is
 * both a valid window and read data.
 */
import { useTranslation } from 'react-i18next';
import { EmptyState, ErrorState, Spinner } from '@/components/ui';
import type { PanelProps } from '@/features/contribution';
import { toPlanListItem } from '@/features/supplements/lib/supplement-records';
import { useAuthStore } from '@/stores/auth-store';
import { MappingEditor } from '../components/mapping-editor';
import { SubstanceModel } from '../components/substance-model';
import { Issue, SubstanceView } from '../components/substance-view';
import { ViewControls } from '../components/view-controls';
import { useMedicationWorkspace } from '../hooks/use-medication-workspace';
import { MedicationError } from '../lib/medication-error';
import { mappingKey, mappingOf, mappingState } from '../lib/substances';

export function MedicationPanel({ clientId }: PanelProps) {
  const { userId, companyId } = useAuthStore();
  // Another user, company or client gives another key, so React mounts a fresh workspace and no
  // component state below carries over to the next client.
  return <MedicationWorkspace key={[userId, companyId, clientId].join(':')} clientId={clientId} />;
}

function MedicationWorkspace({ clientId }: { clientId: string }) {
  const { t } = useTranslation();
  const workspace = useMedicationWorkspace(clientId);
  const { read, listed, window, mode, mappings, choose } = workspace;
  // Shown in one of three places: alone before there is a list, in place of the empty state, or
  // above the content, so a failed read doesn't hide items already listed. Only a
  // `MedicationError` brings its own translation key.
  const failure = read.error && (
    <ErrorState
      variant="compact"
      error={read.error}
      message={read.error instanceof MedicationError ? t(read.error.key) : undefined}
      onRetry={read.refetch}
    />
  );
  if (!listed) return failure ?? <Spinner size="sm" />;
  if (listed.items.length === 0) {
    return (
      failure ?? (
        <EmptyState
          icon="chart-line"
          title={t('medication.noItems')}
          description={t('medication.noItemsHelp')}
        />
      )
    );
  }
  // `toSorted` copies, which leaves the hook's array in its own order. An item without a name
  // sorts as an empty string, ahead of the named ones.
  const items = listed.items.toSorted((a, b) => (a.name ?? '').localeCompare(b.name ?? ''));
  const planNames = new Map(listed.plans.map((plan) => [plan.id, toPlanListItem(plan).name]));
  // Excluded items don't count, as `mappingState` returns before it looks at their components. An
  // item with one known and one unknown component counts once.
  const unmapped = items.filter((item) => mappingState(mappingOf(item, mappings)) === 'unmapped');

  // An edit is stored under product and dosage, not the item's id, so two items that agree in both
  // change together.
  return (
    <div className="flex flex-col gap-3">
      <p className="text-2xs text-foreground-muted">
        {t('medication.disclaimer', { timezone: workspace.timezone })}
      </p>
      <ViewControls workspace={workspace} />
      {failure}
      {!workspace.substance && (
        <EmptyState
          icon="chart-line"
          title={t('medication.noCurve')}
          description={t('medication.mapFirst')}
        />
      )}
      <SubstanceModel
        substance={workspace.substance}
        window={window}
        isSimulating={mode === 'simulation'}
      >
        {(substance, form, scenarios) =>
          window && read.data ? (
            <>
              <SubstanceView
                substance={substance}
                data={read.data}
                window={window}
                assumption={mode === 'documented' ? workspace.assumption : null}
                form={form}
                scenarios={scenarios}
              />
              {unmapped.length > 0 && (
                <Issue text={t('medication.unmappedItems', { count: unmapped.length })} />
              )}
            </>
          ) : (
            <div className="grid min-h-67 place-items-center">
              {read.isLoading && <Spinner size="sm" />}
              {!window && <Issue text={t('medication.invalidWindow')} />}
            </div>
          )
        }
      </SubstanceModel>
      <div className="mt-3">
        <h4 className="mb-2 font-semibold">{t('medication.items')}</h4>
        {items.map((item) => (
          <MappingEditor
            key={item.id}
            item={item}
            planName={planNames.get(item.plan_id ?? '') ?? ''}
            value={mappingOf(item, mappings)}
            onChange={(mapping) =>
              choose({ mappings: { ...mappings, [mappingKey(item)]: mapping } })
            }
          />
        ))}
      </div>
    </div>
  );
}
