/*
 * Shows one adopted program with its status, its actions and the live state of its phases and
 * plans. The ids come from the record's snapshot; each phase and plan then loads its own row by id
 * and shows a gap text if there is none. Two counting queries decide beforehand whether nothing is
 * left, in which case the single lines are dropped.
 */
import type { ProgramAdoptionRecord } from '@shared/programs/program-adoption';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, Button } from '@/components/ui';
import { ConfirmDialog } from '@/components/ui/confirm-dialog';
import { useEntityDetail, useEntityPageAdvanced } from '@/hooks/use-entity';
import { formatCalendarDate } from '@/lib/format';
import { friendlyError } from '@/lib/friendly-error';
import { whereIn } from '@/lib/query/filters';
import { useDiscardAdoption, useRetryAdoption } from '../hooks/use-program-adoptions';

/**
 * Needs an entry for each status that a record can have, since the badge looks its variant up
 * here.
 */
const STATUS_VARIANT = { pending: 'warning', acknowledged: 'success', failed: 'danger' } as const;

interface AdoptedProgramProps {
  record: ProgramAdoptionRecord;
  name: string;
  /**
   * Receives the plan's id from the snapshot, which is also the id of the live row.
   */
  onEditPlan: (planId: string) => void;
}

/**
 * True only once the server has counted none of these ids. While the query loads or after it
 * failed without data, total is undefined and the answer is false, so nothing is called deleted
 * too early.
 */
function useAllMissing(entity: 'phases' | 'workoutPlans', rows: readonly { id: string }[]) {
  const ids = rows.map(({ id }) => id);
  return useEntityPageAdvanced(entity, { filters: [whereIn('id', ids)] }).data?.total === 0;
}

/** The snapshot only tells which rows came from the program; names and dates are the live ones. */
export function AdoptedProgram({ record, name, onEditPlan }: AdoptedProgramProps) {
  const { t } = useTranslation();
  const retry = useRetryAdoption();
  const { status } = record;
  const { phases } = record.program.snapshot;
  const plans = phases.flatMap((phase) => phase.plans);
  // Called on a line of its own because it is a hook: behind the && below it would be skipped
  // whenever a phase exists, and React needs the same hooks in each render.
  const hasNoPlan = useAllMissing('workoutPlans', plans);
  // One remaining phase or plan is enough to keep the list. For a pending or failed adoption this
  // hides the list as well, but the badge goes on showing the status.
  const isMissing = useAllMissing('phases', phases) && hasNoPlan;
  return (
    <article
      aria-label={name}
      className="flex max-w-160 flex-col gap-1 rounded-card border border-hairline px-4 py-3"
    >
      <div className="flex h-7 items-center gap-2">
        <h4 className="truncate font-medium">{name}</h4>
        {status === 'acknowledged' && isMissing ? (
          <Badge>{t('programs.missing')}</Badge>
        ) : (
          <Badge variant={STATUS_VARIANT[status]}>{t(`programs.status.${status}`)}</Badge>
        )}
        {status !== 'acknowledged' && (
          <Button
            variant="ghost"
            size="sm"
            className="ml-auto"
            loading={retry.isPending}
            onClick={() => retry.mutate(record.id)}
          >
            {t('common.retry')}
          </Button>
        )}
        {status === 'failed' && <DiscardButton id={record.id} />}
      </div>
      {status === 'failed' && (
        <p role="alert" className="text-danger-ink">
          {friendlyError({
            message: record.error,
            code: record.error_code,
            status: record.error_status,
          })}
        </p>
      )}
      {!isMissing &&
        phases.map(({ id, plans }) => (
          <div key={id} className="flex flex-wrap items-center justify-between gap-x-4">
            <LivePhase id={id} />
            {plans.map((plan) => (
              <LivePlan key={plan.id} id={plan.id} onEdit={() => onEditPlan(plan.id)} />
            ))}
          </div>
        ))}
    </article>
  );
}

/**
 * Offered for failed adoptions only, and discards after a confirmation. The dialog stays open with
 * its button loading while the request runs, and closes when it settles, whether it succeeded or
 * not.
 */
function DiscardButton({ id }: { id: string }) {
  const { t } = useTranslation();
  const [asks, setAsks] = useState(false);
  const discard = useDiscardAdoption();
  return (
    <>
      <Button variant="ghost" size="sm" onClick={() => setAsks(true)}>
        {t('common.discard')}
      </Button>
      <ConfirmDialog
        open={asks}
        title={t('programs.discardTitle')}
        message={t('programs.discardMessage')}
        confirmLabel={t('common.discard')}
        loading={discard.isPending}
        onConfirm={() => discard.mutate(id, { onSettled: () => setAsks(false) })}
        onCancel={() => setAsks(false)}
      />
    </>
  );
}

/**
 * An error takes precedence over the text for a missing row. While loading, missing is false,
 * which React renders as nothing, so the span stays empty.
 */
const Gap = ({ error, missing }: { error: Error | null; missing: string | false }) => (
  <span className="text-foreground-muted leading-7">{error ? friendlyError(error) : missing}</span>
);

/**
 * A row that is already there is shown even if a later fetch fails, because the row is tested
 * before the error.
 */
function LivePhase({ id }: { id: string }) {
  const { t } = useTranslation();
  const { data: row, error, isLoading } = useEntityDetail('phases', id);
  if (!row) return <Gap error={error} missing={!isLoading && t('programs.missingPhase')} />;
  return (
    <span className="figures">{`${row.name} · ${formatCalendarDate(row.start_date)} – ${formatCalendarDate(row.end_date)}`}</span>
  );
}

/**
 * The edit button exists only with a live row, so a deleted plan cannot be opened from here.
 */
function LivePlan({ id, onEdit }: { id: string; onEdit: () => void }) {
  const { t } = useTranslation();
  const { data: row, error, isLoading } = useEntityDetail('workoutPlans', id);
  if (!row) return <Gap error={error} missing={!isLoading && t('programs.missingPlan')} />;
  return (
    <Button
      variant="ghost"
      size="sm"
      onClick={onEdit}
    >{`${row.name} · ${t('programs.edit')}`}</Button>
  );
}
