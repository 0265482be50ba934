/*
 * Shows one substitution as a card: its state, who covers for whom, the days, and a warning if the
 * substitute can't cover. The parent works out the state and the absence and passes them in; only
 * whether the substitute has left is looked up here.
 */
import { useTranslation } from 'react-i18next';
import { PersonName } from '@/components/person-name';
import { Badge, Button, UIcon } from '@/components/ui';
import { useHasLeft } from '@/hooks/use-colleague-name';
import { formatDate } from '@/lib/format';
import { type Substitution, type SubstitutionState, substitutionDays } from '@/lib/substitutions';

/**
 * Badge variant and translation key for each state. The keys are relative to the
 * `clients.substitutions` prefix set in the card, and `as const` keeps them as literals.
 */
const CHIPS = {
  active: ['success', 'statusActive'],
  upcoming: ['info', 'statusUpcoming'],
  cancelled: ['danger', 'statusCancelled'],
  ended: ['default', 'statusEnded'],
} as const;

/**
 * Serves both the card's own days and those of the absence, whose `from` and `to` fill the
 * placeholders of the warning.
 */
const daysOf = (row: Substitution) => {
  const { from, to } = substitutionDays(row);
  return { from: formatDate(from), to: formatDate(to) };
};

interface SubstitutionCardProps {
  row: Substitution;
  state: SubstitutionState;
  /** The substitute's own, in the same days. */
  absence?: Substitution | undefined;
  /**
   * Undefined hides the button. Even when given, it is offered only for active and upcoming
   * substitutions.
   */
  onCancel: (() => void) | undefined;
}

export function SubstitutionCard({ row, state, absence, onCancel }: SubstitutionCardProps) {
  const { t } = useTranslation(undefined, { keyPrefix: 'clients.substitutions' });
  const [tone, label] = CHIPS[state];
  // Gates both the cancel button and the warning, as neither is of use once a substitution is over
  // or cancelled.
  const isAhead = state === 'active' || state === 'upcoming';
  const { substitute_trainer_id: substitute } = row;
  const { from, to } = daysOf(row);
  // Their access has ended, whatever was agreed.
  const hasLeft = useHasLeft()(substitute);
  // At most one warning appears. If the substitute has left and is also absent, the text about
  // leaving wins.
  return (
    <article className="flex flex-col gap-1 rounded-card border border-hairline px-4 py-3">
      <div className="flex h-7 items-center gap-2">
        <Badge variant={tone}>{t(label)}</Badge>
        <span title={row.reason ?? undefined} className="flex-1 truncate font-medium">
          {row.reason}
        </span>
        {onCancel && isAhead && (
          <Button
            variant="ghost"
            size="sm"
            title={t('cancelSubstitutionTooltip')}
            onClick={onCancel}
            className="-mr-2"
          >
            {t('cancelTitle')}
          </Button>
        )}
      </div>
      <p className="flex flex-wrap items-center gap-x-2">
        <span className="text-foreground-muted">{t('absentLabel')}</span>
        <PersonName userId={row.absent_trainer_id} />
        <UIcon name="arrow-right" size={14} className="text-foreground-subtle" />
        <span className="text-foreground-muted">{t('substituteLabel')}</span>
        <PersonName userId={substitute} />
      </p>
      {isAhead && (hasLeft || absence) && (
        <p className="flex items-center gap-1.5 text-warning-ink">
          <UIcon name="alert-triangle" size={14} />
          {hasLeft ? t('substituteLeft') : absence && t('substituteAway', daysOf(absence))}
        </p>
      )}
      <p className="figures text-2xs text-foreground-muted">
        {from} – {to}
      </p>
      {row.notes && (
        <p className="selectable wrap-anywhere text-foreground-muted italic">{row.notes}</p>
      )}
    </article>
  );
}
