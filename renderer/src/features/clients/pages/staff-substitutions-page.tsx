/*
 * Lists a company's substitutions by state and lets those with permission add or cancel them. One
 * read supplies all rows; each gets its state from the current minute, and the groups are filtered
 * from that result. Adding opens a form in the page, while cancelling goes through a dialog that
 * sends an update of the status, so the row itself is kept.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { Button, ConfirmDialog, EmptyState, PageHeader, UIcon } from '@/components/ui';
import { useCurrentMinute } from '@/hooks/use-client-day';
import { useCompanyId } from '@/hooks/use-company-id';
import { useCompletePlanRows } from '@/hooks/use-complete-plan-rows';
import { useEntityUpdate } from '@/hooks/use-entity';
import { useTablePermission } from '@/hooks/use-table-permission';
import { whereEquals } from '@/lib/query/filters';
import { absenceOfSubstitute, substitutionState } from '@/lib/substitutions';
import { SubstitutionCard } from '../components/substitution-card';
import { SubstitutionForm } from '../components/substitution-form';

/**
 * The sections appear in this order, and each name is also the last part of its heading's
 * translation key. Ended and cancelled rows share one section.
 */
const GROUPS = [
  ['active', ['active']],
  ['upcoming', ['upcoming']],
  ['past', ['ended', 'cancelled']],
] as const;

/** Who covers for whom: running, planned and past substitutions. */
export function StaffSubstitutionsPage() {
  const { t } = useTranslation();
  const companyId = useCompanyId();
  // The two rights act separately: creating governs the add button and the hint, editing governs
  // whether a card can be cancelled.
  const { canCreate, canEdit } = useTablePermission('trainer_substitutions');
  // The latest start comes first, and the groups keep that order because filtering does not
  // rearrange rows.
  const read = useCompletePlanRows('trainerSubstitutions', {
    filters: [whereEquals('company_id', companyId)],
    orderBy: 'starts_at',
    orderDir: 'DESC',
  });
  const [isAdding, setAdding] = useState(false);
  // The row that waits for confirmation; the dialog is open as long as an id is set.
  const [cancelledId, setCancelledId] = useState<string>();
  // The id is cleared only on success, so after a failed update the dialog stays open for another
  // try.
  const update = useEntityUpdate('trainerSubstitutions', {
    onSuccess: () => setCancelledId(undefined),
  });
  const now = useCurrentMinute();
  // The state is worked out once per row, so that a card and the section it stands in agree. Until
  // the data arrives the list is empty.
  const rows = (read.data?.items ?? []).map((row) => ({ row, state: substitutionState(row, now) }));
  // Only running and planned rows can show that a substitute is absent too; a cancelled or ended
  // one must not raise that notice.
  const ahead = rows.flatMap(({ row, state }) =>
    state === 'active' || state === 'upcoming' ? row : [],
  );

  // `ReadView` draws just the empty notice here. The sections stand beside it and appear once
  // there are rows.
  return (
    <>
      <PageHeader
        variant="compact"
        icon="refresh"
        title={t('team.substitutions')}
        subtitle={t('clients.substitutions.subtitle')}
        className="px-6"
        actions={
          canCreate &&
          !isAdding && (
            <Button onClick={() => setAdding(true)}>
              <UIcon name="plus" size={14} />
              {t('clients.substitutions.add')}
            </Button>
          )
        }
      />
      <div className="flex max-w-172 flex-col gap-6 px-6 py-4">
        {!canCreate && <p className="text-foreground-muted">{t('common.managementEdits')}</p>}
        {isAdding && <SubstitutionForm onClose={() => setAdding(false)} />}
        <ReadView read={read}>
          {({ total }) =>
            total === 0 && (
              <EmptyState
                icon="repeat"
                title={t('clients.substitutions.empty')}
                description={t('clients.substitutions.emptyHint')}
              />
            )
          }
        </ReadView>
        {GROUPS.map(([group, states]) => {
          // A group without members leaves out its heading as well.
          const members = rows.filter(({ state }) => states.some((each) => each === state));
          return (
            members.length > 0 && (
              <section key={group} className="flex flex-col gap-3">
                <h2 className="font-semibold">{t(`clients.substitutions.groups.${group}`)}</h2>
                {members.map(({ row, state }) => (
                  <SubstitutionCard
                    key={row.id}
                    row={row}
                    state={state}
                    absence={absenceOfSubstitute(row, ahead)}
                    onCancel={canEdit ? () => setCancelledId(row.id) : undefined}
                  />
                ))}
              </section>
            )
          );
        })}
      </div>
      <ConfirmDialog
        open={cancelledId !== undefined}
        title={t('clients.substitutions.cancelQuestion')}
        message={t('clients.substitutions.cancelSubstitutionTooltip')}
        confirmLabel={t('clients.substitutions.cancelTitle')}
        cancelLabel={t('clients.substitutions.keep')}
        loading={update.isPending}
        onCancel={() => setCancelledId(undefined)}
        onConfirm={() =>
          cancelledId && update.mutate({ id: cancelledId, updates: { status: 'cancelled' } })
        }
      />
    </>
  );
}
