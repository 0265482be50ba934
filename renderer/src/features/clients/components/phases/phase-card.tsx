/*
 * Draws one phase as a card with its dates, week count, notes and target outcomes, plus buttons to
 * edit and delete it. The week numbers and the active state are both worked out against the day
 * passed in, not the clock. The progress bar needs an active phase with a known length. Positive
 * outcomes get a plus sign, while negative ones keep their own minus.
 */
import { useTranslation } from 'react-i18next';
import { DeleteButton } from '@/components/delete-button';
import { GlyphButton } from '@/components/ui/glyph-button';
import { ProgressBar } from '@/components/ui/progress-bar';
import { PhaseIntentBadge } from '@/features/phases/components/phase-intent-badge';
import {
  isPhaseActive,
  type PhaseCardVM,
  phaseProgressWeeks,
} from '@/features/phases/lib/phase-records';
import { formatCalendarDate, formatFixed } from '@/lib/format';

interface PhaseCardProps {
  phase: PhaseCardVM;
  /**
   * The day that the phase is measured against, which decides both whether it is active and how
   * many weeks have elapsed.
   */
  today: string;
  /** Absent while another phase is being edited. */
  onEdit: (() => void) | undefined;
  /**
   * Returns a promise, which is handed to the delete button along with the confirmation text.
   */
  onDelete: () => Promise<unknown>;
}

export function PhaseCard({ phase, today, onEdit, onDelete }: PhaseCardProps) {
  const { t } = useTranslation();
  const { name, endDate, targetOutcomes, colorHint } = phase;
  // The total is falsy for a phase without a countable length, and the wording and the bar below
  // both depend on that. With 3 weeks elapsed of 12, the bar stands at 100 * 3 / 12 = 25 percent.
  const { elapsed, total } = phaseProgressWeeks(phase, today);
  const isActive = isPhaseActive(phase, today);
  const date = formatCalendarDate(phase.startDate);
  const span = endDate
    ? `${date} → ${formatCalendarDate(endDate)}`
    : t('clients.phases.dateRangeOngoing', { date });
  // An active phase reads as a week out of the total, or as a bare week number when there is no
  // total. An inactive one shows its weeks done, provided it has a total. The same text labels the
  // progress bar.
  const weeks = isActive
    ? t(total ? 'clients.phases.weekOf' : 'clients.phases.week', { elapsed, total })
    : total && t('clients.phases.weeksDone', { elapsed, count: total });
  return (
    <article
      aria-label={name}
      className="flex flex-col gap-2 rounded-card border border-hairline px-4 py-3"
    >
      <div className="flex h-6 items-center gap-2">
        {colorHint && (
          <span className="size-2 shrink-0 rounded-[2px]" style={{ backgroundColor: colorHint }} />
        )}
        <h4 title={name} className="truncate font-medium">
          {name}
        </h4>
        <PhaseIntentBadge intent={phase.intent} />
        <div className="ml-auto">
          <GlyphButton
            icon="edit"
            label={t('clients.phases.editPhase')}
            disabled={!onEdit}
            onClick={onEdit}
          />
        </div>
        <DeleteButton
          name={name}
          label={t('clients.phases.deletePhase')}
          message={t('clients.phases.deleteMessage', { name })}
          onDelete={onDelete}
        />
      </div>
      <p className="figures flex justify-between text-foreground-muted">
        {span}
        <span>{weeks}</span>
      </p>
      {isActive && total && (
        <ProgressBar percent={(100 * elapsed) / total} aria-label={String(weeks)} />
      )}
      {phase.notes && <p className="whitespace-pre-line text-foreground-muted">{phase.notes}</p>}
      <dl className="grid grid-cols-2 gap-x-6 empty:hidden">
        {targetOutcomes.map(({ key, value }) => (
          <div key={key} className="flex justify-between gap-2">
            <dt className="truncate text-foreground-muted">{key}</dt>
            <dd className="figures font-medium">{`${value > 0 ? '+' : ''}${formatFixed(value, 2)}`}</dd>
          </div>
        ))}
      </dl>
    </article>
  );
}
